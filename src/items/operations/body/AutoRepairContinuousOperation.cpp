/*
 * Repairs the body over time from a list of tasks that the repair scheduler builds, without using
 * up a repair kit. BeforeStart looks up the scheduler and the health data, builds the list, and
 * sets the number of actions and the total duration that RemainingTime counts down from.
 * GetActionDuration and ExecuteOneTime then follow the same index into that list, so they need a
 * successful start first.
 */
#include "items/operations/body/AutoRepairContinuousOperation.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/IAccount.h"
#include "items/damage/IHealthDataProvider.h"
#include "items/damage/RepairScheduler.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/model/BaseComponent.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("AutoRepairContinuousOperation");

void AutoRepairContinuousOperation::Describe(engine::TypeBuilder<AutoRepairContinuousOperation>& t) {
  t.TypeId("AutoRepairContinuousOperation").Base<BaseContinuousOperation>();
}

// Gives 0 rather than a negative time when more has passed than planned: 40 s planned and 45 s
// passed give 0.
float AutoRepairContinuousOperation::RemainingTime() const {
  return std::max(_operationDuration - TimePassed(), 0.0f);
}

bool AutoRepairContinuousOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  return FindBody(context, owner, false);
}

// Fills the scheduler and health fields as a side effect, also when called from CanExecute, and
// may leave either null when it returns false.
bool AutoRepairContinuousOperation::FindBody(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                             bool logError) {
  const IAccount* account = context.GetAccount(player);
  _repairScheduler = context.GetRepairScheduler(player);
  _healthDataProvider = context.GetHealthDataProvider(player);
  if (account && account->GetEquipment() && _repairScheduler && _healthDataProvider) return true;
  if (logError) {
    kLog.Error(!account || !account->GetEquipment() ? "Can't find Equipment (accountId={accountId})"
               : !_repairScheduler                  ? "Can't find RepairScheduler (accountId={accountId})"
                                                    : "Can't find HealthDataProvider (accountId={accountId})",
               account ? std::optional(account->GetId()) : std::nullopt);
  }
  return false;
}

bool AutoRepairContinuousOperation::BeforeStart(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                                bool isAuthority) {
  if (!FindBody(context, player, !isAuthority)) return false;
  _repairTaskList = _repairScheduler->BuildRepairStrategy({RepairStrategyType::AutoRepair});
  // With nothing to repair the operation counts as finished although the start is refused, and no
  // start is published.
  if (_repairTaskList.empty()) {
    SetFinished();
    return false;
  }
  // Repetitions count as separate actions: two of 5 s and three of 10 s make 5 actions and 40 s.
  int32_t actionsCount = 0;
  for (const RepairTask& task : _repairTaskList) {
    actionsCount += task.RepeatCount;
    _operationDuration += task.Duration * static_cast<float>(task.RepeatCount);
  }
  SetActionsToDo(actionsCount);
  ContinuousOperationDto mark = CreateMark(_repairTaskList.front().Duration, false, core::UniqueId::Empty);
  mark.OperationDuration = _operationDuration;
  PublishStarted(context, player, mark, InteractionId::Repair, core::UniqueId::Empty);
  return true;
}

std::optional<float> AutoRepairContinuousOperation::GetActionDuration(ItemsOperationContext&,
                                                                      const core::ConnectionIdPtr&) {
  if (_currentTaskIndex >= _repairTaskList.size()) return std::nullopt;
  return _repairTaskList[_currentTaskIndex].Duration;
}

bool AutoRepairContinuousOperation::ExecuteOneTime(ItemsOperationContext& context, const core::ConnectionIdPtr&, bool) {
  if (_currentTaskIndex >= _repairTaskList.size()) return false;
  const RepairTask& task = _repairTaskList[_currentTaskIndex];

  // Removes the status from all body parts at once. Restored health is shared among them.
  std::vector<std::pair<int32_t, core::UniqueId>> bodyParts;
  // The parts are collected before any is changed, because the share of health depends on how many
  // there are.
  for (const auto& [bodyPartId, itemId] : _healthDataProvider->GetBodyPartsItemsIds()) {
    const std::optional<BodyPartState> state = _healthDataProvider->CanRepairBodyPart(bodyPartId);
    if (state && HasStatus(state->Status, task.Status)) bodyParts.emplace_back(bodyPartId, itemId);
  }
  // Health of 30 for three damaged parts gives 10 each; for another status each part gets the full
  // amount. Testing for an empty list also prevents a division by zero.
  const bool isShared = task.Status == BodyPartStatus::Damaged && !bodyParts.empty();
  const float health = isShared ? task.Health / static_cast<float>(bodyParts.size()) : task.Health;
  for (const auto& [bodyPartId, itemId] : bodyParts) {
    BodyPartState state = *_healthDataProvider->TryGetBodyPartState(bodyPartId);
    state.ApplyRepair(health);
    state.RemoveStatus(task.Status);
    _healthDataProvider->SetBodyPartState(bodyPartId, state);
    Utils::PublishItemChanged(context, itemId);
  }

  // With a RepeatCount of 3, the third call moves on to the next task and counts from 0 again.
  if (++_currentTaskRepeatCount >= task.RepeatCount) {
    ++_currentTaskIndex;
    _currentTaskRepeatCount = 0;
  }
  // Full health leaves no actions to do, even if tasks remain in the list.
  if (_healthDataProvider->IsFullHealth()) SetActionsToDo(0);
  return true;
}

}  // namespace items
