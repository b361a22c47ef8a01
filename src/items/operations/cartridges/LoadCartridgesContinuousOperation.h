#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/operations/cartridges/LoadCartridgesOperation.h"
#include "items/operations/processing/BaseContinuousOperation.h"
#include "items/operations/processing/ContinuousOperationMessages.h"

namespace items {

// Loads a magazine in a battle. A loose magazine, and a firearm that is loaded by single cartridges, get one cartridge
// at a time; other firearms get all cartridges at the end. Only loading single cartridges can be interrupted.
//
// Client and server load independently; at the end, the client corrects its stack to the server's result.
class LoadCartridgesContinuousOperation final : public BaseContinuousOperation {
 public:
  ENGINE_TYPE(LoadCartridgesContinuousOperation)
  LoadCartridgesContinuousOperation() = default;
  LoadCartridgesContinuousOperation(const core::UniqueId& itemId, const core::UniqueId& destinationId)
      : ItemId(itemId), DestinationId(destinationId) {}

  class FinishConfirmation final : public AbstractFinishConfirmation {
   public:
    ENGINE_TYPE(FinishConfirmation)
    core::UniqueId ItemId;
    core::UniqueId DestinationId;
    int32_t LeftInStack = 0;

    std::string ToString() const override;
  };

  core::UniqueId ItemId;         // the stack of cartridges
  core::UniqueId DestinationId;  // a magazine or a firearm; after the start, the firearm if there is one

  std::string ToString() const override;
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 protected:
  bool BeforeStart(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) override;
  std::optional<float> GetActionDuration(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
  bool ExecuteOneTime(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) override;
  void ReleaseItems(ItemsOperationContext& context) override;
  ItemOperationPtr CreateFinishConfirmation(ItemsOperationContext& context,
                                            const core::ConnectionIdPtr& sender) override;
  // Sets the stack and the magazine to the server's result.
  bool ApplyFinishConfirmation(ItemsOperationContext& context, const AbstractFinishConfirmation& confirmation,
                               const core::ConnectionIdPtr& owner) override;

 private:
  // The number of loading steps, and their duration.
  struct Configuration {
    float ActionDuration = 0;
    int32_t ActionsCount = 0;
    int32_t CartridgesPerAction = 1;
    bool CanBeStopped = false;
  };

  // Nothing when the player or the design data has no duration for loading.
  static std::optional<Configuration> ConfigureOperation(const ItemsOperationContext& context,
                                                         const core::ConnectionIdPtr& player,
                                                         const LoadCartridgesOperation::Items& items);

  LoadCartridgesOperation::Items _items;  // set at the start
  Configuration _configuration;
  std::vector<LoadCartridgesOperation> _executedOperations;  // on clients, for undoing them
};

}  // namespace items
