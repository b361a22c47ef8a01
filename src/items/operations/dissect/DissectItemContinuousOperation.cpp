#include "items/operations/dissect/DissectItemContinuousOperation.h"

#include <algorithm>
#include <utility>

#include "core/events/EventBus.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/AttributeId.h"
#include "items/attributes/IAttributeHost.h"
#include "items/attributes/IAttributesDataProvider.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/DissectableComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/events/InspectItemContainerEventArgs.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "items/operations/dissect/AngleGrinderState.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("DissectItemContinuousOperation");

void DissectItemContinuousOperation::Describe(engine::TypeBuilder<DissectItemContinuousOperation>& t) {
  t.TypeId("DissectItemContinuousOperation")
      .Base<BaseContinuousOperation>()
      .Implements<IDissectItemOperation>()
      .Mark(core::kSentByClients);
  t.Field("TargetItemId", &DissectItemContinuousOperation::TargetItemId).Key(3);
}

void DissectItemContinuousOperation::FinishConfirmation::Describe(engine::TypeBuilder<FinishConfirmation>& t) {
  t.TypeId("DissectItemContinuousOperation.FinishConfirmation").Base<AbstractFinishConfirmation>();
  t.Field("RemovedItemsId", &FinishConfirmation::RemovedItemsId).Key(2);
  t.Field("ChangedItemsDto", &FinishConfirmation::ChangedItemsDto).Key(3);
  t.Field("InspectAfterDissection", &FinishConfirmation::InspectAfterDissection).Key(4);
}

DissectItemContinuousOperation::DissectItemContinuousOperation() = default;
DissectItemContinuousOperation::DissectItemContinuousOperation(const core::UniqueId& targetItemId,
                                                               bool blockTillPreparationFinished)
    : TargetItemId(targetItemId) {
  BlockTillPreparationFinished = blockTillPreparationFinished;
}
DissectItemContinuousOperation::~DissectItemContinuousOperation() = default;

std::string DissectItemContinuousOperation::ToString() const {
  return BaseContinuousOperation::ToString() + " TargetItemId: " + TargetItemId.ToString();
}

// --- Checks

bool DissectItemContinuousOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  return MakePlan(context, owner, false).has_value();
}

std::optional<DissectItemContinuousOperation::Plan> DissectItemContinuousOperation::MakePlan(
    ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool logError) {
  ErrorCode = ErrorCodes::None;
  const std::optional<int32_t> playerId = context.FindPlayerIdByConnectionId(player);
  const Equipment* equipment = playerId ? context.FindEquipmentByPlayerId(*playerId) : nullptr;
  if (!equipment) {
    if (logError) kLog.Error("Can't find player id for {SenderId}", player);
    return {};
  }
  const IAttributesDataProvider* attributes = context.GetAttributesDataProvider(player);
  if (!attributes) {
    if (logError) kLog.Error("Can't find attribute host for sender {SenderId}", player);
    return {};
  }
  if (!attributes->GetAttributeHost().TryGetBooleanValue(AttributeId::DissectionAbility).value_or(false)) {
    if (logError) kLog.Error("Dissecting ability is not allowed for sender {SenderId}", player);
    ErrorCode = ErrorCodes::NoAngleGrinderInToolSlot;
    return {};
  }
  Item* target = context.FindItem(TargetItemId);
  if (!target || !Utils::IsPlayerInRangeOfItem(context, playerId, target, 0)) return {};
  const std::optional<int32_t> owner = context.FindOwnerPlayerId(TargetItemId);
  const bool isOfLivingPlayer = owner && !context.IsPlayerDead(owner);
  const auto* dissectable = target->GetComponent<DissectableComponent>();
  if (isOfLivingPlayer || !dissectable || dissectable->CurrentSegmentsCount() < 1) {
    if (logError && !dissectable)
      kLog.Error("Can't dissect item - no dissectable component on item (ItemId={ItemId};ItemTemplateId={TemplateId})",
                 target->Id(), target->TemplateId());
    ErrorCode = ErrorCodes::CantDissectItemFromSlot;
    return {};
  }

  if (logError) kLog.Info("Searching grinder disks (playerId={playerId})", playerId);
  AngleGrinderState::SegmentsData segments{.OneSegmentDissectDuration = dissectable->OneSegmentDissectDuration(),
                                           .ConstantDissectDuration = dissectable->ConstantDissectDuration(),
                                           .LeftSegmentsToDissect = dissectable->CurrentSegmentsCount()};
  auto grinder = std::make_unique<AngleGrinderState>(*equipment, attributes->GetAttributeHost());
  grinder->FindGrinderDisks(segments, logError);
  if (segments.ActualSegmentsToDissectCount < 1) {
    if (logError && grinder->GrinderItem())
      kLog.Error("Can't find angle grinder disk for player (playerId={PlayerId})", playerId);
    ErrorCode = ErrorCodes::NoAngleGrinderDisk;
    return {};
  }
  return Plan{target->shared_from_this(), std::move(grinder), segments.TotalDurationWithModifiers,
              segments.ActualSegmentsToDissectCount};
}

