#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/FunctionRef.h"
#include "items/equipment/Equipment.h"

namespace items {

class IItemsManager;

// Rules about what a character wears and carries.
namespace EquipmentUtils {

// Whether that would be armor on top of armor: of a vest and a plate only one can be armored.
bool IsTryingEquipSecondArmor(const Equipment& equipment, const Item& item, int32_t slotIndex);

// --- The body

// Puts a new default part into each empty slot of the body, and gives their ids. The first template that a slot accepts
// is taken.
std::vector<core::UniqueId> RestoreMissingBodyParts(IItemsManager& itemsManager, Equipment& equipment,
                                                    std::span<const core::UniqueId> defaultBodyPartTemplateIds);
std::optional<core::UniqueId> TryGetDefaultBodyPartTemplateId(
    const IItemsManager& itemsManager, const Equipment& equipment,
    std::span<const core::UniqueId> defaultBodyPartTemplateIds, int32_t slotIndex);
Item* FindEquippedItemByBodyPartId(const Equipment& equipment, int32_t bodyPartId);

// --- Weapons, which need some of their parts

// Whether the item, and everything inside it, has all that it needs. True for what has no parts.
bool IsRequiredPartsEquipped(const Item& item);
// Whether the owner, or something inside it, needs the item where it sits.
bool IsEquippedItemRequired(const Item& ownerItem, const Item& item);

// --- Searching

using ItemPredicate = engine::FunctionRef<bool(const Item&)>;

// From slots of accepted types: the items, and what is inside them at any depth.
void GatherAllCompatibleItemsFromEquipmentSlots(const Equipment& equipment, ItemPredicate isCompatible,
                                                engine::FunctionRef<bool(EquipmentSlotType)> isCompatibleSlot,
                                                std::vector<Item*>& items);
void GatherAllCompatibleItemsFromItemsContainer(const IItemsContainer* container, ItemPredicate isCompatible,
                                                std::vector<Item*>& items);
Item* FindItemWithTemplateId(const Equipment& equipment, const core::UniqueId& templateId);

// --- Weight

// What the character feels, with all that is inside: some slots don't count.
float CalculateOverallWeight(const Equipment& equipment);

// --- Statuses: what was in a raid isn't mint any more

void SetNonMint(Equipment& equipment);
// Only of the containers in those slots, with their contents.
void SetNonMintForUnlosableSlots(Equipment& equipment, std::span<const EquipmentSlotType> slotTypes);

// --- Accounts

// The special stash (may be null), emptied, takes the place of the one in the safe stash slot. Without one there,
// nothing happens.
void TryToReplaceDefaultSafeStash(Equipment& equipment, Item* specialSafeStash);
// After a partial wipe from which the equipment is exempt: what was bought becomes a new item as it was sold, with the
// same things inside. The manager has to know all items of the equipment.
void TryToReplaceCraftedItemsToOrigin(bool equipmentIgnoresPartialWipe, Equipment& equipment,
                                      IItemsManager& itemsManager);
// The manager forgets all items of the equipment. They stay in their slots.
void Erase(const Equipment& equipment, IItemsManager& itemsManager);

}  // namespace EquipmentUtils
}  // namespace items
