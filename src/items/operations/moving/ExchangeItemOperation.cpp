#include "items/operations/moving/ExchangeItemOperation.h"

#include <utility>

#include "core/events/EventBus.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/ContainerComponents.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ExchangeItemOperation");

ExchangeItemOperation::ExchangeItemOperation(const Item& item, const IItemsContainer& itemsContainer, Cell position)
    : ItemId(item.Id()), DestinationContainerId(itemsContainer.OwnerId()), Position(position) {}

void ExchangeItemOperation::Describe(engine::TypeBuilder<ExchangeItemOperation>& t) {
  t.TypeId("ExchangeItemOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("ItemId", &ExchangeItemOperation::ItemId).Key(2);
  t.Field("DestinationContainerId", &ExchangeItemOperation::DestinationContainerId).Key(3);
  t.Field("Position", &ExchangeItemOperation::Position).Key(4);
}

std::string ExchangeItemOperation::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString() +
         " DestinationContainer: " + DestinationContainerId.ToString() + " Position: " + Position.ToLogText();
}

// Returns whether the other item fits where the item lies now, turned the way the item is turned.
static bool FitsInPlaceOf(const Item& item, const Item& other) {
  const IItemsContainer& container = *item.Parent()->Container();
  return container.AddItemFilterCheck(other) &&
         container.CanFit(container.GetItemPosition(item), other.GetSize(item.IsRotated()), item.Id());
}

bool ExchangeItemOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  const Item* item = context.FindItem(ItemId);
  const Item* destination = context.FindItem(DestinationContainerId);
  const Item* other =
      destination && destination->IsContainer() ? destination->Container()->GetItemAt(Position) : nullptr;
  if (!item || !item->HasParent() || !other || other == item) return false;
  // Parts that make a weapon larger need room around it.
  if (item->HasComponent<ParentResizeComponent>() || other->HasComponent<ParentResizeComponent>()) return false;
  const auto canMove = [&](const Item& moved, const Item& replaced, const Item& container) {
    AddItemOperation move(moved.Id(), container.Id());
    move.ReplacedItemId = replaced.Id();
    const bool isAllowed = move.CanExecute(context, owner);
    SetErrorInfo(move.GetErrorInfo());
    return isAllowed;
  };
  if (!canMove(*item, *other, *destination) || !canMove(*other, *item, *item->Parent())) return false;
  if (FitsInPlaceOf(*item, *other) || item->Parent()->Container()->AddItemCheck(*other)) return true;
  ErrorCode = ErrorCodes::NotEnoughSpace;
  return false;
}

bool ExchangeItemOperation::Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                    bool isAuthority) {
  if (IsRequest() && !CanExecute(context, player)) return false;
  Item* item = context.FindItem(ItemId);
  Item* destination = context.FindItem(DestinationContainerId);
  if (!item || !destination || !destination->IsContainer()) {
    kLog.Error("Invalid arguments: ItemId {ItemId} Item {Item} Destination {Destination}", ItemId, item, destination);
    return false;
  }
  Item* parent = item->Parent();
  if (!parent) {
    kLog.Error("Can't exchange an orphan item {Item}", *item);
    return false;
  }
  if (item->IsLocked()) return false;
  Item* other = destination->Container()->GetItemAt(Position);
  if (other == item) {
    kLog.Error("Tried to exchange item with itself, itemId: {ItemId}", ItemId);
    return false;
  }

  IItemsContainer& origin = *parent->Container();
  const Cell oldCell = origin.GetItemPosition(*item);
  const bool fitsThere = other && FitsInPlaceOf(*item, *other);
  const bool isDropped = other && !fitsThere && !origin.AddItemCheck(*other);
  if (isDropped && !context.IsBattleSession()) return false;

  const ParentCache itemPlace(*item, context, ItemSlotAccess::ForEveryone);
  const ParentCache otherPlace = other ? ParentCache(*other, context, ItemSlotAccess::ForEveryone) : ParentCache();
  // TakeBack ignores that a weapon may need the item: the weapon gets the other one instead.
  if (!(fitsThere ? itemPlace.TakeBack(context) : itemPlace.RemoveFromParent(context, ErrorCode))) return false;
  if (other && !otherPlace.TakeBack(context)) {
    itemPlace.RestoreParent(context);
    return false;
  }
  if (other) {
    const bool wasRotated = item->IsRotated();
    item->SetRotated(other->IsRotated());
    other->SetRotated(wasRotated);
  }
  const auto placeOther = [&] {
    return !other || isDropped || (fitsThere ? origin.AddItem(*other, oldCell) : origin.AddItem(*other));
  };
  if (!destination->Container()->AddItem(*item, Position) || !placeOther()) {
    if (item->HasParent()) destination->Container()->RemoveItem(*item);
    itemPlace.RestoreParent(context);
    if (other) otherPlace.RestoreParent(context);
    return false;
  }

  _item = {itemPlace, ParentCache(*item, context, ItemSlotAccess::ForEveryone)};
  if (other) _itemAtDestination = {otherPlace, ParentCache(*other, context, ItemSlotAccess::ForEveryone)};
  if (isDropped) Utils::PublishItemDropped(context, DestinationContainerId, other->Id(), isAuthority, true);
  PublishMove(context, *item, _item, isAuthority);
  if (other) PublishMove(context, *other, _itemAtDestination, isAuthority);
  if (isAuthority && IsRequest()) {
    // The player's client may not know yet how many shots came from the old magazine.
    context.EventPublisher().Publish(
        SendItemUpdateMessageEventArgs(other->Id(), context.FindPlayerIdByConnectionId(player), true));
  }
  return true;
}

void ExchangeItemOperation::PublishMove(ItemsOperationContext& context, const Item& item, const Way& way,
                                        bool isAuthority) {
  if (isAuthority) Utils::PublishPlayerItemTakenEventsIfNecessary(context, item, way.initial);
  Utils::PublishItemRemoved(context, way.initial.ParentId(), item.Id());
  if (!way.current.IsOrphan()) Utils::PublishItemAdded(context, way.current.ParentId(), item.Id());
}

bool ExchangeItemOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  CheckNotExecuted(_item.initial != ParentCache::Null);
  return Execute(context, owner, false);
}

bool ExchangeItemOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  CheckExecuted(_item.initial != ParentCache::Null);
  const Way item = std::exchange(_item, {});
  const Way other = std::exchange(_itemAtDestination, {});
  const bool hasOther = other.initial != ParentCache::Null;
  const bool isReverted = item.current.TakeBack(context) && (!hasOther || other.current.TakeBack(context)) &&
                          item.initial.RestoreParent(context) && (!hasOther || other.initial.RestoreParent(context));
  Utils::PublishContainerChanged(context, item.current.GetParentOrEquipmentId());
  Utils::PublishContainerChanged(context, other.current.GetParentOrEquipmentId());
  return isReverted;
}

ItemOperationPtr ExchangeItemOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                             const core::ConnectionIdPtr& sender) {
  if (!Execute(context, sender, true)) return Failed();
  if (IsRequest()) Utils::PublishConfirmedItemMove(context, sender);
  return Succeeded();
}

void ExchangeItemOperation::OnConfirmation(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  Utils::PublishConfirmedItemMove(context, owner);
}

}  // namespace items
