/*
 * Repairs one body part with one kit, first on the client and then on the server, which answers
 * with what is left of the kit. Both sides run Execute, which looks up the kit, the body part and
 * the health data, saves the old state in _initial and then applies the repair. _initial also
 * marks the request as executed: RevertLocally needs it, and Restore empties it. The response
 * overwrites the kit's durability on the client with the server's number, or removes the kit if it
 * is used up.
 */
#include "items/operations/body/RepairBodyPartItemOperation.h"

#include "core/events/EventBus.h"
#include "core/events/GameEvents.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/IAccount.h"
#include "items/components/BodyComponents.h"
#include "items/components/DurabilityComponent.h"
#include "items/damage/IHealthDataProvider.h"
#include "items/damage/RepairScheduler.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/SanitizeClientRequest.h"

namespace items {

// --- The request

static const engine::Logger kRequestLog = engine::Logger::Get("RepairBodyPartItemOperationRequest");

void RepairBodyPartItemOperationRequest::Describe(engine::TypeBuilder<RepairBodyPartItemOperationRequest>& t) {
  t.TypeId("RepairBodyPartItemOperationRequest")
      .Base<AbstractItemOperation>()
      .Mark(core::kSentByClients)
      .Mark(kNotInBattles);
  t.Field("ItemId", &RepairBodyPartItemOperationRequest::ItemId).Key(2);
  t.Field("BodyPartId", &RepairBodyPartItemOperationRequest::BodyPartId).Key(3);
}

std::string RepairBodyPartItemOperationRequest::ToString() const {
  return AbstractItemOperation::ToString() + " RepairKitItemId: " + ItemId.ToString() +
         " BodyPartId: " + std::to_string(BodyPartId);
}

// The lookups and checks come before _initial is set, so a refused request leaves nothing to undo.
// If _initial was empty before the call, it is set after a result of true and empty after false.
bool RepairBodyPartItemOperationRequest::Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& player) {
  const IAccount* account = context.GetAccount(player);
  const IAccountItemsProvider* items = account ? &account->GetItemsProvider() : nullptr;
  Item* kit = items ? items->FindItem(ItemId, false, true) : nullptr;
  if (!kit) {
    kRequestLog.Error("Can't find RepairKit item (Itemid={ItemId})", ItemId);
    return false;
  }
  const Equipment* equipment = items->Equipment();
  Item* bodyPart = equipment ? EquipmentUtils::FindEquippedItemByBodyPartId(*equipment, BodyPartId) : nullptr;
  if (!bodyPart) {
    kRequestLog.Error("Can't find body part item (Itemid={ItemId};BodyPartId={BodyPartId})", ItemId, BodyPartId);
    return false;
  }
  if (ItemUtils::IsWornOut(*bodyPart)) {
    kRequestLog.Error("Can't repair body part item due of its contion state (Itemid={ItemId};BodyPartId={BodyPartId})",
                      bodyPart->Id(), BodyPartId);
    ErrorCode = ErrorCodes::ItemIsIrreparable;
    return false;
  }
  const RepairScheduler* scheduler = context.GetRepairScheduler(player);
  IHealthDataProvider* health = context.GetHealthDataProvider(player);
  if (!scheduler || !health) {
    kRequestLog.Error(scheduler ? "Can't find HealthDataProvider" : "Can't find RepairScheduler");
    return false;
  }

  // The snapshot has to be complete before ApplyRepair, because Restore writes it back. A kit
  // without a DurabilityComponent gets nullopt here, and Restore then leaves its durability alone.
  // The shared pointers keep both items alive while the request can still be reverted, even when
  // the kit has left the storage.
  const auto* charges = kit->GetComponent<DurabilityComponent>();
  _initial = {kit->shared_from_this(), charges ? std::optional(charges->Durability()) : std::nullopt,
              bodyPart->shared_from_this(), bodyPart->GetComponent<BodyPartComponent>()->BodyPartState()};
  if (health->ApplyRepair(*scheduler, {RepairStrategyType::BodyPart, BodyPartStatus::Normal, ItemId, BodyPartId})) {
    PublishEvents(context, bodyPart->Id());
    return true;
  }
  // Covers a repair that fails after it has changed something.
  Restore();
  return false;
}

