/*
 * Collects the sources of attribute modifications from equipment, skills and global data, and puts
 * them into an attribute host. The gather functions only append to the caller's list.
 * RefreshAttributes clears the host, adds the list and then makes a second pass: it reads the
 * weight limit that results from the first one and adds the sources for overweight.
 */
#include "meta/attributes/AttributeModificationsUtils.h"

#include "items/attributes/AttributesFromEquipment.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/model/ItemUtils.h"
#include "items/model/Requirement.h"
#include "meta/skills/SkillUtils.h"

namespace meta::AttributeModificationsUtils {

using ActivationType = items::AttributeModifierComponent::ActivationType;
using StateType = items::AttributeModifierComponent::StateType;

// Broken settings replace the default ones for a worn-out item, they don't add to them. A worn-out
// item without broken settings falls back to Default. If it has them but they hold no source, it
// adds nothing, since the fallback tests the settings and not their source.
static void GatherOwnSource(Sources& sources, const items::Item& item, ActivationType activationType) {
  const auto* modifier = item.GetComponent<items::AttributeModifierComponent>();
  if (!modifier) return;
  const auto* settings = items::ItemUtils::IsWornOut(item)
                             ? modifier->GetAttributeModificationSettings(activationType, StateType::IsBroken)
                             : nullptr;
  if (!settings) settings = modifier->GetAttributeModificationSettings(activationType, StateType::Default);
  if (settings && settings->AttributeModificationSource) sources.push_back(settings->AttributeModificationSource);
}

void GatherItemModificationSources(Sources& sources, const items::Item& item, ActivationType activationType) {
  GatherOwnSource(sources, item, activationType);
  const items::SlotItemsContainer* slots = GetSlots(item);
  // Attached items are judged by their own wear, but with the activation type of the item that
  // carries them.
  for (const items::Item& attached : items::ItemsEnumerable(slots, true))
    GatherOwnSource(sources, attached, activationType);
}

void GatherEquipmentModificationSources(Sources& sources, const items::Equipment& equipment) {
  // A muted slot leaves out its item together with what is attached to it.
  for (const auto& [slotIndex, item] : equipment.GetEquippedItems())
    if (!equipment.IsSlotModifiersMuted(slotIndex))
      GatherItemModificationSources(sources, item, ActivationType::Equipped);
}

// The multiplier is the skill's level, not the number of perks: at level 3 with two achieved perks
// of one source each, two sources are added, each with multiplier 3. Skills without data are
// passed over.
void GatherAttributeModificationsSourcesFromSkills(Sources& sources, const ISkillDataRepository& skillDataRepository,
                                                   const SkillsDto& skills, const items::Item* activeItem) {
  for (const SkillExperienceDto& skill : skills.Skills) {
    const SkillData* data = skillDataRepository.TryGetData(skill.Id);
    if (!data) continue;
    for (const PerkData& perk : data->PerkList) {
      if (!SkillUtils::IsAchieved(perk.Requirements, skill.Level, activeItem)) continue;
      for (const items::AttributeModificationSourcePtr& source : perk.AttributeModifications)
        sources.push_back(items::WithMultiplier(source, skill.Level));
    }
  }
}

void GatherGlobalModificationSources(Sources& sources,
                                     const items::IAttributeModificationsDataRepository& modifications,
                                     std::span<items::Item* const> items) {
  for (const auto& data : modifications.GetAllData())
    if (data->IsGlobal && data->ModificationSource && items::IsMet(data->UnlockRequirement, items))
      sources.push_back(data->ModificationSource);
}

Load RefreshAttributes(items::IAttributeHost& attributeHost, const Repositories& repositories,
                       std::span<items::Item* const> items, const items::Equipment* equipment, const SkillsDto& skills,
                       items::AttributeModificationSourcePtr shelterModulesSource) {
  // Starting from an empty host lets the method be repeated without adding sources twice; sources
  // that others have added are dropped as well.
  attributeHost.ClearAttributeModificationSources();
  if (shelterModulesSource) attributeHost.AddAttributeModificationSource(std::move(shelterModulesSource));
  Sources sources;
  if (equipment) GatherEquipmentModificationSources(sources, *equipment);
  GatherGlobalModificationSources(sources, repositories.Modifications, items);
  GatherAttributeModificationsSourcesFromSkills(sources, repositories.Skills, skills, nullptr);
  attributeHost.AddAttributeModificationSources(sources);

  // Read only now, because the sources added above can change the limit.
  const std::optional<float> limit = attributeHost.TryGetFloatValue(items::AttributeId::CarryingWeightLimit);
  // Without a limit no overweight is worked out, and the caller gets a default Load.
  if (!limit) return {};
  const items::OverweightSettingsData& settings = repositories.GameplayConstants.GetData().OverweightSettings;
  const float weight = equipment ? items::EquipmentUtils::CalculateOverallWeight(*equipment) : 0;
  const int32_t level = items::AttributesFromEquipment::CalculateOverweightLevel(settings, weight, *limit);
  // The first batch is already in the host and would otherwise be added again.
  sources.clear();
  items::AttributesFromEquipment::GatherOverweightModificationSources(settings, repositories.Modifications, sources,
                                                                      level, weight, *limit);
  attributeHost.AddAttributeModificationSources(sources);
  // The limit is the one read before the overweight sources were added, even if those change it.
  return {*limit, weight, level};
}

// Clears nothing, so a second call on the same host adds the sources again. A later
// RefreshAttributes drops them and gathers the global ones anew.
void InitializeAttributeHostWithGlobals(items::IAttributeHost& attributeHost,
                                        const items::IAttributeModificationsDataRepository& modifications,
                                        std::span<items::Item* const> items) {
  Sources sources;
  GatherGlobalModificationSources(sources, modifications, items);
  attributeHost.AddAttributeModificationSources(sources);
}

}  // namespace meta::AttributeModificationsUtils
