#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "items/damage/RepairTask.h"
#include "items/dto/ItemDto.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/BaseContinuousOperation.h"
#include "items/operations/processing/ContinuousOperationMessages.h"

namespace items {

class Equipment;
class IHealthDataProvider;
class RepairScheduler;

// A player repairs the character's body in a raid: one body part with a chosen kit, or one status on all body parts
// with all kits that the character carries. Client and server each make a plan, and use up the kits task by task; only
// the server changes the health of the body.
class RepairBodyContinuousOperation final : public BaseContinuousOperation {
 public:
  ENGINE_TYPE(RepairBodyContinuousOperation)
  RepairBodyContinuousOperation() = default;
  RepairBodyContinuousOperation(RepairStrategyType strategyType, BodyPartStatus status, const core::UniqueId& itemId,
                                int32_t bodyPartId, bool instantRepair)
      : StrategyType(strategyType),
        Status(status),
        ItemId(itemId),
        BodyPartId(bodyPartId),
        InstantRepair(instantRepair) {}

  RepairStrategyType StrategyType = RepairStrategyType::BodyPart;
  BodyPartStatus Status = BodyPartStatus::Normal;
  core::UniqueId ItemId;
  int32_t BodyPartId = 0;
  bool InstantRepair = false;  // unused

  // The state of the kits at the end.
  class FinishConfirmation final : public AbstractFinishConfirmation {
   public:
    ENGINE_TYPE(FinishConfirmation)
    std::vector<core::UniqueId> RemovedItemsId;  // kits that are used up
    std::vector<ItemDto> ChangedItemsDto;
  };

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
  bool FindBody(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool logError);
  bool StartNextTask(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority);
  const RepairTask* CurrentTask() const;

  // Locks the kit in use for other operations.
  bool TrySetItemActive(ItemsOperationContext& context, const core::UniqueId& itemId, bool logError);
  bool DecreaseItemDurability(ItemsOperationContext& context, float quantity, bool logError);
  // Restores the kits to their state at the start, except those in `exceptIds`.
  void RestoreItems(ItemsOperationContext& context, const std::vector<core::UniqueId>& exceptIds);

  // Data of the player who repairs:
  int32_t _playerId = 0;
  Equipment* _equipment = nullptr;
  const RepairScheduler* _repairScheduler = nullptr;
  const IHealthDataProvider* _healthDataProvider = nullptr;

  std::vector<RepairTask> _repairTaskList;
  size_t _currentTask = 0;
  int32_t _currentTaskRepeat = 0;  // finished repetitions of the current task
  float _overallDuration = 0;

  ItemPtr _currentItem;
  std::vector<Utils::RemovedItem> _removedItems;
  engine::OrderedMap<core::UniqueId, float> _initialDurability;  // the durability of the used kits at the start
};

}  // namespace items
