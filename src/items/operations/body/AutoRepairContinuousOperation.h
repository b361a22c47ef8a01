#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "items/damage/RepairTask.h"
#include "items/operations/processing/BaseContinuousOperation.h"

namespace items {

class IHealthDataProvider;
class RepairScheduler;

// Between raids the body repairs itself, free and slowly. No processor runs this: the meta side makes one whenever it
// wants to know how far the repair has come, starts it, lets the time that has passed go by at once, and drops it.
class AutoRepairContinuousOperation final : public BaseContinuousOperation {
 public:
  ENGINE_TYPE(AutoRepairContinuousOperation)

  float RemainingTime() const;  // seconds, once it is started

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
  int32_t _currentTaskRepeatCount = 0;  // times done
  float _operationDuration = 0;
};

}  // namespace items
