#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "items/attributes/AttributeId.h"
#include "meta/skills/SkillsDto.h"

namespace core {
class ConfigVarManager;
}

namespace items {
class IAttributeHost;
class Item;
}  // namespace items

namespace meta {

struct PerkData;
struct PerkRequirements;

namespace SkillUtils {

void RegisterConfigVars(core::ConfigVarManager& vars);

// All skills, in the order of the lists in accounts.
const std::vector<SkillId>& GetSkillIds();

// Adds missing skills at level 0 to a list that was saved when there were fewer skills. New skills are always the last
// ones. False when none was missing.
bool InitializeSkillsLevel(std::vector<SkillExperienceDto>& skills);
// All skills at level 0, without skill points.
SkillsDto GetDefaultSkillsDto();
// The skills of a new account in the offline game, by the config variables: with skill points for trying them, and
// possibly with random levels. Equal seeds give equal levels, also for later calls without a seed.
SkillsDto GetOfflineRandomSkills(std::optional<int32_t> seed = std::nullopt);

// Whether the perk is active at that level, with that item in the character's hands. The item may be null.
bool IsAchieved(const PerkRequirements& requirements, int32_t skillLevel, const items::Item* activeItem);
// The effect of a perk at that level, for screens: replaces the host's modifiers by those of the perk, and returns the
// changed attributes.
std::vector<items::AttributeId> CalculateAttributesForPerk(const PerkData& perk, int32_t skillLevel,
                                                           items::IAttributeHost& attributeHost);

}  // namespace SkillUtils
}  // namespace meta
