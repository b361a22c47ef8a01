/*
 * Builds the skill lists that accounts hold and evaluates perks. The registered SkillId entries
 * set the order and length of a full list, from which the default and the offline skills are made.
 * RegisterConfigVars has to run before GetOfflineRandomSkills, which reads both variables through
 * static pointers. The perk functions keep no state of their own and work on what the caller
 * passes.
 */
#include "meta/skills/SkillUtils.h"

#include "core/config/ConfigVarManager.h"
#include "core/random/RandomUtils.h"
#include "engine/types/EnumInfo.h"
#include "items/attributes/IAttributeHost.h"
#include "meta/skills/SkillData.h"

namespace meta::SkillUtils {

static core::ConfigVar* _randomizeSkillPoints;
static core::ConfigVar* _skillPointsCount;

void RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_randomizeSkillPoints,
                         {"offline.randomize_skill_points", "false", "Randomize skill points or not"});
  vars.RegisterConfigVar(_skillPointsCount, {"offline.skill_points.count", "50", "Skill points count"});
}

const std::vector<SkillId>& GetSkillIds() {
  static const std::vector<SkillId> ids = [] {
    std::vector<SkillId> all;
    for (const auto& entry : engine::TypeOf<SkillId>().Enum()->Entries()) all.push_back(SkillId{int32_t(entry.value)});
    return all;
  }();
  return ids;
}

// Goes by position, not by id: a list of 13 entries gets ids[13] and ids[14], which are 16 and 17.
// Existing entries stay as they are.
bool InitializeSkillsLevel(std::vector<SkillExperienceDto>& skills) {
  const std::vector<SkillId>& ids = GetSkillIds();
  if (skills.size() == ids.size()) return false;
  while (skills.size() < ids.size()) skills.push_back({.Id = static_cast<int32_t>(ids[skills.size()])});
  return true;
}

SkillsDto GetDefaultSkillsDto() {
  SkillsDto skills;
  InitializeSkillsLevel(skills.Skills);
  return skills;
}

SkillsDto GetOfflineRandomSkills(std::optional<int32_t> seed) {
  static engine::Random random = core::RandomUtils::CreateRandom();
  if (seed) random = engine::Random(static_cast<uint64_t>(*seed));
  SkillsDto skills = GetDefaultSkillsDto();
  // With randomizing off, no number is drawn and all levels stay 0, whatever the seed.
  if (_randomizeSkillPoints->BoolValue())
    for (SkillExperienceDto& skill : skills.Skills) skill.Level = static_cast<int16_t>(random.Next(1, 10));
  skills.AddSkillPoints(_skillPointsCount->IntValue());
  return skills;
}

bool IsAchieved(const PerkRequirements& requirements, int32_t skillLevel, const items::Item* activeItem) {
  if (skillLevel < requirements.SkillLevel) return false;
  const items::IItemsFilter* filter = requirements.ActiveEquippedItem.get();
  // Without a filter the level alone decides. With one, a null item fails before the filter is
  // asked.
  return !filter || (activeItem && filter->IsCompatible(*activeItem));
}

std::vector<items::AttributeId> CalculateAttributesForPerk(const PerkData& perk, int32_t skillLevel,
                                                           items::IAttributeHost& attributeHost) {
  // Without this, showing level 4 after level 3 would add both effects up in the same host.
  attributeHost.ClearAttributeModificationSources();
  std::vector<items::AttributeId> attributeIds;
  for (const items::AttributeModificationSourcePtr& modification : perk.AttributeModifications) {
    const items::AttributeModificationSourcePtr source =
        items::WithMultiplier(modification, static_cast<float>(skillLevel));
    // Nothing removes duplicates: an attribute that two modifiers change is returned twice.
    for (const items::AttributeModifierPtr& modifier : source->GetModifiers())
      attributeIds.push_back(modifier->GetAttributeId());
    attributeHost.AddAttributeModificationSource(source);
  }
  return attributeIds;
}

}  // namespace meta::SkillUtils
