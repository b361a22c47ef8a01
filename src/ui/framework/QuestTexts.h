#pragma once

#include <cstdint>

namespace engine {
class LocalizedString;
}
namespace items {
class IItemsFilter;
}
namespace meta {
class QuestObjective;
}

namespace ui {

class LocalizationHelper;

namespace QuestUtils {

// Sets {progress} and {target-progress} in an objective's text and, by the kind of the objective, {currency-type},
// {module-name} and {module-level}, or {item-name}. Without an objective (null), only sets the numbers.
void LocalizeObjective(engine::LocalizedString& localizedString, const meta::QuestObjective* questObjective,
                       const LocalizationHelper& localizationHelper, int64_t progress, int64_t targetProgress);

// The filter for items that the player should hand over, buy, make or bring home. Null for objectives without items.
const items::IItemsFilter* FindWantedItems(const meta::QuestObjective& questObjective);

}  // namespace QuestUtils
}  // namespace ui
