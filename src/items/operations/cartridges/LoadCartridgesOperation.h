#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

// Loads cartridges of a stack into a magazine, which may be in a firearm. Between raids this takes no time; in a
// battle, the operation is one step of LoadCartridgesContinuousOperation.
class LoadCartridgesOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(LoadCartridgesOperation)

  // The items that take part in the loading.
  struct Items {
    ItemPtr Cartridges;
    ItemPtr Destination;  // the firearm around the magazine, or the magazine itself
    ItemPtr Magazine;
  };

  static constexpr int32_t kAsManyAsFit = -1;

  LoadCartridgesOperation() = default;
  LoadCartridgesOperation(const core::UniqueId& itemId, const core::UniqueId& destinationId,
                          int32_t cartridgesToLoad = kAsManyAsFit)
      : CartridgesToLoad(cartridgesToLoad), ItemId(itemId), DestinationId(destinationId) {}

  int32_t CartridgesToLoad = kAsManyAsFit;  // not sent to battle servers, which load as many as fit
  core::UniqueId ItemId;                    // the stack of cartridges
  core::UniqueId DestinationId;             // the magazine, or the firearm that has one

  std::string ToString() const override;
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  // The same check, which returns the items, or nothing on a refusal. Only a full magazine sets an error code.
  std::optional<Items> CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& sender, bool logError);
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  bool Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& sender, bool isAuthority);
  void PublishEvents(ItemsOperationContext& context) const;

  std::optional<Items> _items;  // set when the operation is executed
  int32_t _loadedCartridgesCount = 0;
  std::optional<Utils::RemovedItem> _removedItem;  // the stack, if all of it was loaded
};

}  // namespace items
