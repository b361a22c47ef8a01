#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "items/damage/RepairTask.h"
#include "items/operations/processing/BaseContinuousOperation.h"

namespace items {

class IHealthDataProvider;
class RepairScheduler;

// The free but slow automatic repair of the body between raids. No processor runs this operation: whenever the meta
// server needs the progress of the repair, it makes a new one, starts it, and advances it by the time that has passed.
class AutoRepairContinuousOperation final : public BaseContinuousOperation {
 public:
  ENGINE_TYPE(AutoRepairContinuousOperation)

  float RemainingTime() const;  // in seconds; call it after the start

  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }

 protected:
  bool BeforeStart(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) override;
  std::optional<float> GetActionDuration(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
  bool ExecuteOneTime(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) override;

 private:
  bool FindBody(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool logError);

  const RepairScheduler* _repairScheduler = nullptr;
  IHealthDataProvider* _healthDataProvider = nullptr;
  std::vector<RepairTask> _repairTaskList;
  size_t _currentTaskIndex = 0;
  int32_t _currentTaskRepeatCount = 0;  // finished repetitions of the current task
  float _operationDuration = 0;
};

}  // namespace items
