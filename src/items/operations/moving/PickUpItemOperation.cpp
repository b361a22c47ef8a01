/*
 * Puts an ownerless item from the world into a player's equipment, with the server deciding and
 * the client copying. On the server, ExecuteAuthoritative runs the checks of CanExecute, moves the
 * item and writes the place it got into the destination fields and IsRotated. On the client,
 * ExecuteLocally reads those fields and puts the item at exactly that place, without running
 * CanExecute. DestinationSlotIndex tells which kind of place it is: -1 stands for a cell of a
 * container, another value for a slot.
 */
#include "items/operations/moving/PickUpItemOperation.h"

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/DescriptiveComponents.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("PickUpItemOperation");

// The destination is described along with the two ids because the client has to repeat the
// server's choice and doesn't search for a place itself.
void PickUpItemOperation::Describe(engine::TypeBuilder<PickUpItemOperation>& t) {
  t.TypeId("PickUpItemOperation").Base<AbstractItemOperation>();
  t.Field("ItemId", &PickUpItemOperation::ItemId).Key(2);
  t.Field("DestinationEquipmentId", &PickUpItemOperation::DestinationEquipmentId).Key(3);
  t.Field("DestinationSlotIndex", &PickUpItemOperation::DestinationSlotIndex).Key(4);
  t.Field("IsRotated", &PickUpItemOperation::IsRotated).Key(5);
  t.Field("DestinationContainerId", &PickUpItemOperation::DestinationContainerId).Key(6);
  t.Field("DestinationPosition", &PickUpItemOperation::DestinationPosition).Key(7);
}

std::string PickUpItemOperation::ToString() const {
  const std::string text = AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString() +
                           " IsRotated: " + (IsRotated ? "True" : "False");
  if (DestinationSlotIndex == -1)
    return text + " Container: " + DestinationContainerId.ToString() + " Position: " + DestinationPosition.ToLogText();
  return text + " Equipment: " + DestinationEquipmentId.ToString() +
         " SlotIndex: " + std::to_string(DestinationSlotIndex);
}

// --- On the server

bool PickUpItemOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  return CanExecute(context, false, context.FindItem(ItemId), context.FindEquipment(DestinationEquipmentId));
}

// Both pointers may be null: each is tested before it is used. With logError false the refusals
// are silent, as in the public overload. A refusal by CanAddItem at the end logs nothing here in
// either case.
bool PickUpItemOperation::CanExecute(const ItemsOperationContext& context, bool logError, const Item* item,
                                     const Equipment* equipment) const {
  const auto refuse = [&](const char* message, const core::UniqueId& id) {
    if (logError) kLog.Error(message, id);
    return false;
  };
  if (!item) return refuse("Can't find item with id {ItemId}", ItemId);
  // An item in an equipment slot can lack a parent item, so its owner is looked up as well.
  if (item->HasParent() || context.FindOwner(ItemId))
    return refuse("{ItemId} already has a parent. Only orphan items can be picked up.", ItemId);
  if (item->IsBroken()) return refuse("Can't pick up broken item {ItemId}", ItemId);
  if (item->IsLocked()) return refuse("{ItemId} is being used", ItemId);
  if (!equipment) return refuse("Can't find equipment {EquipmentId}", DestinationEquipmentId);
  if (!Utils::IsPlayerInRangeOfItem(context, context.FindPlayerIdByEquipment(equipment), item, 0))
    return refuse("{ItemId} is out of looting range", ItemId);
  return equipment->CanAddItem(*item, !item->HasComponent<AuthenticatorChipComponent>());
}

