#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/model/Item.h"
#include "items/operations/processing/BaseContinuousOperation.h"
#include "items/operations/processing/ContinuousOperationMessages.h"
#include "items/operations/processing/ItemOperationBases.h"

namespace items {

class AngleGrinderState;

// Cuts an item open with the angle grinder, one segment after the other. Whoever cuts the last segment gets the item's
// result. A dissect that ends early leaves the remaining segments for the next one.
class DissectItemContinuousOperation final : public BaseContinuousOperation, public IDissectItemOperation {
 public:
  ENGINE_TYPE(DissectItemContinuousOperation)

  class FinishConfirmation final : public AbstractFinishConfirmation {
   public:
    ENGINE_TYPE(FinishConfirmation)
    std::vector<core::UniqueId> RemovedItemsId;  // the worn out disks
    std::vector<ItemDto> ChangedItemsDto;
    bool InspectAfterDissection = false;  // the player gets to see what is in the item
  };

  DissectItemContinuousOperation();
  DissectItemContinuousOperation(const core::UniqueId& targetItemId, bool blockTillPreparationFinished);
  ~DissectItemContinuousOperation() override;

  core::UniqueId TargetItemId;

  core::UniqueId GetTargetItemId() const override { return TargetItemId; }
  std::string ToString() const override;
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool FinishLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 protected:
  bool BeforeStart(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) override;
  std::optional<float> GetActionDuration(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
  bool ExecuteOneTime(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) override;
  ItemOperationPtr CreateFinishConfirmation(ItemsOperationContext& context,
                                            const core::ConnectionIdPtr& sender) override;
  bool ApplyFinishConfirmation(ItemsOperationContext& context, const AbstractFinishConfirmation& confirmation,
                               const core::ConnectionIdPtr& owner) override;

 private:
  struct Plan {
    ItemPtr TargetItem;
    std::unique_ptr<AngleGrinderState> Grinder;
    float TotalDuration = 0;  // seconds
    int32_t SegmentsCount = 0;
  };
  // Nothing when the player can't dissect the item; ErrorCode may have the reason.
  std::optional<Plan> MakePlan(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool logError);
  bool Start(ItemsOperationContext& context, const core::ConnectionIdPtr& player);
  // Handles the last segment, if this operation has cut it.
  void Finish(ItemsOperationContext& context, const core::ConnectionIdPtr& player);
  // Returns whether the player gets to see what is in the item.
  bool HandleDissectResult(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) const;

  // Of the running dissect.
  ItemPtr _targetItem;
  std::unique_ptr<AngleGrinderState> _angleGrinderState;
  bool _isDissected = false;  // this operation has cut the last segment
};

}  // namespace items
