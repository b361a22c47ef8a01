/*
 * Puts an item into a given cell and moves the item found there to the first one's old container.
 * Execute decides what will happen to the other item before it changes anything, then detaches
 * both items, swaps their rotations and adds them again. The places recorded before the removal
 * undo a failure halfway. After success they are kept with the new places in two Way values, which
 * RevertLocally follows back.
 */
#include "items/operations/moving/ExchangeItemOperation.h"

#include <utility>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ExchangeItemOperation");

ExchangeItemOperation::ExchangeItemOperation(const Item& item, const IItemsContainer& itemsContainer, Cell position)
    : ItemId(item.Id()), DestinationContainerId(itemsContainer.OwnerId()), Position(position) {}

void ExchangeItemOperation::Describe(engine::TypeBuilder<ExchangeItemOperation>& t) {
  t.TypeId("ExchangeItemOperation").Base<AbstractItemOperation>();
  t.Field("ItemId", &ExchangeItemOperation::ItemId).Key(2);
  t.Field("DestinationContainerId", &ExchangeItemOperation::DestinationContainerId).Key(3);
  t.Field("Position", &ExchangeItemOperation::Position).Key(4);
}

std::string ExchangeItemOperation::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString() +
         " DestinationContainer: " + DestinationContainerId.ToString() + " Position: " + Position.ToLogText();
}

bool ExchangeItemOperation::Execute(ItemsOperationContext& context, bool isAuthority) {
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
  // Null means that the cell is empty, and the operation is then a plain move.
  Item* other = destination->Container()->GetItemAt(Position);
  if (other == item) {
    kLog.Error("Tried to exchange item with itself, itemId: {ItemId}", ItemId);
    return false;
  }

  IItemsContainer& origin = *parent->Container();
  const Cell oldCell = origin.GetItemPosition(*item);
  // The other item is measured with the first item's rotation, because the two swap rotations
  // below: if the first is rotated, an other item of 1x2 is tested as 2x1. ItemId is passed along
  // because that item still lies at oldCell.
  const bool fitsThere =
      other && origin.AddItemFilterCheck(*other) && origin.CanFit(oldCell, other->GetSize(item->IsRotated()), ItemId);
  // The other item has three possible outcomes, tried in this order: the old cell, another place
  // in the same container, or a drop. A drop outside a battle is refused here, while both items
  // are still in place.
  const bool isDropped = other && !fitsThere && !origin.AddItemCheck(*other);
  if (isDropped && !context.IsBattleSession()) return false;

  const ParentCache itemPlace(*item, context, ItemSlotAccess::ForEveryone);
  const ParentCache otherPlace = other ? ParentCache(*other, context, ItemSlotAccess::ForEveryone) : ParentCache();
  // Both items must be out before either is added, since each may need the cells of the other.
  if (!itemPlace.RemoveFromParent(context, ErrorCode)) return false;
  // TakeBack ignores that a weapon may need the other item: the weapon gets this item instead.
  if (other && !otherPlace.TakeBack(context)) {
    itemPlace.RestoreParent(context);
    return false;
  }
  if (other) {
    const bool wasRotated = item->IsRotated();
    item->SetRotated(other->IsRotated());
    other->SetRotated(wasRotated);
  }
  // Having nothing to place counts as success, both for an empty cell and for an item that will be
  // dropped.
  const auto placeOther = [&] {
    return !other || isDropped || (fitsThere ? origin.AddItem(*other, oldCell) : origin.AddItem(*other));
  };
  if (!destination->Container()->AddItem(*item, Position) || !placeOther()) {
    // The item has a parent here only if it was added and placing the other one failed. It must
    // then leave the cell, or the other item couldn't return to it.
    if (item->HasParent()) destination->Container()->RemoveItem(*item);
    itemPlace.RestoreParent(context);
    if (other) otherPlace.RestoreParent(context);
    return false;
  }

  _item = {itemPlace, ParentCache(*item, context, ItemSlotAccess::ForEveryone)};
  if (other) _itemAtDestination = {otherPlace, ParentCache(*other, context, ItemSlotAccess::ForEveryone)};
  if (isDropped) Utils::PublishItemDropped(context, DestinationContainerId, other->Id(), isAuthority, true);
  Utils::PublishContainerChanged(context, parent->Id());
  Utils::PublishContainerChanged(context, DestinationContainerId);
  return true;
}

bool ExchangeItemOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  CheckNotExecuted(_item.initial != ParentCache::Null);
  return Execute(context, false);
}

bool ExchangeItemOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  CheckExecuted(_item.initial != ParentCache::Null);
  const Way item = std::exchange(_item, {});
  const Way other = std::exchange(_itemAtDestination, {});
  const bool hasOther = other.initial != ParentCache::Null;
  // Both items are taken from their current places before either is restored, because the old
  // place of one may be the current place of the other. The chain stops at the first failure, but
  // the events below are published anyway.
  const bool isReverted = item.current.TakeBack(context) && (!hasOther || other.current.TakeBack(context)) &&
                          item.initial.RestoreParent(context) && (!hasOther || other.initial.RestoreParent(context));
  Utils::PublishContainerChanged(context, item.current.GetParentOrEquipmentId());
  Utils::PublishContainerChanged(context, other.current.GetParentOrEquipmentId());
  return isReverted;
}

ItemOperationPtr ExchangeItemOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                             const core::ConnectionIdPtr&) {
  return Respond(Execute(context, true));
}

}  // namespace items
