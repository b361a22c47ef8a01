/*
 * Takes a list of items, each with a number of units, out of a player's equipment.
 * ExecuteAuthoritative checks the whole list with CanExecute before TakeItems removes anything, so
 * one unsuitable item stops them all. ExecuteLocally repeats TakeItems on the client without
 * checks.
 */
#include "items/operations/moving/PlaceItemOperation.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/FirearmComponent.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

// The filter isn't described. Only CanExecute uses it, and ExecuteLocally doesn't call that.
void PlaceItemOperation::Describe(engine::TypeBuilder<PlaceItemOperation>& t) {
  t.TypeId("PlaceItemOperation").Base<AbstractItemOperation>();
  t.Field("PlayerId", &PlaceItemOperation::PlayerId).Key(2);
  t.Field("ItemsToPlace", &PlaceItemOperation::ItemsToPlace).Key(3);
  t.Field("ActuallyTakenItemsCount", &PlaceItemOperation::ActuallyTakenItemsCount).Key(4);
}

// An index of -1 means that the item isn't directly in a slot, so the rules for slots don't apply.
bool PlaceItemOperation::CanBePlacedFromEquippedSlot(const Item& item, const Equipment& equipment) {
  const int32_t slotIndex = equipment.GetSlotIndexForItem(item.Id());
  return slotIndex == -1 ||
         (equipment.IsSlotPickable(slotIndex, ItemSlotAccess::ForOwner) && !equipment.IsSlotUndroppable(slotIndex));
}

// False only if the parent has slots and is itself a module or a firearm. An item in a parent
// without slots passes.
bool PlaceItemOperation::CanBePlacedFromInstalledWeaponModule(const Item& item) {
  const Item* parent = item.Parent();
  return !parent || !GetSlots(*parent) ||
         !(parent->HasComponent<WeaponModuleComponent>() || parent->HasComponent<FirearmComponent>());
}

bool PlaceItemOperation::CanItemBePlaced(const IItemsFilter* itemsFilter, const Item& item,
                                         const Equipment& equipment) {
  return !item.IsLocked() && ItemsContainerUtils::IsEmptyContainer(item) &&
         CanBePlacedFromEquippedSlot(item, equipment) && CanBePlacedFromInstalledWeaponModule(item) &&
         (!itemsFilter || itemsFilter->IsCompatible(item));
}

bool PlaceItemOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  const Equipment* equipment = context.FindEquipmentByPlayerId(PlayerId);
  // An empty list passes as long as the player has an equipment, because all_of is true for no
  // elements.
  return equipment && std::ranges::all_of(ItemsToPlace, [&](const core::CountedUniqueId& entry) {
           const Item* item = equipment->FindItem(entry.Value);
           return item && CanItemBePlaced(_itemsFilter.get(), *item, *equipment);
         });
}

// Entries whose item can't be found are skipped and add nothing. If TakeUnits returns 3 for one
// entry and 2 for another, the result is 5.
int32_t PlaceItemOperation::TakeItems(ItemsOperationContext& context) const {
  int32_t taken = 0;
  for (const core::CountedUniqueId& entry : ItemsToPlace)
    if (Item* item = context.FindItem(entry.Value)) taken += Utils::TakeUnits(*item, entry.Count, context);
  return taken;
}

ItemOperationPtr PlaceItemOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                          const core::ConnectionIdPtr&) {
  if (!CanExecute(context, nullptr)) return Failed();
  // Adds to the field, which starts at 0. The operation succeeds whatever the total is.
  ActuallyTakenItemsCount += TakeItems(context);
  return Succeeded();
}

bool PlaceItemOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  TakeItems(context);
  return true;
}

// TakeItems keeps no record of where the units came from, so they couldn't be put back.
bool PlaceItemOperation::RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  throw engine::InvalidOperation("This operation must be executed only from server");
}

}  // namespace items
