#pragma once

#include <vector>

#include "items/model/Item.h"

namespace items {
class IItemsFilter;
struct ItemWithOptionalContainer;
}  // namespace items
namespace meta {
class QuestObjective;
}

namespace ui {

class IUiItemsManager;

// Example items for the objectives of quests, whose icons are shown.
namespace QuestUtils {

// Appends the items of an objective. Returns false if the list is empty afterwards.
bool CollectUiItemsForObjective(IUiItemsManager& uiItemsManager, const meta::QuestObjective& objective,
                                std::vector<items::ItemPtr>& itemsCache);
// Appends one item for each template that the filter names, or only for the first template. Null and other kinds of
// filters add nothing.
void AddItemFromTemplateIdFilter(IUiItemsManager& uiItemsManager, const items::IItemsFilter* filter,
                                 std::vector<items::ItemPtr>& itemsCache, bool singleItem);
// Returns null if the item can't be created.
items::ItemPtr CreateItemFromItemWithOptionalContainer(
    IUiItemsManager& uiItemsManager, const items::ItemWithOptionalContainer& itemWithOptionalContainer);

}  // namespace QuestUtils
}  // namespace ui
