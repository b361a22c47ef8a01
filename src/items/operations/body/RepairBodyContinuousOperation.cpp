/*
 * Repairs the body step by step with repair kits. BeforeStart turns the request into a list of
 * tasks, TrySetItemActive marks the kit of the current one, and ExecuteOneTime takes the charges,
 * announces the repair on the server and moves through the list. Used-up kits and former
 * durabilities are kept in `_removedItems` and `_initialDurability`. From them the server builds
 * its finish confirmation, and the client undoes its prediction before it applies that
 * confirmation or when it reverts.
 */
#include "items/operations/body/RepairBodyContinuousOperation.h"

#include <algorithm>
#include <utility>

#include "core/events/EventBus.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/damage/IHealthDataProvider.h"
#include "items/damage/RepairScheduler.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/model/BaseComponent.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

namespace {

const engine::Logger kLog = engine::Logger::Get("RepairBodyContinuousOperation");

// Every status but Damaged and Leaking gets the interaction for jammed parts.
InteractionId InteractionFor(BodyPartStatus status) {
  switch (status) {
    case BodyPartStatus::Damaged:
      return InteractionId::Repair;
    case BodyPartStatus::Leaking:
      return InteractionId::RepairLeaking;
    default:
      return InteractionId::RepairJammed;
  }
}

struct Total {
  float duration = 0;
  int32_t repeatCount = 0;
};

// Sums the durations and repetitions of all tasks, or only of the tasks that use the given kit.
Total Sum(const std::vector<RepairTask>& tasks, const core::UniqueId* itemId = nullptr) {
  // Three repetitions of 2 s and one of 4 s give 10 s and 4 repetitions, so the marks get an
  // average of 2.5 s.
  Total total;
  for (const RepairTask& task : tasks) {
    if (itemId && task.ItemId != *itemId) continue;
    total.duration += task.Duration * static_cast<float>(task.RepeatCount);
    total.repeatCount += task.RepeatCount;
  }
  return total;
}

}  // namespace

void RepairBodyContinuousOperation::Describe(engine::TypeBuilder<RepairBodyContinuousOperation>& t) {
  t.TypeId("RepairBodyContinuousOperation").Base<BaseContinuousOperation>().Mark(core::kSentByClients);
  t.Field("StrategyType", &RepairBodyContinuousOperation::StrategyType).Key(3);
  t.Field("Status", &RepairBodyContinuousOperation::Status).Key(4);
  t.Field("ItemId", &RepairBodyContinuousOperation::ItemId).Key(5);
  t.Field("BodyPartId", &RepairBodyContinuousOperation::BodyPartId).Key(6);
  t.Field("InstantRepair", &RepairBodyContinuousOperation::InstantRepair).Key(7);
}

void RepairBodyContinuousOperation::FinishConfirmation::Describe(engine::TypeBuilder<FinishConfirmation>& t) {
  t.TypeId("RepairFullBodyContinuousOperation.FinishConfirmation").Base<AbstractFinishConfirmation>();
  t.Field("RemovedItemsId", &FinishConfirmation::RemovedItemsId).Key(2);
  t.Field("ChangedItemsDto", &FinishConfirmation::ChangedItemsDto).Key(3);
}

// --- Starting the repair

bool RepairBodyContinuousOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  return FindBody(context, owner, false);
}

// Fills the fields that the rest of the operation works with, so CanExecute sets them too. It
// doesn't look at damage or kits: a true CanExecute doesn't promise that the start succeeds.
bool RepairBodyContinuousOperation::FindBody(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                             bool logError) {
  const std::optional<int32_t> playerId = context.FindPlayerIdByConnectionId(player);
  if (!playerId) {
    if (logError) kLog.Error("Can't find Account for sender {ConnectionId}", player != nullptr);
    return false;
  }
  _playerId = *playerId;
  _equipment = context.FindEquipmentByPlayerId(_playerId);
  _repairScheduler = context.GetRepairScheduler(player);
  _healthDataProvider = context.GetHealthDataProvider(player);
  if (_equipment && _repairScheduler && _healthDataProvider) return true;
  if (logError) {
    kLog.Error(!_equipment         ? "Can't find Equipment for playerId {PlayerId}"
               : !_repairScheduler ? "Can't find RepairScheduler for playerId {PlayerId}"
                                   : "Can't find HealthDataProvider for playerId {PlayerId}",
               _playerId);
  }
  return false;
}

