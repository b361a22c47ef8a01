#pragma once

#include <cstdint>

namespace items {
class Equipment;
class Item;
}  // namespace items

namespace ui {

// What the number on an item counts.
enum class ItemQuantityType {
  None = 0,
  FirearmAmmo = 1,
  StackAmount = 2,
  Durability = 3,
  BodyPartHealth = 4,
  AuthenticatorChipLevel = 5  // of its owner
};

struct DisplayedQuantity {
  ItemQuantityType Type = ItemQuantityType::None;
  int32_t Quantity = 0;
  int32_t MaxQuantity = 0;  // 0 where there is none

  friend bool operator==(const DisplayedQuantity&, const DisplayedQuantity&) = default;
};

namespace ItemViewVisualExtensions {

// None for null. Weapons show the rounds in their magazine; other items with slots show the wear of what is in them.
DisplayedQuantity GetDisplayedQuantity(const items::Item* item);
// What lies ready for reloading.
int32_t GetAvailableAmmoCount(const items::Equipment& equipment, int32_t caliberType);

}  // namespace ItemViewVisualExtensions
}  // namespace ui