// Needs a filled _initial, because dereferencing an empty optional is undefined behaviour. The
// exchange takes the snapshot out, so the request counts as not executed afterwards.
void RepairBodyPartItemOperationRequest::Restore() {
  const Initial initial = *std::exchange(_initial, std::nullopt);
  if (initial.durability) initial.kit->GetComponent<DurabilityComponent>()->SetDurability(*initial.durability);
  initial.bodyPart->GetComponent<BodyPartComponent>()->Set(initial.state);
}

void RepairBodyPartItemOperationRequest::PublishEvents(ItemsOperationContext& context,
                                                       const core::UniqueId& bodyPartItemId) const {
  Utils::PublishItemChanged(context, ItemId);
  Utils::PublishItemChanged(context, bodyPartItemId);
  context.EventPublisher().Publish(core::AccountHealthChangedEventArgs());
}

bool RepairBodyPartItemOperationRequest::ExecuteLocally(ItemsOperationContext& context,
                                                        const core::ConnectionIdPtr& owner) {
  // A second run would replace the snapshot with the state after the first repair.
  CheckNotExecuted(_initial.has_value());
  return Execute(context, owner);
}

bool RepairBodyPartItemOperationRequest::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  CheckExecuted(_initial.has_value());
  // ExecuteAuthoritative fills _usedUpKit, so after ExecuteLocally alone this step is skipped.
  // When the kit can't be put back, _initial stays set and the body part stays repaired.
  if (_usedUpKit && !_usedUpKit->RestoreAndPublishEvent(context)) {
    kRequestLog.Error("Can't restore source item (Itemid={ItemId})", ItemId);
    return false;
  }
  _usedUpKit.reset();
  // Read now, because Restore empties _initial before the events are published.
  const core::UniqueId bodyPartItemId = _initial->bodyPart->Id();
  Restore();
  PublishEvents(context, bodyPartItemId);
  return true;
}

ItemOperationPtr RepairBodyPartItemOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                          const core::ConnectionIdPtr& sender) {
  if (!Execute(context, sender)) return Failed();
  auto response = std::make_shared<RepairBodyPartItemOperationResponse>();
  response->OperationId = OperationId;
  response->ItemId = ItemId;
  const auto* charges = _initial->kit->GetComponent<DurabilityComponent>();
  const float left = charges ? charges->Durability() : DurabilityComponent::kInfiniteDurability;
  // With 30 left, the response carries 30 and the kit stays. With 0 left, LeftDurability stays
  // absent and the kit leaves the storage; the client does the same when it finds no value.
  if (left > 0) {
    response->LeftDurability = left;
  } else {
    _usedUpKit = Utils::RemoveItemFromStorageAndPublishEvent(*_initial->kit, context);
  }
  return response;
}

// --- The response

static const engine::Logger kResponseLog = engine::Logger::Get("RepairBodyPartItemOperationResponse");

void RepairBodyPartItemOperationResponse::Describe(engine::TypeBuilder<RepairBodyPartItemOperationResponse>& t) {
  t.TypeId("RepairBodyPartItemOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("ItemId", &RepairBodyPartItemOperationResponse::ItemId).Key(2);
  t.Field("LeftDurability", &RepairBodyPartItemOperationResponse::LeftDurability).Key(3);
}

// Sets the server's absolute value instead of a difference, so it doesn't matter what the client
// has computed for the kit. The body part is not in the response and keeps the state from
// ExecuteLocally.
bool RepairBodyPartItemOperationResponse::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  Item* kit = context.FindItem(ItemId);
  if (!kit) {
    kResponseLog.Error("Can't find repair kit (ItemId={ItemId})", ItemId);
    return false;
  }
  if (auto* charges = kit->GetComponent<DurabilityComponent>()) charges->SetDurability(LeftDurability.value_or(0));
  // Published before the removal, while the kit can still be found by its id.
  Utils::PublishItemChanged(context, ItemId);
  if (!LeftDurability) Utils::RemoveItemFromStorageAndPublishEvent(*kit, context);
  return true;
}

}  // namespace items
