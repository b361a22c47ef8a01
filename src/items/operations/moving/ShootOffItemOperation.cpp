/*
 * Empties the equipment slot of one item and announces the loss. Server and client run the same
 * TryExecute, which goes from the item to its owner, from the owner to the equipment and from
 * there to the slot; nothing changes until all these lookups have succeeded. The server wraps the
 * outcome in a response, while the client logs a failure.
 */
#include "items/operations/moving/ShootOffItemOperation.h"

#include <utility>

#include "core/events/EventBus.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ShootOffItemOperation");

void ShootOffItemOperation::Describe(engine::TypeBuilder<ShootOffItemOperation>& t) {
  t.TypeId("ShootOffItemOperation").Base<AbstractItemOperation>();
  t.Field("ItemId", &ShootOffItemOperation::ItemId).Key(2);
}

std::string ShootOffItemOperation::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString();
}

bool ShootOffItemOperation::TryExecute(ItemsOperationContext& context) const {
  if (!context.FindItem(ItemId)) {
    kLog.Error("Can't find item with id {ItemId}", ItemId);
    return false;
  }
  const std::optional<int32_t> ownerPlayerId = context.FindOwnerPlayerId(ItemId);
  if (!ownerPlayerId) return false;
  Equipment* equipment = context.FindEquipmentByPlayerId(*ownerPlayerId);
  if (!equipment) {
    kLog.Error("Can't find equipment with item id {ItemId}", ItemId);
    return false;
  }
  // -1 means that the item isn't in a slot of this equipment. A repeated execution stops at this
  // or an earlier lookup, so the events aren't published twice.
  const int32_t slotIndex = equipment->GetSlotIndexForItem(ItemId);
  if (slotIndex == -1) return false;
  equipment->RemoveItemFromSlot(slotIndex);

  ItemBrokenEventArgs eventArgs;
  eventArgs.ItemId = ItemId;
  eventArgs.OwnerPlayerId = ownerPlayerId;
  // Both events follow the removal, so the slot is already empty when they go out: one reports the
  // item and its former owner, the other the changed equipment.
  context.EventPublisher().Publish(std::move(eventArgs));
  Utils::PublishContainerChanged(context, equipment->Id());
  return true;
}

ItemOperationPtr ShootOffItemOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                             const core::ConnectionIdPtr&) {
  return Respond(TryExecute(context));
}

bool ShootOffItemOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  if (TryExecute(context)) return true;
  kLog.Error("Can't remove an item {ItemId} from parent", ItemId);
  return false;
}

// There is no earlier state to return to, as TryExecute doesn't record the slot.
bool ShootOffItemOperation::RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  throw engine::InvalidOperation("This operation must be executed only from server");
}

}  // namespace items