// --- Starting the cut

bool DissectItemContinuousOperation::BeforeStart(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                                 bool isAuthority) {
  _isDissected = false;
  std::optional<Plan> plan = MakePlan(context, player, isAuthority);
  if (!plan) return false;
  _targetItem = std::move(plan->TargetItem);
  _angleGrinderState = std::move(plan->Grinder);
  SetActionsToDo(plan->SegmentsCount);
  if (!Start(context, player)) {
    _angleGrinderState->Revert();
    return false;
  }
  const ItemPtr& grinder = _angleGrinderState->GrinderItem();
  ContinuousOperationDto mark = CreateMark(GetActionDuration(context, player).value_or(0), true, grinder->Id());
  mark.OperationDuration = plan->TotalDuration;
  PublishStarted(context, player, mark, InteractionId::DissectItem, TargetItemId);
  return true;
}

bool DissectItemContinuousOperation::Start(ItemsOperationContext& context, const core::ConnectionIdPtr& player) {
  if (!_angleGrinderState->PeekNextDisk() || !GetActionDuration(context, player)) return false;
  _angleGrinderState->DecreaseCurrentDiskDurability(context, 1);  // pays for the first segment
  return _angleGrinderState->TryLoadDiskToGrinder(context);
}

// --- Cutting segments

std::optional<float> DissectItemContinuousOperation::GetActionDuration(ItemsOperationContext&,
                                                                       const core::ConnectionIdPtr&) {
  return _angleGrinderState && _targetItem ? _angleGrinderState->TryGetActionDuration(*_targetItem) : std::nullopt;
}

bool DissectItemContinuousOperation::ExecuteOneTime(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                                    bool) {
  if (!context.FindPlayerIdByConnectionId(player)) {
    kLog.Error("Can't find initiator");
    return false;
  }
  const std::optional<int32_t> left = _angleGrinderState->DecreaseCurrentDissectableSegments(context, *_targetItem);
  if (!left) return false;
  _isDissected = *left == 0;
  if (!_angleGrinderState->TryReloadDisk(context)) return false;
  // The disk wears for each segment when its cut begins.
  if (!_isDissected && ActionsToDoCount() > 1) _angleGrinderState->DecreaseCurrentDiskDurability(context, 1);
  return !_isDissected;
}

// --- Finishing the cut

void DissectItemContinuousOperation::Finish(ItemsOperationContext& context, const core::ConnectionIdPtr& player) {
  SetFinished();
  _angleGrinderState->TryReloadDisk(context);
  const std::optional<int32_t> playerId = context.FindPlayerIdByConnectionId(player);
  if (!_isDissected || !playerId) return;
  if (auto* visual = _targetItem->GetComponent<VisualStateComponent>()) {
    _angleGrinderState->AddWayBack(
        [target = _targetItem, visual, state = visual->CurrentStateId(), tick = visual->TickStarted()] {
          visual->SetState(state, tick);
          return true;
        });
    visual->SetState(_targetItem->GetComponent<DissectableComponent>()->DepletedVisualStateId(),
                     context.GetSessionTick());
  }
  DissectItemEventArgs eventArgs;
  eventArgs.ActorPlayerId = *playerId;
  eventArgs.TargetItem = _targetItem;
  eventArgs.ItemTemplateId = _angleGrinderState->LastUsedDiskItemTemplateId();
  context.EventPublisher().Publish(std::move(eventArgs));
}

bool DissectItemContinuousOperation::FinishLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  Finish(context, owner);
  return true;
}

