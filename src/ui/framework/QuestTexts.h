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

// Gives the text of an objective its {progress} and {target-progress}, and by the objective's kind what it is about:
// {currency-type}, {module-name} and {module-level}, or {item-name}. Null for the numbers alone.
void LocalizeObjective(engine::LocalizedString& localizedString, const meta::QuestObjective* questObjective,
                       const LocalizationHelper& localizationHelper, int64_t progress, int64_t targetProgress);

// The items that are to be handed over, bought, made or brought home. Null for objectives about other things.
const items::IItemsFilter* FindWantedItems(const meta::QuestObjective& questObjective);

}  // namespace QuestUtils
}  // namespace ui
