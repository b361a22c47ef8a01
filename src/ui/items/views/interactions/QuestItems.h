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

// Examples of the items that quests are about, for their icons.
namespace QuestUtils {

// Appends those of an objective. False when the list is empty afterwards.
bool CollectUiItemsForObjective(IUiItemsManager& uiItemsManager, const meta::QuestObjective& objective,
                                std::vector<items::ItemPtr>& itemsCache);
// Appends one for each template that the filter names, or only the first one. Other filters name none, and null
// neither.
void AddItemFromTemplateIdFilter(IUiItemsManager& uiItemsManager, const items::IItemsFilter* filter,
                                 std::vector<items::ItemPtr>& itemsCache, bool singleItem);
// Null when it can't be made.
items::ItemPtr CreateItemFromItemWithOptionalContainer(
    IUiItemsManager& uiItemsManager, const items::ItemWithOptionalContainer& itemWithOptionalContainer);

}  // namespace QuestUtils
}  // namespace ui