ItemOperationPtr PickUpItemOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                           const core::ConnectionIdPtr& sender) {
  Item* item = context.FindItem(ItemId);
  Equipment* equipment = context.FindEquipment(DestinationEquipmentId);
  if (!CanExecute(context, true, item, equipment)) return Failed();
  // Taken before the move, since afterwards it would describe the new place instead of the old
  // one.
  const ParentCache origin(*item, context, ItemSlotAccess::ForEveryone);

  const bool isCarriedOnly =
      item->HasComponent<AuthenticatorChipComponent>() || item->HasComponent<MaterialOverrideComponent>();
  // EquipItem does the move itself, so its result decides the branch. Items with either of the two
  // components skip it and go straight to a container.
  if (!isCarriedOnly && equipment->EquipItem(*item)) {
    // Only the slot is written here, and the container id stays empty. In the other branch the
    // slot index stays -1, which is how ExecuteLocally tells the two apart.
    DestinationSlotIndex = equipment->GetSlotIndexForItem(ItemId);
    Utils::PublishContainerChanged(context, equipment->Id());
  } else {
    const auto place = Utils::AddItemInFreeContainer(*item, *equipment);
    if (!place) return Failed();
    DestinationContainerId = place->ContainerId;
    DestinationPosition = place->Position;
    // Read after the item was placed, so that the client gets the rotation that the item has in
    // its cell.
    IsRotated = item->IsRotated();
    Utils::PublishContainerChanged(context, DestinationContainerId);
  }
  Utils::PublishPlayerItemTakenEventsIfNecessary(context, *item, origin);
  Utils::PublishConfirmedItemMove(context, sender);
  return Succeeded();
}

// --- On the client

bool PickUpItemOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  Item* item = context.FindItem(ItemId);
  Equipment* equipment = context.FindEquipment(DestinationEquipmentId);
  if (!item || !equipment) {
    kLog.Error("Can't find item {ItemId} or equipment {EquipmentId}", ItemId, DestinationEquipmentId);
    return false;
  }
  // Slot -1 together with an empty container id are the defaults: no place was filled in, so there
  // is nothing to repeat.
  if (DestinationSlotIndex == -1 && DestinationContainerId.IsEmpty()) {
    kLog.Error("Invalid operation from server");
    return false;
  }
  if (item->IsBroken()) {
    kLog.Error("Item is broken");
    return false;
  }
  // This owner hides the connection parameter of the same name, which is used again at the end of
  // the method.
  if (const Equipment* owner = context.FindOwner(ItemId)) {
    if (owner == equipment) return false;  // the player has already taken the item; the processor takes that back
    // The client hasn't heard yet that another player has dropped the item.
    ParentCache(*item, context, ItemSlotAccess::ForEveryone).TakeBack(context);
  }
  if (DestinationSlotIndex == -1) {
    if (!AddToContainer(context, *item, *equipment)) return false;
  } else if (equipment->EquipItem(*item, DestinationSlotIndex)) {
    Utils::PublishContainerChanged(context, equipment->Id());
  } else {
    kLog.Error("Can't equip item {ItemId} to slot index {SlotIndex}", ItemId, DestinationSlotIndex);
    return false;
  }
  Utils::PublishConfirmedItemMove(context, owner);
  return true;
}

bool PickUpItemOperation::AddToContainer(ItemsOperationContext& context, Item& item, const Equipment& equipment) const {
  // Searched within this equipment only, so a container that lies elsewhere counts as not found.
  const Item* container = equipment.FindItem(DestinationContainerId);
  if (!container || !container->IsContainer()) {
    kLog.Error("Can't find destination container item {ContainerId}", DestinationContainerId);
    return false;
  }
  Utils::PublishContainerChanged(context, DestinationContainerId);
  const bool wasRotated = item.IsRotated();
  // Set before the DTO is made from the item, so that the DTO carries the server's rotation. The
  // old value is kept and put back if the update fails.
  item.SetRotated(IsRotated);
  ItemDto place = ItemFactory::CreateDtoFrom(item);
  place.ParentId = DestinationContainerId;
  place.Position = DestinationPosition;
  // TryUpdate makes room if the cells are taken by items that the server doesn't have yet, such as unloaded cartridges.
  if (context.ItemsManager().TryUpdate(place)) return true;
  item.SetRotated(wasRotated);
  kLog.Error("Can't add item {ItemId} to contaienr {ContainerId} to position {Position}", ItemId,
             DestinationContainerId, DestinationPosition);
  return false;
}

// ExecuteLocally stores no former place, so there would be nothing to return the item to.
bool PickUpItemOperation::RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  throw engine::InvalidOperation("This operation should only be initiated from the server");
}

}  // namespace items
