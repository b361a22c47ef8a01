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

// Where changes to the attributes of accounts and characters come from. What is gathered is appended, in the order in
// which it counts.
namespace AttributeModificationsUtils {

using Sources = items::AttributeModificationsSourceGroup;

// Of an item with all that is attached to it.
void GatherItemModificationSources(Sources& sources, const items::Item& item,
                                   items::AttributeModifierComponent::ActivationType activationType);
void GatherEquipmentModificationSources(Sources& sources, const items::Equipment& equipment);
// Of the perks that work at the skills' levels with the item in hand (may be null).
void GatherAttributeModificationsSourcesFromSkills(Sources& sources, const ISkillDataRepository& skillDataRepository,
                                                   const SkillsDto& skills, const items::Item* activeItem);
// Those for everybody with such items.
void GatherGlobalModificationSources(Sources& sources,
                                     const items::IAttributeModificationsDataRepository& modifications,
                                     std::span<items::Item* const> items);

struct Repositories {
  const items::IAttributeModificationsDataRepository& Modifications;
  const ISkillDataRepository& Skills;
  const core::ISingleObjectDataRepository<items::GameplayConstantsData>& GameplayConstants;
};

// All zero without the attribute CarryingWeightLimit.
struct Load {
  float CarryingWeightLimit = 0;
  float CarryingWeight = 0;
  int32_t OverweightLevel = 0;
};

// Gives an account's host everything that applies, in place of what it had. The equipment and the source may be null.
Load RefreshAttributes(items::IAttributeHost& attributeHost, const Repositories& repositories,
                       std::span<items::Item* const> items, const items::Equipment* equipment, const SkillsDto& skills,
                       items::AttributeModificationSourcePtr shelterModulesSource);

// Gives the host of a raid's player what holds for everybody with such items, in place of what it had.
void InitializeAttributeHostWithGlobals(items::IAttributeHost& attributeHost,
                                        const items::IAttributeModificationsDataRepository& modifications,
                                        std::span<items::Item* const> items);

}  // namespace AttributeModificationsUtils
}  // namespace meta
