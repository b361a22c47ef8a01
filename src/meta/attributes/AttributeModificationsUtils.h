#pragma once

#include <span>

#include "items/attributes/AttributeModificationsData.h"
#include "items/attributes/IAttributeHost.h"
#include "items/components/AttributeComponents.h"
#include "items/data/GameplayConstantsData.h"
#include "meta/skills/SkillData.h"

namespace items {
class Equipment;
class Item;
}  // namespace items

namespace meta {

struct SkillsDto;

// Gather the modifiers for the attributes of accounts and characters. New modifiers are appended, in the order in which
// they are applied.
namespace AttributeModificationsUtils {

using Sources = items::AttributeModificationsSourceGroup;

// From an item and all items that are attached to it.
void GatherItemModificationSources(Sources& sources, const items::Item& item,
                                   items::AttributeModifierComponent::ActivationType activationType);
void GatherEquipmentModificationSources(Sources& sources, const items::Equipment& equipment);
// From the perks of the skills' levels that apply to the item in hand, which may be null.
void GatherAttributeModificationsSourcesFromSkills(Sources& sources, const ISkillDataRepository& skillDataRepository,
                                                   const SkillsDto& skills, const items::Item* activeItem);
// From rules for all players, as far as the player's items match them.
void GatherGlobalModificationSources(Sources& sources,
                                     const items::IAttributeModificationsDataRepository& modifications,
                                     std::span<items::Item* const> items);

struct Repositories {
  const items::IAttributeModificationsDataRepository& Modifications;
  const ISkillDataRepository& Skills;
  const core::ISingleObjectDataRepository<items::GameplayConstantsData>& GameplayConstants;
};

// All values are zero without the attribute CarryingWeightLimit.
struct Load {
  float CarryingWeightLimit = 0;
  float CarryingWeight = 0;
  int32_t OverweightLevel = 0;
};

// Replaces all modifiers of an account. `equipment` and `shelterModulesSource` may be null.
Load RefreshAttributes(items::IAttributeHost& attributeHost, const Repositories& repositories,
                       std::span<items::Item* const> items, const items::Equipment* equipment, const SkillsDto& skills,
                       items::AttributeModificationSourcePtr shelterModulesSource);

// Gives a player in a raid the modifiers that all players have whose items match.
void InitializeAttributeHostWithGlobals(items::IAttributeHost& attributeHost,
                                        const items::IAttributeModificationsDataRepository& modifications,
                                        std::span<items::Item* const> items);

}  // namespace AttributeModificationsUtils
}  // namespace meta