ItemOperationPtr DissectItemContinuousOperation::CreateFinishConfirmation(ItemsOperationContext& context,
                                                                          const core::ConnectionIdPtr& sender) {
  Finish(context, sender);
  auto confirmation = std::make_shared<FinishConfirmation>();
  confirmation->InspectAfterDissection = _isDissected && HandleDissectResult(context, sender);
  context.EventPublisher().Publish(
      SendItemUpdateMessageEventArgs(TargetItemId, context.FindPlayerIdByConnectionId(sender), false));

  const std::vector<core::UniqueId>& removed = _angleGrinderState->RemovedItemIds();
  confirmation->RemovedItemsId = removed;
  const IItemStatusProvider* statuses = context.GetItemStatusProvider(sender);
  const auto addChanged = [&](const Item& item) {
    confirmation->ChangedItemsDto.push_back(ItemFactory::CreateDtoFrom(item, statuses));
  };
  addChanged(*_targetItem);  // other players may have cut the target, too
  for (const auto& [id, item] : _angleGrinderState->ChangedItems())
    if (item != _targetItem && std::ranges::find(removed, id) == removed.end()) addChanged(*item);
  return confirmation;
}

bool DissectItemContinuousOperation::HandleDissectResult(ItemsOperationContext& context,
                                                         const core::ConnectionIdPtr& sender) const {
  auto& dissectable = *_targetItem->GetComponent<DissectableComponent>();
  const std::optional<int32_t> playerId = context.FindPlayerIdByConnectionId(sender);
  if (dissectable.ProcessResult() && playerId)
    if (const ItemOperationPtr result =
            dissectable.ProcessResult()->CreateItemOperation(context, *playerId, _targetItem.get()))
      result->ExecuteAuthoritative(context, sender);
  if (dissectable.CurrentDissectsLeft() > 0) dissectable.ResetSegmentsCount();
  return dissectable.InspectAfterDissection();
}

bool DissectItemContinuousOperation::ApplyFinishConfirmation(ItemsOperationContext& context,
                                                             const AbstractFinishConfirmation& confirmation,
                                                             const core::ConnectionIdPtr& owner) {
  const auto* result = engine::As<FinishConfirmation>(&confirmation);
  if (!result) {
    kLog.Error("Incorrect type of confirmation (Type={Type})", confirmation.GetType().Name());
    return false;
  }
  // The server may have cut more or fewer segments.
  _angleGrinderState->Revert();
  for (const core::UniqueId& id : result->RemovedItemsId)
    if (Item* item = context.FindItem(id)) Utils::RemoveItemFromStorageAndPublishEvent(*item, context);
  for (const ItemDto& dto : result->ChangedItemsDto) {
    Item* item = context.FindItem(dto.Id);
    if (!item) {
      kLog.Error("Can't find changed item {ItemId}", dto.Id);
      continue;
    }
    // A body part may have gone from a slot of the body into the player's backpack.
    Equipment* owner = dto.ParentId.IsEmpty() ? nullptr : context.FindOwner(dto.Id);
    if (owner && owner->IsEquipped(dto.Id)) owner->RemoveItem(*item);
    ItemFactory::ApplyDto(context.ItemsManager(), *item, dto);
    Utils::PublishItemChanged(context, dto.Id);
    if (const Item* parent = item->Parent()) Utils::PublishContainerChanged(context, parent->Id());
  }
  if (const auto* visual = _targetItem->GetComponent<VisualStateComponent>(); visual && visual->CurrentStateId() != 0)
    context.EventPublisher().Publish(ItemVisualChangedEventArgs(TargetItemId));
  const std::optional<int32_t> playerId = context.FindPlayerIdByConnectionId(owner);
  if (result->InspectAfterDissection && playerId)
    context.EventPublisher().Publish(InspectItemContainerEventArgs(TargetItemId, *playerId));
  // Tells the player when the cut has ended because no disk is left for the next segment.
  if (!_isDissected && !MakePlan(context, owner, false) && ErrorCode != ErrorCodes::NoAngleGrinderDisk)
    ErrorCode = ErrorCodes::None;
  return true;
}

bool DissectItemContinuousOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  SetFinished();
  const bool isReverted = _angleGrinderState->Revert();
  if (!isReverted) kLog.Error("Reverting locally failed");
  for (const auto& [id, item] : _angleGrinderState->ChangedItems()) Utils::PublishItemChanged(context, id);
  PublishFinished(context, owner);
  return isReverted;
}

}  // namespace items
