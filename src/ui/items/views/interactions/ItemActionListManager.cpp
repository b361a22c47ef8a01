/*
 * Works out which actions an item offers, from its components, its parent and the places that a
 * screen has added. The lookups go through these places in the order of adding, and the checks for
 * turning and removing build on them. The checks for unloading and splitting don't need a place at
 * all, so they also work for items that no added place holds.
 */
#include "ui/items/views/interactions/ItemActionListManager.h"

#include <algorithm>

#include "items/components/MagazineComponent.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/components/StackableComponent.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace ui {

void ItemActionListManager::AddEquipment(items::Equipment& equipment, engine::RectTransform* itemInformationPosition,
                                         bool isVictim, bool overrideInfoPositionToRight) {
  // Container stays null here. The lookups test Equipment first and otherwise use Container
  // without a check, so each entry needs one of the two.
  _equipmentInfos.push_back({.Equipment = &equipment,
                             .TargetPosition = itemInformationPosition,
                             .IsVictim = isVictim,
                             .OverrideInfoPositionToRight = overrideInfoPositionToRight});
}

void ItemActionListManager::AddContainer(items::IItemsContainer& container,
                                         engine::RectTransform* itemInformationPosition, bool isVictim,
                                         bool overrideInfoPositionToRight) {
  _equipmentInfos.push_back({.Container = &container,
                             .TargetPosition = itemInformationPosition,
                             .IsVictim = isVictim,
                             .OverrideInfoPositionToRight = overrideInfoPositionToRight});
}

std::optional<ItemActionListManager::EquipmentInfo> ItemActionListManager::IsEquippedItemOrInEquipment(
    const items::Item* item) const {
  if (!item) return {};
  const auto found = std::ranges::find_if(_equipmentInfos, [&](const EquipmentInfo& info) {
    return info.Equipment ? info.Equipment->ContainsItem(item->Id()) : info.Container->ContainsItem(*item);
  });
  // Hands out a copy of the entry, so the result stays usable when the list grows or is cleared.
  return found != _equipmentInfos.end() ? std::optional(*found) : std::nullopt;
}

bool ItemActionListManager::IsEquippedItem(const items::Item* item) const {
  return item && std::ranges::any_of(_equipmentInfos, [&](const EquipmentInfo& info) {
           return info.Equipment ? info.Equipment->IsEquipped(*item) : info.Container->ContainsItem(*item);
         });
}

bool ItemActionListManager::CheckCanRotate(const items::Item* item) const {
  if (!item || IsEquippedItem(item)) return false;
  // The parent decides: an item whose parent has slots counts as an installed module and can't be
  // turned.
  const bool isModule = item->HasParent() && items::GetSlots(*item->Parent());
  return !isModule && items::ItemUtils::CanBeRotated(*item);
}

bool ItemActionListManager::CheckCanUnloadCartridges(const items::Item* item) const {
  if (!item) return false;
  // An item that is no magazine itself, such as a weapon, is judged by the item in its magazine
  // slot. If there is none, the pointer becomes null and the answer is no.
  if (!item->HasComponent<items::MagazineComponent>())
    item = items::ItemUtils::FindItemInSlotContainerBySlotType(
        *item, static_cast<int32_t>(items::WeaponSlotType::Magazine), true);
  const auto* magazine = item ? item->GetComponent<items::MagazineComponent>() : nullptr;
  return magazine && magazine->CanUnload(_context.IsBattleSession());
}

bool ItemActionListManager::CheckCanBeSplitted(const items::Item* item) const {
  const auto* stack = item ? item->GetComponent<items::StackableComponent>() : nullptr;
  return stack && stack->CanBeSplitted();
}

bool ItemActionListManager::CheckCanBeRemoved(const items::Item* item) const {
  if (!item) return false;
  // A parent with the shop component marks goods on offer, which aren't the player's to take off.
  const bool isForSale = item->HasParent() && item->Parent()->HasComponent<items::ShopTemplateComponent>();
  if (isForSale || items::Utils::AddItemInteractionCheck(item, nullptr, nullptr) != items::ErrorCodes::None)
    return false;
  const std::optional<EquipmentInfo> info = IsEquippedItemOrInEquipment(item);
  if (!info || !IsPickableItem(*item, *info)) return false;
  // Stays -1 for containers and for items that lie deeper inside a slot's item. Then the ban on
  // emptying certain slots doesn't apply.
  const int32_t slotIndex = info->Equipment ? info->Equipment->GetSlotIndexForItem(item->Id()) : -1;
  if (slotIndex != -1 && info->Equipment->IsSlotUndroppable(slotIndex)) return false;
  // Without a filter, everything that got this far can be removed.
  return !_allowRemoveActionFilter || _allowRemoveActionFilter(*item);
}

bool ItemActionListManager::IsPickableItem(const items::Item& item, const EquipmentInfo& info) {
  if (info.Container && info.Container->ContainsItem(item)) return true;
  const int32_t slotIndex = info.Equipment ? info.Equipment->GetSlotIndexForItem(item.Id()) : -1;
  // Not directly in a slot: the item can be picked only if it lies inside another item.
  if (slotIndex == -1) return item.HasParent();
  // The same slot can be open to its owner but closed to a looting player, or the other way round.
  return info.Equipment->IsSlotPickable(
      slotIndex, info.IsVictim ? items::ItemSlotAccess::ForOthers : items::ItemSlotAccess::ForOwner);
}

}  // namespace ui
