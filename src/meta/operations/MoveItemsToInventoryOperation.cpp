/*
 * Moves selected items from the equipment into the account's inventory, as far as they fit. The
 * server takes each item out of its place, tries to add it to the inventory and puts it back if
 * that fails. The response lists the moved items and the containers affected, and the client
 * repeats the moves from it. Both sides announce changed containers and then publish a success
 * event.
 */
#include "meta/operations/MoveItemsToInventoryOperation.h"

#include "core/events/EventBus.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"

namespace meta {

using items::Item;
using items::ParentCache;

namespace {

const engine::Logger kRequestLog = engine::Logger::Get("MoveItemsToInventoryOperationRequest");
const engine::Logger kResponseLog = engine::Logger::Get("MoveItemsToInventoryOperationResponse");

}  // namespace

void MoveItemsToInventoryOperationRequest::Describe(engine::TypeBuilder<MoveItemsToInventoryOperationRequest>& t) {
  t.TypeId("MoveItemsToInventoryOperationRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("ItemIds", &MoveItemsToInventoryOperationRequest::ItemIds);
}

void MoveItemsToInventoryOperationResponse::Describe(engine::TypeBuilder<MoveItemsToInventoryOperationResponse>& t) {
  t.TypeId("MoveItemsToInventoryOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("ChangedContainerIds", &MoveItemsToInventoryOperationResponse::ChangedContainerIds);
  t.Field("MovedItems", &MoveItemsToInventoryOperationResponse::MovedItems);
}

void MoveItemsToInventoryOperationSuccessEventArgs::Describe(
    engine::TypeBuilder<MoveItemsToInventoryOperationSuccessEventArgs>& t) {
  t.TypeId("MoveItemsToInventoryOperationSuccessEventArgs")
      .Base<core::GameEventArgs>()
      .Implements<core::IEquitableGameEventArgs>();
}

// The event carries no data of its own, so having the same type is enough for a match.
bool MoveItemsToInventoryOperationSuccessEventArgs::IsMatched(const core::GameEventArgs& other) const {
  return engine::As<MoveItemsToInventoryOperationSuccessEventArgs>(&other) != nullptr;
}

// --- On the meta side

items::ItemOperationPtr MoveItemsToInventoryOperationRequest::ExecuteAuthoritative(
    items::ItemsOperationContext& context, const core::ConnectionIdPtr& sender) {
  AccountContext& accountContext = *context.GetAccountContext(sender);
  // Ends the matter of the items offered after a session: the stored ids are cleared, including
  // those of items that couldn't be moved. Failures return without it, so the ids remain for
  // another try.
  const auto settle = [&](items::ItemOperationPtr response) {
    accountContext.PublishEvent(MoveItemsToInventoryOperationSuccessEventArgs());
    accountContext.SetMoveItemsToInventoryAfterSessionIds({});
    return response;
  };
  // An empty selection is a valid answer: nothing moves, but the offer counts as settled.
  if (ItemIds.empty()) return settle(Succeeded());

  items::IItemsContainer* inventory = accountContext.Account().GetInventory();
  if (!inventory) {
    kRequestLog.Error("Null inventory");
    return Failed();
  }
  const items::Equipment* equipment = accountContext.Account().GetItemsProvider().Equipment();
  if (!equipment) {
    kRequestLog.Error("Equipment can not be null (AccountId={AccountId})", accountContext.Account().GetId());
    return Failed();
  }
  auto response = std::make_shared<MoveItemsToInventoryOperationResponse>();
  response->OperationId = OperationId;
  MoveItems(context, *inventory, *equipment, *response);
  // One moved item is enough for success. If none moved, ErrorCode tells why the last refused
  // removal failed; an unknown item or a lack of room doesn't set it.
  if (response->MovedItems.empty()) return items::FailedItemOperationResponse::Create(OperationId, ErrorCode);
  return settle(std::move(response));
}

void MoveItemsToInventoryOperationRequest::MoveItems(items::ItemsOperationContext& context,
                                                     items::IItemsContainer& inventory,
                                                     const items::Equipment& equipment,
                                                     MoveItemsToInventoryOperationResponse& response) {
  std::vector<core::UniqueId>& changed = response.ChangedContainerIds;
  // Items are handled independently: one that can't be moved is skipped, and the rest still get
  // their turn.
  for (const core::UniqueId& itemId : ItemIds) {
    Item* item = equipment.FindItem(itemId);
    if (!item) {
      kRequestLog.Error("Can't find item in account (itemId={itemId})", itemId);
      continue;
    }
    // Has to be made before the removal, as it remembers the place that RestoreParent needs
    // afterwards.
    const ParentCache place(*item, context, items::ItemSlotAccess::ForEveryone);
    items::ErrorCodes errorCode = items::ErrorCodes::None;
    const bool isBodyPart = equipment.IsInBodyPartSlot(itemId);  // body parts stay on
    // The order matters: for a body part the removal isn't even tried, and the error code stays
    // None.
    if (isBodyPart || !place.RemoveFromParent(context, errorCode)) {
      ErrorCode = errorCode;
      kRequestLog.Error("Can't remove item from parent (itemId={itemId};itemParentId={itemParentId})", itemId,
                        place.ParentId());
      continue;
    }
    // Returns the id of the container that took the item, which may be one nested in the
    // inventory, or nothing if no container did.
    const auto containerId = items::ItemsContainerUtils::AddItemInNestedContainer(inventory, *item);
    if (!containerId) {
      // The item is already out of its old place and would belong nowhere without this.
      place.RestoreParent(context);
      continue;
    }
    kRequestLog.Info("Moved item to inventory (itemId={itemId})", itemId);
    // Made after the item has been added, so that the client learns its new place.
    response.MovedItems.push_back(items::ItemFactory::CreateDtoFrom(*item));
    // The equipment is listed once, and only if something has left it. Two items that go to
    // containers A and B give equipment, A, B.
    if (changed.empty()) changed.push_back(equipment.Id());
    changed.push_back(*containerId);
  }
  // Waits until all moves are done, so that listeners don't see a state in between.
  for (const core::UniqueId& containerId : changed) items::Utils::PublishContainerChanged(context, containerId);
}

// --- On the client

bool MoveItemsToInventoryOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                           const core::ConnectionIdPtr&) {
  for (const items::ItemDto& movedItem : MovedItems) {
    Item* item = context.FindItem(movedItem.Id);
    if (!item) {
      kResponseLog.Error("Can't find moved item (itemId={movedItem.Id})", movedItem.Id);
      return false;
    }
    // Takes the item out of its old place first, because applying the DTO below assigns the new
    // one.
    const ParentCache place(*item, context, items::ItemSlotAccess::ForEveryone);
    if (!place.RemoveFromParent(context, ErrorCode)) {
      kResponseLog.Error("Can't remove item from parent (itemId={movedItem.Id})", movedItem.Id);
      break;
    }
    items::ItemFactory::ApplyDto(context.ItemsManager(), *item, movedItem);
  }
  // Uses the server's list, so the client announces the same containers in the same order.
  for (const core::UniqueId& containerId : ChangedContainerIds)
    items::Utils::PublishContainerChanged(context, containerId);
  context.EventPublisher().Publish(MoveItemsToInventoryOperationSuccessEventArgs());
  return true;
}

}  // namespace meta