bool RepairBodyContinuousOperation::BeforeStart(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                                bool isAuthority) {
  if (!FindBody(context, player, isAuthority)) return false;
  if (_repairScheduler->CanNotRepairDestroyedBodyParts()) {
    ErrorCode = ErrorCodes::ItemIsIrreparable;
    return false;
  }
  _repairTaskList = _repairScheduler->BuildRepairStrategy({StrategyType, Status, ItemId, BodyPartId});
  if (_repairTaskList.empty()) {
    if (isAuthority) kLog.Error("Can't apply empty RepairTaskList for playerId {PlayerId}", _playerId);
    return false;
  }
  _currentTask = 0;
  _currentTaskRepeat = 0;
  // The list must be complete by now, because the kit's mark sums up its tasks. The call also sets
  // `_currentItem`, which the start event below needs.
  if (!TrySetItemActive(context, _repairTaskList.front().ItemId, isAuthority)) return false;
  const Total total = Sum(_repairTaskList);
  _overallDuration = total.duration;
  SetActionsToDo(total.repeatCount);

  // The mark carries the average duration of a repetition, while GetActionDuration gives the real
  // one of the current task.
  PublishStarted(
      context, player, CreateMark(total.duration / static_cast<float>(total.repeatCount), true, _currentItem->Id()),
      InteractionFor(Status), core::UniqueId::Empty, core::UniqueId::Empty, _repairTaskList.front().BodyPartId);
  return true;
}

// --- Repair kits

bool RepairBodyContinuousOperation::TrySetItemActive(ItemsOperationContext& context, const core::UniqueId& itemId,
                                                     bool logError) {
  // The previous kit is released before the next is marked, so that it doesn't stay locked. At the
  // start there is none, and null is passed on.
  ReleaseItems(context);
  Item* item = _equipment->FindItem(itemId);
  if (!item) {
    if (logError) kLog.Error("Can't find item {ItemId} for playerId {PlayerId}", itemId, _playerId);
    return false;
  }
  _currentItem = item->shared_from_this();
  // Covers all tasks with this kit, not just the current one: with kits A, A, B in the list, A's
  // mark spans the first two.
  const Total use = Sum(_repairTaskList, &itemId);
  ContinuousOperationDto mark = CreateMark(use.duration / static_cast<float>(use.repeatCount), true, itemId);
  mark.ActionsCount = use.repeatCount;
  mark.OperationDuration = use.duration;
  Utils::MarkItemAsParticipatingInContinuousOperation(context, item, mark);
  return true;
}

void RepairBodyContinuousOperation::ReleaseItems(ItemsOperationContext& context) {
  Utils::MarkItemAsParticipatingInContinuousOperation(context, _currentItem.get(), std::nullopt);
  _currentItem = nullptr;
}

// Also takes the kit out of its place when the last charge is gone, except in the repair kit slot,
// where it stays. With a durability of 3 and a cost of 1, the third call removes it.
bool RepairBodyContinuousOperation::DecreaseItemDurability(ItemsOperationContext& context, float quantity,
                                                           bool logError) {
  Item& item = *_currentItem;
  auto* charges = item.GetComponent<DurabilityComponent>();
  if (!charges) {
    if (logError) kLog.Error("Item doesn't support durability operations {ItemId}", item.Id());
    return false;
  }
  // Returns before anything is recorded, so such a kit is neither restored nor confirmed later.
  if (charges->InfiniteDurability()) return true;
  // Must come before Decrease, to record the value that RestoreItems sets again.
  _initialDurability.Add(item.Id(), charges->Durability());
  charges->Decrease(quantity);
  item.TryRemoveComponent<CommodityComponent>();  // the old price
  Utils::PublishItemChanged(context, item.Id());
  if (charges->Durability() > 0 || _equipment->GetItemFromSlot(EquipmentSlotType::RepairKitSlot) == &item) return true;
  if (auto removed = Utils::RemoveItemFromStorageAndPublishEvent(item, context))
    _removedItems.push_back(*std::move(removed));
  return true;
}

// Undoes the local use of kits, except for those in `exceptIds`. The exchange empties both
// records, so a second call finds nothing to restore.
void RepairBodyContinuousOperation::RestoreItems(ItemsOperationContext& context,
                                                 const std::vector<core::UniqueId>& exceptIds) {
  const auto isGone = [&](const core::UniqueId& id) { return std::ranges::find(exceptIds, id) != exceptIds.end(); };
  // Removed kits come back first, because the loop below looks items up through the context, where
  // a removed one can't be found.
  for (const Utils::RemovedItem& removed : std::exchange(_removedItems, {}))
    if (!isGone(removed.Item->Id()) && !removed.RestoreAndPublishEvent(context))
      kLog.Error("Can't restore source item {ItemId}", removed.Item->Id());
  for (const auto& [itemId, durability] : std::exchange(_initialDurability, {})) {
    if (isGone(itemId)) continue;
    Item* item = context.FindItem(itemId);
    if (!item) {
      kLog.Error("Can't find item {ItemId} to restore initial durability", itemId);
      continue;
    }
    // The component isn't tested for null: DecreaseItemDurability records only items that have
    // one.
    item->GetComponent<DurabilityComponent>()->SetDurability(durability);
    Utils::MarkItemAsParticipatingInContinuousOperation(context, item, std::nullopt);
  }
}

// --- Repetitions

const RepairTask* RepairBodyContinuousOperation::CurrentTask() const {
  // Null after the last task, and also once FinishLocally has cleared the list.
  return _currentTask < _repairTaskList.size() ? &_repairTaskList[_currentTask] : nullptr;
}

std::optional<float> RepairBodyContinuousOperation::GetActionDuration(ItemsOperationContext&,
                                                                      const core::ConnectionIdPtr&) {
  const RepairTask* task = CurrentTask();
  return task ? std::optional(task->Duration) : std::nullopt;
}

