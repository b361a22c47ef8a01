/*
 * Cuts parts off a dead character and breaks the locks of worn containers. A cut first resolves
 * the acting player, the target and the body it belongs to, then lets Dissect change each part,
 * offers a single part to the player through PickUp, and publishes one event with the ids that
 * Dissect collected in _dissectedItemIds. Unlocking reaches the worn items through the container
 * that holds the target, and publishes changes item by item.
 */
#include "items/interactions/DissectOperations.h"

#include "core/events/EventBus.h"
#include "core/random/RandomUtils.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/AttributeId.h"
#include "items/components/BodyComponents.h"
#include "items/components/CharacterComponent.h"
#include "items/components/DissectableComponent.h"
#include "items/components/LockComponent.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/OperationRules.h"

namespace items {

// --- DissectBodyOperation

void DissectBodyOperation::Describe(engine::TypeBuilder<DissectBodyOperation>& t) {
  t.TypeId("DissectBodyOperation").Base<AbstractServerOnlyItemOperation>();
}

ItemOperationPtr DissectBodyOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                            const core::ConnectionIdPtr& sender) {
  return Respond(Execute(context, sender));
}

// Takes null, so the item of an empty slot can be passed in directly and counts as nothing to cut.
static bool CanBeDissected(const Item* item) {
  const auto* bodyPart = item ? item->GetComponent<BodyPartComponent>() : nullptr;
  return bodyPart && !bodyPart->BodyPartState().IsDismembered &&
         !HasStatus(bodyPart->BodyPartState().Status, BodyPartStatus::Destroyed);
}

bool DissectBodyOperation::Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) {
  const std::optional<int32_t> victim = context.FindOwnerPlayerId(_targetItemId);
  const std::optional<int32_t> actor = context.FindPlayerIdByConnectionId(sender);
  Item* target = context.FindItem(_targetItemId);
  // Stays null without a victim, so the check of body below also guarantees that *victim can be
  // read at the end.
  const Equipment* body = victim ? context.FindEquipmentByPlayerId(*victim) : nullptr;
  // Since the cut began, a living player may have put the body part on.
  if (!actor || !target || !body || !context.IsPlayerDead(victim)) return false;

  DissectBodyEventArgs eventArgs;
  if (target->HasComponent<CharacterComponent>()) {
    // Parts that can't be cut are skipped without failing the operation, and the event lists just
    // those that were cut.
    for (const EquipmentSlotType slotType : body->Settings().DissectableItemSlots)
      if (Item* bodyPart = body->GetItemFromSlot(slotType); CanBeDissected(bodyPart))
        Dissect(*bodyPart, context, sender);
  } else {
    // Looked up before PickUp can move the part out of its slot. An index of -1 means that the
    // target isn't in a slot of this body, and the operation fails before anything is changed.
    const int32_t slotIndex = body->GetSlotIndexForItem(_targetItemId);
    if (slotIndex == -1 || !CanBeDissected(target)) return false;
    eventArgs.TargetSlotType = body->GetSlotType(slotIndex);
    Dissect(*target, context, sender);
    if (Equipment* equipment = context.FindEquipmentByPlayerId(*actor)) PickUp(*target, *equipment, context);
  }
  eventArgs.DissectedItemIds = _dissectedItemIds;
  eventArgs.ActorPlayerId = *actor;
  eventArgs.TargetPlayerId = *victim;
  context.EventPublisher().Publish(std::move(eventArgs));
  return true;
}

void DissectBodyOperation::Dissect(Item& bodyPart, ItemsOperationContext& context,
                                   const core::ConnectionIdPtr& sender) {
  // The component is used without a check, so callers must have passed the part through
  // CanBeDissected.
  auto& component = *bodyPart.GetComponent<BodyPartComponent>();
  ItemUtils::SetStatusRecursively(bodyPart, ItemStatusId::Mint, StatusMode::Add);
  const GameplayConstantsData* constants = Utils::GetGameplayConstants(context);
  const float skill =
      Utils::GetAttributeValue(context, sender, AttributeId::DissectSuccessChanceMultiplier).value_or(1);
  // Missing constants or a missing attribute count as a factor of 1. For example, 0.8 * 1.25 * 0.5
  // gives 0.5, so a roll of 0.5 or more breaks the part.
  const float chance = (constants ? constants->DissectionSettings.DissectSuccessChance : 1) * skill *
                       component.GetData().DissectSuccessChanceMultiplier;
  const bool isBroken = core::RandomUtils::NextDouble() >= static_cast<double>(chance);
  bodyPart.SetBroken(isBroken);

  // A copy, so the new health takes effect through Set below. For a broken part the factor is 0,
  // which leaves no health.
  BodyPartState state = component.BodyPartState();
  // The chance counts twice: with a chance of 0.8 the part keeps 64 % of its health.
  for (int i = 0; i < 2; ++i) state.SetHealth((isBroken ? 0 : chance) * state.Health, state.MaxHealth);
  component.Set(state);
  component.RestoreStatus();
  if (auto* dissectable = bodyPart.GetComponent<DissectableComponent>()) dissectable->ResetSegmentsCount();
  _dissectedItemIds.push_back(bodyPart.Id());
}

// Remembers the part's present place before taking it out, so that it can be put back when no
// container has room.
void DissectBodyOperation::PickUp(Item& bodyPart, Equipment& equipment, ItemsOperationContext& context) {
  const ParentCache place(bodyPart, context, ItemSlotAccess::ForEveryone);
  if (!place.TakeBack(context)) return;
  if (const auto container = Utils::AddItemInFreeContainer(bodyPart, equipment))
    Utils::PublishContainerChanged(context, container->ContainerId);
  else
    place.RestoreParent(context);
}

// --- UnlockEquipmentOperation

void UnlockEquipmentOperation::Describe(engine::TypeBuilder<UnlockEquipmentOperation>& t) {
  t.TypeId("UnlockEquipmentOperation").Base<AbstractServerOnlyItemOperation>();
}

ItemOperationPtr UnlockEquipmentOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                const core::ConnectionIdPtr& sender) {
  const Item* target = context.FindItem(_targetItemId);
  // The cast gives null for a container of another kind and for none at all, so a target that
  // isn't held in equipment fails below.
  const auto* body = target ? dynamic_cast<const EquipmentContainerAdapter*>(target->Container()) : nullptr;
  IItemStatusProvider* statuses = context.GetItemStatusProvider(sender);
  if (!body || !statuses) return Failed();
  bool isAnyBroken = false;
  for (const auto& [slotIndex, item] : body->Equipment().GetEquippedItems()) {
    auto* lock = item.GetComponent<LockComponent>();
    if (!lock || !item.IsContainer()) continue;
    lock->Break();
    isAnyBroken = true;
    Utils::PublishItemChanged(context, item.Id());
    // Limits the event to items that the player hasn't inspected yet, while the container change
    // below is published either way.
    if (!statuses->IsInspected(item.Id())) {
      statuses->SetIsInspected(item.Id(), true);
      ItemInspectedEventArgs inspected;
      inspected.PlayerId = context.FindPlayerIdByConnectionId(sender);
      inspected.ItemId = item.Id();
      context.EventPublisher().Publish(std::move(inspected));
    }
    Utils::PublishContainerChanged(context, item.Id());
  }
  // Copies the equipment's inspected state to the target, so this can clear the target's flag as
  // well as set it. Without a broken lock nothing is copied, yet the operation still succeeds.
  if (isAnyBroken) statuses->SetIsInspected(_targetItemId, statuses->IsInspected(body->Equipment().Id()));
  return Succeeded();
}

}  // namespace items
