#pragma once

#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/operations/processing/BaseContinuousOperation.h"
#include "items/operations/processing/ContinuousOperationMessages.h"
#include "items/operations/repair/ConditionRestoring.h"

namespace items {

// Restores the condition of an item with a kit in a battle. This takes the kit's RestoreDuration, during which both
// items are locked.
class RestoreConditionContinuousOperation final : public BaseContinuousOperation {
 public:
  ENGINE_TYPE(RestoreConditionContinuousOperation)

  // The server's result. Empty if the operation was cancelled.
  class FinishConfirmation final : public AbstractFinishConfirmation {
   public:
    ENGINE_TYPE(FinishConfirmation)
    std::vector<core::UniqueId> RemovedItemsId;  // the kit, when it is used up
    std::vector<ItemDto> ChangedItemsDto;        // the repaired item, and the kit unless it is used up
  };

  RestoreConditionContinuousOperation() = default;
  RestoreConditionContinuousOperation(const core::UniqueId& targetItemId, const core::UniqueId& repairKitId)
      : RepairKitId(repairKitId), TargetItemId(targetItemId) {}

  core::UniqueId RepairKitId;
  core::UniqueId TargetItemId;

  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool FinishLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 protected:
  bool BeforeStart(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) override;
  std::optional<float> GetActionDuration(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
  bool ExecuteOneTime(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) override;
  void ReleaseItems(ItemsOperationContext& context) override;
  ItemOperationPtr CreateFinishConfirmation(ItemsOperationContext& context,
                                            const core::ConnectionIdPtr& sender) override;
  bool ApplyFinishConfirmation(ItemsOperationContext& context, const AbstractFinishConfirmation& confirmation,
                               const core::ConnectionIdPtr& owner) override;

 private:
  void MarkItems(ItemsOperationContext& context, const std::optional<ContinuousOperationDto>& mark) const;

  ConditionRestoring _restoring;
};

}  // namespace items
