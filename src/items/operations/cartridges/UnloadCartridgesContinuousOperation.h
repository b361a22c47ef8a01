#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "items/dto/ItemDto.h"
#include "items/model/Item.h"
#include "items/operations/processing/BaseContinuousOperation.h"
#include "items/operations/processing/ContinuousOperationMessages.h"

namespace items {

// Takes cartridges out of a magazine in a battle, one after the other, onto a new stack nearby. Unloads only the top
// cartridges of the same template, and at most a full stack.
//
// Client and server unload independently; at the end, the client corrects its stack to the server's result.
class UnloadCartridgesContinuousOperation final : public BaseContinuousOperation {
 public:
  ENGINE_TYPE(UnloadCartridgesContinuousOperation)
  UnloadCartridgesContinuousOperation() = default;
  explicit UnloadCartridgesContinuousOperation(const core::UniqueId& itemId)
      : ItemId(itemId), NewCartridgeId(core::UniqueId::New()) {}

  class FinishConfirmation final : public AbstractFinishConfirmation {
   public:
    ENGINE_TYPE(FinishConfirmation)
    core::UniqueId ItemId;
    core::UniqueId NewCartridgeId;
    int32_t UnloadedCartridgesCount = 0;

    std::string ToString() const override;
  };

  core::UniqueId ItemId;          // a magazine or a firearm; after the start, the firearm if there is one
  core::UniqueId NewCartridgeId;  // the new stack's id on client and server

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
  // The items that take part in the unloading.
  struct Items {
    ItemPtr ActiveItem;  // the firearm around the magazine, or the magazine itself
    ItemPtr Magazine;
    ItemPtr Destination;      // the container for the stack
    int32_t CartridgesCount;  // how many can be unloaded
  };

  std::optional<Items> CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& sender, bool logError);
  bool CreateStack(ItemsOperationContext& context);
  bool RemoveStack(ItemsOperationContext& context);

  std::optional<Items> _items;                     // set at the start
  std::optional<ItemDto> _unloadFromInitialState;  // the magazine's state at the start
  ItemPtr _unloadedCartridges;                     // the new stack; set by the first step
  engine::OrderedSet<core::UniqueId> _changedContainerIds;
};

}  // namespace items
