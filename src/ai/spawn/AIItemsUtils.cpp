/*
 * Picks a weapon for a bot from its equipment and answers how much ammunition that weapon has. The
 * choice of a firearm goes slot by slot: a slot passes if it holds a firearm with ammunition and,
 * for a positive distance, if that distance lies within the range for its weapon type. Ammunition
 * is looked for first in the weapon's own magazine, then among the items that could reload it. The
 * functions keep no state and read the equipment anew on each call.
 */
#include "ai/spawn/AIItemsUtils.h"

#include "ai/agents/AIAgent.h"
#include "ai/agents/AIUtils.h"
#include "battle/rules/character/CharacterReload.h"
#include "items/attributes/AttributeId.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/WeaponComponents.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemUtils.h"

namespace ai {

using core::UniqueId;
using items::EquipmentSlotType;
using items::Item;

UniqueId AIItemsUtils::TryGetMeleeWeapon(const AIAgent& agent) {
  const Item* item = agent.Equipment.GetItemFromSlot(EquipmentSlotType::MeleeWeapon);
  return item && item->HasComponent<items::MeleeWeaponComponent>() ? item->Id() : UniqueId();
}

// The order of the slots is the preference: the first that passes wins, even if a later one would
// suit the distance better. If none passes, firearmId ends up empty, whatever it held before.
bool AIItemsUtils::TryGetPreferredFirearm(const AIAgent& agent, float distance, UniqueId& firearmId) {
  for (const auto slotType :
       {EquipmentSlotType::PrimaryWeapon, EquipmentSlotType::SecondaryWeapon, EquipmentSlotType::Handgun})
    if (CanEquipFirearmFromSlot(agent, slotType, distance, firearmId)) return true;
  return false;
}

bool AIItemsUtils::CanEquipFirearmFromSlot(const AIAgent& agent, EquipmentSlotType slotType, float distance,
                                           UniqueId& firearmId) {
  firearmId = {};
  const Item* item = agent.Equipment.GetItemFromSlot(slotType);
  const auto* firearm = item ? item->GetComponent<items::FirearmComponent>() : nullptr;
  // The test for a firearm has to come first, since HasAmmoForFirearm returns true for a null
  // weapon and an empty slot would otherwise pass.
  if (!firearm || !HasAmmoForFirearm(agent, item)) return false;
  // A distance of zero or less skips the range check, and with it the need for handling settings
  // for this weapon type.
  if (distance > 0) {
    // Uses the range of the firearm in the slot, not of the weapon in hand.
    const AiWeaponHandlingSettings* handling = nullptr;
    if (!AIUtils::TryGetWeaponHandlingSettings(agent, firearm->WeaponType(), handling)) return false;
    const float zeroingDistance = firearm->Firearm().ZeroingDistance *
                                  agent.GetAttributeValueOrDefault(items::AttributeId::ZeroingDistanceMultiplier, 1);
    const AiAttackRangeSettingsData& range = handling->RangeSettings;
    // Both limits are inclusive. With a zeroing distance of 100 and an attribute of 1.2, the
    // maximum is 120; if attacks from an ineffective distance are allowed with a multiplier of
    // 1.5, it is 180.
    if (distance < range.MinAttackDistance || distance > range.GetMaxAttackDistance(zeroingDistance)) return false;
  }
  firearmId = item->Id();
  return true;
}

bool AIItemsUtils::HasAmmoForFirearm(const AIAgent& agent, const UniqueId& weaponId) {
  return HasAmmoForFirearm(agent, agent.Equipment.FindItem(weaponId));
}
// A null weapon counts as having ammunition, so an id that isn't found gives true here but false
// in HasAmmoForReload.
bool AIItemsUtils::HasAmmoForFirearm(const AIAgent& agent, const Item* weapon) {
  return !weapon || HasCartridgesLeftInWeapon(weapon) || HasAmmoForReload(agent, weapon);
}

bool AIItemsUtils::HasAmmoForReload(const AIAgent& agent, const UniqueId& weaponId) {
  return HasAmmoForReload(agent, agent.Equipment.FindItem(weaponId));
}
bool AIItemsUtils::HasAmmoForReload(const AIAgent& agent, const Item* weapon) {
  const auto* firearm = weapon ? weapon->GetComponent<items::FirearmComponent>() : nullptr;
  if (!firearm) return false;
  // Every reload type other than WithMagazine needs loose cartridges; spare magazines don't count
  // for it.
  return firearm->ReloadType() == items::ReloadType::WithMagazine
             ? HasCompatibleMagazineInContainer(agent.Equipment, *weapon)
             : HasCompatibleCartridgesInContainer(agent.Equipment, *firearm);
}

EquipmentSlotType AIItemsUtils::GetWeaponSlotType(const AIAgent& agent, const UniqueId& weaponId) {
  const int32_t slot = agent.Equipment.GetSlotIndexForItem(weaponId);
  return slot == -1 ? EquipmentSlotType::None : agent.Equipment.GetSlotType(slot);
}

bool AIItemsUtils::TryGetAmmoCountInWeapon(const AIAgent& agent, const UniqueId& weaponId, int32_t& ammoCount,
                                           int32_t& ammoCapacity) {
  return TryGetAmmoCountInWeapon(agent.Equipment.FindItem(weaponId), ammoCount, ammoCapacity);
}
// Succeeds for an empty magazine too, with a count of 0. False means that there is no weapon or no
// magazine in it, and both numbers are then 0.
bool AIItemsUtils::TryGetAmmoCountInWeapon(const Item* weapon, int32_t& ammoCount, int32_t& ammoCapacity) {
  ammoCount = ammoCapacity = 0;
  const Item* item = weapon ? items::ItemUtils::FindItemInSlotContainerBySlotType(
                                  *weapon, static_cast<int32_t>(items::WeaponSlotType::Magazine), true)
                            : nullptr;
  const auto* magazine = item ? item->GetComponent<items::MagazineComponent>() : nullptr;
  if (!magazine) return false;
  ammoCount = magazine->CartridgesLeft();
  ammoCapacity = magazine->Capacity();
  return true;
}

bool AIItemsUtils::HasCartridgesLeftInWeapon(const Item* weapon) {
  int32_t count = 0, capacity = 0;
  return TryGetAmmoCountInWeapon(weapon, count, capacity) && count > 0;
}

bool AIItemsUtils::HasCompatibleCartridgesInContainer(const items::Equipment& equipment,
                                                      const items::FirearmComponent& firearm) {
  return battle::CharacterUtils::FindCompatibleCartridgeFor(equipment, firearm, nullptr);
}
bool AIItemsUtils::HasCompatibleMagazineInContainer(const items::Equipment& equipment, const Item& weapon) {
  return battle::CharacterUtils::FindFullestNonEmptyMagazineFor(equipment, &weapon, nullptr, true);
}

}  // namespace ai
