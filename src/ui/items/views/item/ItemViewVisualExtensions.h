#pragma once

#include <cstdint>

#include "engine/locale/LocalizedString.h"

namespace items {
class DissectableComponent;
class Item;
}  // namespace items

namespace ui {

// The meaning of the number on an item.
enum class ItemQuantityType {
  None = 0,
  FirearmAmmo = 1,
  StackAmount = 2,
  Durability = 3,
  BodyPartHealth = 4,
  AuthenticatorChipLevel = 5  // the level of the chip's owner
};

struct DisplayedQuantity {
  ItemQuantityType Type = ItemQuantityType::None;
  int32_t Quantity = 0;
  int32_t MaxQuantity = 0;  // 0 if there is no maximum

  friend bool operator==(const DisplayedQuantity&, const DisplayedQuantity&) = default;
};

namespace ItemViewVisualExtensions {

// The type is None for null. Weapons show the rounds in their magazine; other items with slots show their items' wear.
DisplayedQuantity GetDisplayedQuantity(const items::Item* item);
// Whether wide slots show the item turned by 90 degrees: an upright knife or arm would look tiny there.
bool LiesAcross(const items::Item& item);
// Tells how often the item can still be cut open.
engine::LocalizedString GetLocalizedDissectionStatus(const items::DissectableComponent& dissectable);

}  // namespace ItemViewVisualExtensions
}  // namespace ui
