/*
 * Checks the cartridge count of a magazine and the required parts of a firearm. The first check
 * has to find the magazine before it compares anything; the second leaves the whole decision to
 * EquipmentUtils.
 */
#include "items/filters/WeaponFilters.h"

#include "engine/types/TypeBuilder.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/EquipmentUtils.h"

namespace items {

static bool IsFirearmOrInsideOne(const Item& item) {
  for (const Item* at = &item; at; at = at->Parent())
    if (at->HasComponent<FirearmComponent>()) return true;
  return false;
}

// Tries the item itself first, then its content, but only if it has slots and is a firearm or sits
// in one. A backpack outside a firearm is therefore not searched for magazines. The first magazine
// found wins.
static const MagazineComponent* FindMagazine(const Item& item) {
  if (const auto* magazine = item.GetComponent<MagazineComponent>()) return magazine;
  if (!GetSlots(item) || !IsFirearmOrInsideOne(item)) return nullptr;
  for (const Item& inside : item.Container()->GetItems(true))
    if (const auto* magazine = inside.GetComponent<MagazineComponent>()) return magazine;
  return nullptr;
}

bool AmmoInMagazineFilter::IsCompatible(const Item& item) const {
  const MagazineComponent* magazine = FindMagazine(item);
  // An empty magazine is still compared, with a count of 0; a missing one is rejected.
  return magazine && ComparisonUtils::IsCountCompatible(magazine->CartridgesLeft(), _count, _comparison);
}

bool FirearmRequiredPartsEquippedFilter::IsCompatible(const Item& item) const {
  return EquipmentUtils::IsRequiredPartsEquipped(item);
}

void AmmoInMagazineFilter::Describe(engine::TypeBuilder<AmmoInMagazineFilter>& t) {
  t.TypeId("AmmoInMagazineFilter").Implements<IItemsFilter>();
  t.Field("_comparison", &AmmoInMagazineFilter::_comparison);
  t.Field("_count", &AmmoInMagazineFilter::_count);
}

void FirearmRequiredPartsEquippedFilter::Describe(engine::TypeBuilder<FirearmRequiredPartsEquippedFilter>& t) {
  t.TypeId("FirearmRequiredPartsEquippedFilter").Implements<IItemsFilter>();
}

}  // namespace items
