#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "items/model/EquipmentSlotType.h"

namespace items {
class Equipment;
class FirearmComponent;
class Item;
}  // namespace items

namespace ai {

class AIAgent;

// Queries about the weapons and the ammunition of a bot.
class AIItemsUtils {
 public:
  static core::UniqueId TryGetMeleeWeapon(const AIAgent& agent);  // empty: none
  // The first firearm with ammunition and enough range. Every firearm has enough range for a distance of 0 or less.
  static bool TryGetPreferredFirearm(const AIAgent& agent, float distance, core::UniqueId& firearmId);
  static bool CanEquipFirearmFromSlot(const AIAgent& agent, items::EquipmentSlotType slotType, float distance,
                                      core::UniqueId& firearmId);

  // Whether there is ammunition in the weapon or for it. True for an unknown weapon and for null.
  static bool HasAmmoForFirearm(const AIAgent& agent, const core::UniqueId& weaponId);
  static bool HasAmmoForFirearm(const AIAgent& agent, const items::Item* weapon);
  // Whether the bot has ammunition for reloading. False for an unknown weapon and for null.
  static bool HasAmmoForReload(const AIAgent& agent, const core::UniqueId& weaponId);
  static bool HasAmmoForReload(const AIAgent& agent, const items::Item* weapon);

  static items::EquipmentSlotType GetWeaponSlotType(const AIAgent& agent, const core::UniqueId& weaponId);

  // False, with both numbers 0, for a weapon without a magazine.
  static bool TryGetAmmoCountInWeapon(const AIAgent& agent, const core::UniqueId& weaponId, int32_t& ammoCount,
                                      int32_t& ammoCapacity);
  static bool TryGetAmmoCountInWeapon(const items::Item* weapon, int32_t& ammoCount, int32_t& ammoCapacity);
  static bool HasCartridgesLeftInWeapon(const items::Item* weapon);

  static bool HasCompatibleCartridgesInContainer(const items::Equipment& equipment,
                                                 const items::FirearmComponent& firearm);
  static bool HasCompatibleMagazineInContainer(const items::Equipment& equipment, const items::Item& weapon);
};

}  // namespace ai
