/*
 * Reports changes of items to the event publisher of the operation context. Most functions here
 * only fill an event from ids and publish it, so the operation has to make the change itself. Two
 * do more: the one for taken items compares the owners before and after a move, and the one for
 * continuous operations sets the lock on the item before it reports the change.
 */
#include "items/operations/processing/ItemChanges.h"

#include "core/events/EventBus.h"
#include "items/account/IAccount.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items::Utils {

namespace {

// Fits events that have just these two ids. Splitting off and dropping need further fields, so
// they fill their events themselves.
template <class Event>
void PublishContainerEvent(ItemsOperationContext& context, const core::UniqueId& containerId,
                           const core::UniqueId& itemId) {
  Event eventArgs;
  eventArgs.ContainerItemId = containerId;
  eventArgs.ItemId = itemId;
  context.EventPublisher().Publish(std::move(eventArgs));
}

}  // namespace

void PublishItemAdded(ItemsOperationContext& context, const core::UniqueId& containerId, const core::UniqueId& itemId) {
  PublishContainerEvent<ItemAddedEventArgs>(context, containerId, itemId);
}

void PublishItemSplitOff(ItemsOperationContext& context, const core::UniqueId& containerId,
                         const core::UniqueId& itemId, const core::UniqueId& sourceItemId) {
  ItemSplitOffEventArgs eventArgs;
  eventArgs.ContainerItemId = containerId;
  eventArgs.ItemId = itemId;
  eventArgs.SourceItemId = sourceItemId;
  context.EventPublisher().Publish(std::move(eventArgs));
}

void PublishItemRemoved(ItemsOperationContext& context, const core::UniqueId& containerId,
                        const core::UniqueId& itemId) {
  PublishContainerEvent<ItemRemovedEventArgs>(context, containerId, itemId);
}

void PublishItemMoved(ItemsOperationContext& context, const core::UniqueId& containerId, const core::UniqueId& itemId) {
  PublishContainerEvent<ItemMovedEventArgs>(context, containerId, itemId);
}

void PublishItemDropped(ItemsOperationContext& context, const core::UniqueId& containerId, const core::UniqueId& itemId,
                        bool isAuthority, bool isAuto) {
  // Only the authority asks for the item to be spawned, and does so before the drop event. The
  // other side publishes the drop event alone.
  if (isAuthority) {
    SpawnItemEventArgs spawned;
    spawned.ItemId = itemId;
    spawned.SpawnSourceId = containerId;
    context.EventPublisher().Publish(std::move(spawned));
  }
  DropItemEventArgs dropped;
  dropped.ItemParentId = containerId;
  dropped.ItemId = itemId;
  dropped.Auto = isAuto;
  context.EventPublisher().Publish(std::move(dropped));
}

// The event has no item ids, so a listener can't learn from it which items were added or removed.
void PublishContainerChanged(ItemsOperationContext& context, const core::UniqueId& containerId) {
  context.EventPublisher().Publish(ContainerChangedEventArgs(containerId));
}

void PublishItemChanged(ItemsOperationContext& context, const core::UniqueId& itemId) {
  ItemChangedEventArgs eventArgs;
  eventArgs.ItemId = itemId;
  context.EventPublisher().Publish(std::move(eventArgs));
}

void PublishItemConditionChanged(ItemsOperationContext& context, const core::UniqueId& itemId, float changeAmount) {
  ItemConditionChangedEventArgs eventArgs;
  eventArgs.ItemId = itemId;
  eventArgs.ChangeAmount = changeAmount;
  context.EventPublisher().Publish(std::move(eventArgs));
}

void PublishPlayerItemTakenEventsIfNecessary(ItemsOperationContext& context, const Item& item,
                                             const ParentCache& prevPlace) {
  // Null when the cached parent id leads to no item. The cached equipment id then gives the
  // previous owner.
  const Item* prevParent = context.FindItem(prevPlace.ParentId());
  const Equipment* prevOwner =
      prevParent ? context.FindOwner(prevParent->Id()) : context.FindEquipment(prevPlace.EquipmentId());
  // Looked up from the item's present place, which is why the move has to be done before this
  // call.
  const Equipment* newOwner = context.FindOwner(item.Id());
  // A move from one container to another within the same equipment ends here. An item without a
  // previous owner goes on, since null differs from the new owner.
  if (!newOwner || newOwner == prevOwner) return;
  const std::optional<int32_t> playerId = context.FindPlayerIdByEquipment(newOwner);
  if (!playerId) return;
  // Shared by the item and its content. The source ids stay unset when there was no previous owner
  // or parent; the quantity is that of the single item passed in.
  const auto publish = [&](const Item& taken, const Item* fromParent) {
    ItemTakenServerOnlyEventArgs eventArgs;
    eventArgs.PlayerId = *playerId;
    eventArgs.ItemId = taken.Id();
    if (prevOwner) eventArgs.FromEquipmentId = prevOwner->Id();
    if (fromParent) eventArgs.FromParentId = fromParent->Id();
    eventArgs.Quantity = ItemUtils::GetQuantity(taken);
    context.EventPublisher().Publish(std::move(eventArgs));
  };
  publish(item, prevParent);
  const IItemStatusProvider* statuses = context.GetItemStatusProvider(*playerId);
  // The content of a container that this player hasn't inspected isn't reported; only the
  // container itself is.
  if (!item.IsContainer() || !ItemUtils::IsInspected(item, statuses)) return;
  // A container inside needs an inspection of its own to be reported. The content moved along with
  // its container, so its source parent is the parent it still has, not prevParent.
  for (const Item& inside : item.Container()->GetItems(true))
    if (!inside.IsContainer() || ItemUtils::IsInspected(inside, statuses)) publish(inside, inside.Parent());
}

// The event names the account, not the connection. A connection without an account publishes
// nothing.
void PublishConfirmedItemMove(ItemsOperationContext& context, const core::ConnectionIdPtr& player) {
  if (const IAccount* account = context.GetAccount(player))
    context.EventPublisher().Publish(HackConfirmedItemMoveEventArgs(account->GetId()));
}

void MarkItemAsParticipatingInContinuousOperation(ItemsOperationContext& context, Item* item,
                                                  std::optional<ContinuousOperationDto> operation) {
  // Callers may pass the result of a lookup without checking it for null.
  if (!item) return;
  item->GetComponent<BaseComponent>()->SetParticipateInContinuousOperation(std::move(operation));
  // Published for locking and unlocking alike, after the component has its new state.
  PublishItemChanged(context, item->Id());
}

}  // namespace items::Utils
