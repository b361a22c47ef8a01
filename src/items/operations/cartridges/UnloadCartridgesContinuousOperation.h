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

// Takes cartridges out of a magazine in a battle, one after the other, onto a new stack nearby. Only those on top that
// are all of one template, and at most a full stack.
//
// Client and server unload on their own; how many the server has unloaded at the end is what counts.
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

  core::UniqueId ItemId;          // a magazine or a firearm; from the start on the firearm if there is one
  core::UniqueId NewCartridgeId;  // of the stack, on both sides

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
  // What is unloaded, and where to.
  struct Items {
    ItemPtr ActiveItem;  // the firearm around the magazine, or the magazine itself
    ItemPtr Magazine;
    ItemPtr Destination;      // the container for the stack
    int32_t CartridgesCount;  // that can go
  };

  std::optional<Items> CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& sender, bool logError);
  bool CreateStack(ItemsOperationContext& context);
  bool RemoveStack(ItemsOperationContext& context);

  std::optional<Items> _items;                     // once started
  std::optional<ItemDto> _unloadFromInitialState;  // the magazine's
  ItemPtr _unloadedCartridges;                     // the stack, from the first action on
  engine::OrderedSet<core::UniqueId> _changedContainerIds;
};

}  // namespace items
