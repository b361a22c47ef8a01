/*
 * Declares a repair without duration, an item operation that carries the ids of the target and the
 * kit and leaves the work to its ConditionRestoring member.
 */
#pragma once

#include "core/values/UniqueId.h"
#include "items/operations/processing/AbstractItemOperation.h"
#include "items/operations/repair/ConditionRestoring.h"

namespace items {

// Restores the condition of an item with a kit between raids, without taking time.
class RestoreConditionOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(RestoreConditionOperation)
  RestoreConditionOperation() = default;
  // The target comes first here, while the fields list the kit first. Both have the same type, so
  // swapped arguments would still compile.
  RestoreConditionOperation(const core::UniqueId& targetItemId, const core::UniqueId& repairKitId)
      : RepairKitId(repairKitId), TargetItemId(targetItemId) {}

  core::UniqueId RepairKitId;
  core::UniqueId TargetItemId;

  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  // A member rather than a local, because RevertLocally needs what ExecuteLocally left in it.
  ConditionRestoring _restoring;
};

}  // namespace items