// Carries out one repetition of the current task. Health isn't changed here: the server publishes
// an event for it, and the client only predicts the use of the kit.
bool RepairBodyContinuousOperation::ExecuteOneTime(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                                   bool isAuthority) {
  const RepairTask* task = CurrentTask();
  if (!task || _healthDataProvider->GetHealth() == 0) return false;
  const std::optional<BodyPartState> bodyPart = _healthDataProvider->TryGetBodyPartState(task->BodyPartId);
  // The charge comes last in this condition, so a repetition refused because of the body part
  // costs nothing.
  if (!bodyPart || HasStatus(bodyPart->Status, _repairScheduler->GetRestricts(task->Status)) ||
      !DecreaseItemDurability(context, task->ChargesCost, isAuthority))
    return false;
  if (isAuthority) {
    RepairBodyPartEventArgs repair;
    repair.PlayerId = _playerId;
    repair.RepairTask = *task;
    context.EventPublisher().Publish(std::move(repair));
  }
  return ++_currentTaskRepeat < task->RepeatCount || StartNextTask(context, player, isAuthority);
}

// Returns false only when the next kit can't be found; the end of the list is a success.
bool RepairBodyContinuousOperation::StartNextTask(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                                  bool isAuthority) {
  const RepairTask& finished = _repairTaskList[_currentTask];
  ++_currentTask;
  _currentTaskRepeat = 0;
  const RepairTask* next = CurrentTask();
  if (!next) return true;
  // Another kit must be activated first. The same kit on the same body part needs no event, as
  // neither the item nor the animation parameter changes.
  if (next->ItemId != finished.ItemId) {
    if (!TrySetItemActive(context, next->ItemId, isAuthority)) return false;
  } else if (next->BodyPartId == finished.BodyPartId) {
    return true;
  }
  ContinuousOperationChangedEventArgs changed;
  changed.ConnectionId = player;
  changed.OperationId = OperationId;
  changed.OverallDuration = _overallDuration;
  changed.InteractionAnimationParam1 = next->BodyPartId;
  changed.MainItemId = next->ItemId;
  context.EventPublisher().Publish(std::move(changed));
  return true;
}

// --- Finishing the repair

bool RepairBodyContinuousOperation::FinishLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  // An empty list makes further repetitions fail. The records of used kits stay, because a revert
  // or the server's confirmation may still need them.
  _repairTaskList.clear();
  SetFinished();
  ReleaseItems(context);
  return true;
}

// Kit A used up and kit B worn from 5 to 3 give A's id among the removed and B's data among the
// changed. A kit left empty in the repair kit slot counts as changed.
ItemOperationPtr RepairBodyContinuousOperation::CreateFinishConfirmation(ItemsOperationContext& context,
                                                                         const core::ConnectionIdPtr&) {
  auto confirmation = std::make_shared<FinishConfirmation>();
  for (const Utils::RemovedItem& removed : _removedItems) confirmation->RemovedItemsId.push_back(removed.Item->Id());
  for (const auto& [itemId, durability] : _initialDurability) {
    if (std::ranges::find(confirmation->RemovedItemsId, itemId) != confirmation->RemovedItemsId.end()) continue;
    if (const Item* item = context.FindItem(itemId)) {
      confirmation->ChangedItemsDto.push_back(ItemFactory::CreateDtoFrom(*item));
    } else {
      kLog.Error("Can't find changed item {ItemId}", itemId);
    }
  }
  return confirmation;
}

bool RepairBodyContinuousOperation::ApplyFinishConfirmation(ItemsOperationContext& context,
                                                            const AbstractFinishConfirmation& confirmation,
                                                            const core::ConnectionIdPtr&) {
  ReleaseItems(context);  // before the kit may be removed
  const auto* result = engine::As<FinishConfirmation>(&confirmation);
  // Without a confirmation of this type the predicted result is kept.
  if (!result) return true;
  RestoreItems(context, result->RemovedItemsId);  // the client may have repaired more or less than the server
  // Kits that the client had already removed aren't found here and need nothing more.
  for (const core::UniqueId& itemId : result->RemovedItemsId)
    if (Item* item = context.FindItem(itemId)) Utils::RemoveItemFromStorageAndPublishEvent(*item, context);
  // Applied after RestoreItems, which would otherwise overwrite the confirmed durability with the
  // old one.
  for (const ItemDto& dto : result->ChangedItemsDto) {
    if (Item* item = context.FindItem(dto.Id)) {
      ItemFactory::ApplyDto(context.ItemsManager(), *item, dto);
      Utils::MarkItemAsParticipatingInContinuousOperation(context, item, std::nullopt);
    } else {
      kLog.Error("Can't find changed item {ItemId}", dto.Id);
    }
  }
  return true;
}

// Releases the kit and ends the tasks, then restores the kits, and only then publishes the finish,
// so that listeners find the durabilities already restored.
bool RepairBodyContinuousOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  FinishLocally(context, owner);
  RestoreItems(context, {});
  PublishFinished(context, owner);
  return true;
}

}  // namespace items
