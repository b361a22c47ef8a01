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

// All skills, in the order in which accounts list them.
const std::vector<SkillId>& GetSkillIds();

// Completes a list from before there were so many skills: those that it lacks are the last ones, and start at level 0.
// False when it had them all.
bool InitializeSkillsLevel(std::vector<SkillExperienceDto>& skills);
// All skills at level 0, and no points.
SkillsDto GetDefaultSkillsDto();
// For a new account of the offline game, as the config variables have it: with points to try them, and perhaps at
// random levels. Equal seeds give equal levels, also in later calls without a seed.
SkillsDto GetOfflineRandomSkills(std::optional<int32_t> seed = std::nullopt);

// Whether a perk works at that level with that item in the character's hands (may be null).
bool IsAchieved(const PerkRequirements& requirements, int32_t skillLevel, const items::Item* activeItem);
// What a perk does at that level, to be shown: gives the host its changes in place of all others, and lists the
// attributes that they are about.
std::vector<items::AttributeId> CalculateAttributesForPerk(const PerkData& perk, int32_t skillLevel,
                                                           items::IAttributeHost& attributeHost);

}  // namespace SkillUtils
}  // namespace meta
