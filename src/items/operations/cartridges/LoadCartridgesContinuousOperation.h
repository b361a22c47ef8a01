#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/operations/cartridges/LoadCartridgesOperation.h"
#include "items/operations/processing/BaseContinuousOperation.h"
#include "items/operations/processing/ContinuousOperationMessages.h"

namespace items {

// Loads a magazine in a battle. A loose magazine, and a firearm that is fed cartridge by cartridge, get one at a time;
// other firearms get all at the end of one action. Only feeding cartridge by cartridge can be stopped.
//
// Client and server load on their own; what the server has left in the stack at the end is what counts.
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

  core::UniqueId ItemId;         // the stack
  core::UniqueId DestinationId;  // a magazine or a firearm; from the start on the firearm if there is one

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
  // Makes stack and magazine what the server says.
  bool ApplyFinishConfirmation(ItemsOperationContext& context, const AbstractFinishConfirmation& confirmation,
                               const core::ConnectionIdPtr& owner) override;

 private:
  // How the magazine is filled.
  struct Configuration {
    float ActionDuration = 0;
    int32_t ActionsCount = 0;
    int32_t CartridgesPerAction = 1;
    bool CanBeStopped = false;
  };

  // Nothing when the player or the design data lacks a duration.
  static std::optional<Configuration> ConfigureOperation(const ItemsOperationContext& context,
                                                         const core::ConnectionIdPtr& player,
                                                         const LoadCartridgesOperation::Items& items);

  LoadCartridgesOperation::Items _items;  // once started
  Configuration _configuration;
  std::vector<LoadCartridgesOperation> _executedOperations;  // the client's, to be reverted
};

}  // namespace items
