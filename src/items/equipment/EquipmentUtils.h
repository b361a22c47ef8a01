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

// Rules for the items that a character wears and carries.
namespace EquipmentUtils {

// Whether the item would be a second armor: only one of vest and plate can be armored.
bool IsTryingEquipSecondArmor(const Equipment& equipment, const Item& item, int32_t slotIndex);

// --- The body

// Puts a new default body part into each empty slot for body parts, and returns the ids of the new items. Uses the
// first template that the slot accepts.
std::vector<core::UniqueId> RestoreMissingBodyParts(IItemsManager& itemsManager, Equipment& equipment,
                                                    std::span<const core::UniqueId> defaultBodyPartTemplateIds);
std::optional<core::UniqueId> TryGetDefaultBodyPartTemplateId(
    const IItemsManager& itemsManager, const Equipment& equipment,
    std::span<const core::UniqueId> defaultBodyPartTemplateIds, int32_t slotIndex);
Item* FindEquippedItemByBodyPartId(const Equipment& equipment, int32_t bodyPartId);
// Whether the item is a part of a body, and not one that was cut off.
bool IsPartOfBody(const Item& item);

// --- Weapons, which don't work without certain modules

// Whether the item, and each item inside, has all required modules. True for items without modules.
bool IsRequiredPartsEquipped(const Item& item);
// Whether the item is in a slot of `ownerItem`, or of an item inside that one, that mustn't be empty.
bool IsEquippedItemRequired(const Item& ownerItem, const Item& item);

// --- Searching

using ItemPredicate = engine::FunctionRef<bool(const Item&)>;

// Appends the matching items in slots of accepted types, and in their content at any depth.
void GatherAllCompatibleItemsFromEquipmentSlots(const Equipment& equipment, ItemPredicate isCompatible,
                                                engine::FunctionRef<bool(EquipmentSlotType)> isCompatibleSlot,
                                                std::vector<Item*>& items);
void GatherAllCompatibleItemsFromItemsContainer(const IItemsContainer* container, ItemPredicate isCompatible,
                                                std::vector<Item*>& items);
Item* FindItemWithTemplateId(const Equipment& equipment, const core::UniqueId& templateId);

// --- Weight

// The weight that the character feels, with the content of all containers. Items in some slots don't count.
float CalculateOverallWeight(const Equipment& equipment);

// --- Statuses: items that were in a raid are no longer mint

void SetNonMint(Equipment& equipment);
// Changes only the containers in these slots, and their content.
void SetNonMintForUnlosableSlots(Equipment& equipment, std::span<const EquipmentSlotType> slotTypes);

// --- Accounts

// Empties the special stash (may be null) and puts it into the safe stash slot in place of the present one. Does
// nothing when that slot is empty.
void TryToReplaceDefaultSafeStash(Equipment& equipment, Item* specialSafeStash);
// For a partial wipe that spares the equipment: replaces items that came out of a purchase by the item that was sold,
// with the same content. The manager has to know all items of the equipment.
void TryToReplaceCraftedItemsToOrigin(bool equipmentIgnoresPartialWipe, Equipment& equipment,
                                      IItemsManager& itemsManager);
// Removes all items of the equipment from the manager. They stay in their slots.
void Erase(const Equipment& equipment, IItemsManager& itemsManager);

}  // namespace EquipmentUtils
}  // namespace items
