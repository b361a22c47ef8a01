/*
 * Fills the variables of an objective's text. The two numbers are set first, then the objective's
 * type decides: currency and shelter module objectives finish at once, and the others are searched
 * for an item filter that can supply a name.
 */
#include "ui/framework/QuestTexts.h"

#include "items/filters/ItemValueFilters.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "meta/quests/objectives/CarriedItemsObjectives.h"
#include "meta/quests/objectives/RaidObjectives.h"
#include "ui/framework/LocalizationHelper.h"

namespace ui::QuestUtils {

// The filter is borrowed from the objective, so don't keep it for longer than that. A matching
// kind can still give null if its own filter is empty.
const items::IItemsFilter* FindWantedItems(const meta::QuestObjective& questObjective) {
  if (const auto* give = engine::As<meta::GiveItemObjective>(&questObjective)) return give->ItemsFilter.get();
  if (const auto* give = engine::As<meta::GivePhantomItemObjective>(&questObjective)) return give->ItemsFilter.get();
  if (const auto* obtain = engine::As<meta::ObtainItemObjective>(&questObjective)) return obtain->ItemsFilter.get();
  if (const auto* buy = engine::As<meta::BuyItemsObjective>(&questObjective)) return buy->ItemsFilter.get();
  if (const auto* craft = engine::As<meta::CraftItemsObjective>(&questObjective)) return craft->ItemsFilter.get();
  return nullptr;
}

void LocalizeObjective(engine::LocalizedString& localizedString, const meta::QuestObjective* questObjective,
                       const LocalizationHelper& localizationHelper, int64_t progress, int64_t targetProgress) {
  LocalizationHelper::ApplyOrAddValue(localizedString, "progress", progress);
  LocalizationHelper::ApplyOrAddValue(localizedString, "target-progress", targetProgress);
  if (!questObjective) return;
  if (const auto* earn = engine::As<meta::EarnCurrencyObjective>(questObjective))
    return localizationHelper.ApplyCurrencyVariable(localizedString, earn->CurrencyType);
  if (const auto* upgrade = engine::As<meta::UpgradeShelterModuleObjective>(questObjective))
    return localizationHelper.ApplyModuleNameVariable(localizedString, upgrade->ShelterModuleFoundationId,
                                                      upgrade->Level);

  const items::IItemsFilter* filter = FindWantedItems(*questObjective);
  // Inspecting and dissecting have items to name in the text, but FindWantedItems doesn't cover
  // them, so their filters are picked up here.
  if (const auto* inspect = engine::As<meta::InspectItemsContainerObjective>(questObjective))
    filter = inspect->Filter.get();
  if (const auto* dissect = engine::As<meta::DissectObjective>(questObjective)) filter = dissect->ItemsFilter.get();
  // The cast gives null both for a null filter and for one that doesn't go by template ids; the
  // text then gets no item variable.
  const auto* ids = dynamic_cast<const items::ItemTemplateIdFilter*>(filter);
  if (ids) localizationHelper.AddVariableFromFilter(localizedString, *ids);
}

}  // namespace ui::QuestUtils
