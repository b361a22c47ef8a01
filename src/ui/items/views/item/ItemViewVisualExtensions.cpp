/*
 * Works out what an item's cell shows: the number, whether the picture lies across, and the text
 * about the dissections left. The functions keep no state and read what they need from the item
 * and its components. GetDisplayedQuantity tries magazine, stack, durability, body part and chip
 * in this order, and the first one that fits decides both the type and the numbers.
 */
#include "ui/items/views/item/ItemViewVisualExtensions.h"

#include <cmath>

#include "core/locale/LocalizationUtils.h"
#include "engine/base/Numeric.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/BodyComponents.h"
#include "items/components/DissectableComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/components/WeaponComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/operations/cartridges/MagazineUtils.h"
#include "ui/framework/LocalizationHelper.h"

namespace ui::ItemViewVisualExtensions {

namespace {

// Returns the item's durability or, without one, that of the first module that has one. Null when it never wears out.
const items::DurabilityComponent* FindDurability(const items::Item& item) {
  const auto* durability = item.GetComponent<items::DurabilityComponent>();
  // Infinite durability on the item itself doesn't end the search: its slots are still tried.
  if (durability && !durability->InfiniteDurability()) return durability;
  const auto* slots = dynamic_cast<const items::SlotItemsContainer*>(item.Container());
  if (!slots) return nullptr;
  // The first part with the component decides, even if it never wears out: then the result is null
  // and later parts aren't looked at.
  for (const items::Item& part : slots->GetItems(true))
    if (const auto* found = part.GetComponent<items::DurabilityComponent>())
      return found->InfiniteDurability() ? nullptr : found;
  return nullptr;
}

// Rounding up keeps a nearly worn-out item from showing 0: 0.2 becomes 1, and 41.5 becomes 42.
int32_t RoundUp(float value) {
  return engine::TruncToInt32(std::ceil(value));
}

}  // namespace

DisplayedQuantity GetDisplayedQuantity(const items::Item* item) {
  if (!item) return {};
  // The magazine comes first, so a weapon that has one shows rounds rather than wear.
  if (const auto* magazine = items::MagazineUtils::FindMagazine(*item))
    return {ItemQuantityType::FirearmAmmo, magazine->CartridgesLeft(), magazine->Capacity()};
  if (const auto* stack = item->GetComponent<items::StackableComponent>())
    return {ItemQuantityType::StackAmount, stack->Quantity};
  if (const auto* durability = FindDurability(*item))
    return {ItemQuantityType::Durability, RoundUp(durability->Durability()), RoundUp(durability->MaxDurability())};
  if (const auto* part = item->GetComponent<items::BodyPartComponent>()) {
    const items::BodyPartState& state = part->BodyPartState();
    // Health is rounded down, unlike durability: 0.8 of 35 shows as 0 of 35.
    return {ItemQuantityType::BodyPartHealth, engine::TruncToInt32(std::floor(state.Health)),
            engine::TruncToInt32(std::floor(state.MaxHealth))};
  }
  const auto* chip = item->GetComponent<items::AuthenticatorChipComponent>();
  if (chip && chip->IsAccountLevelValid()) return {ItemQuantityType::AuthenticatorChipLevel, chip->AccountLevel};
  return {};
}

bool LiesAcross(const items::Item& item) {
  const items::ItemSize size = item.Size();
  // The item must be at least twice as tall as wide: 1 by 2 passes (2 >= 2), 2 by 3 doesn't (3 <
  // 4).
  return size.Height >= 2 * size.Width &&
         (item.HasComponent<items::MeleeWeaponComponent>() || item.HasComponent<items::BodyPartComponent>());
}

engine::LocalizedString GetLocalizedDissectionStatus(const items::DissectableComponent& dissectable) {
  const int32_t left = dissectable.CurrentDissectsLeft();
  // With none left, a separate message is used, which gets no numbers.
  if (left < 1) return core::LocalizationUtils::CreateLocalizedString(dissectable.LocalizedNoDissectsLeftMessage());
  engine::LocalizedString status = core::LocalizationUtils::CreateLocalizedString(dissectable.DissectsLeftMessage());
  LocalizationHelper::ApplyOrAddValue(status, "left", left);
  LocalizationHelper::ApplyOrAddValue(status, "max", dissectable.MaxDissectsCount());
  return status;
}

}  // namespace ui::ItemViewVisualExtensions
