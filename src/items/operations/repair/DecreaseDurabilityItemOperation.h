#pragma once

#include <optional>
#include <string>

#include "core/values/UniqueId.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

// Takes durability off an item that has enough of it, such as the key of a door. Removes an item without durability
// left. Only servers start the operation.
class DecreaseDurabilityItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(DecreaseDurabilityItemOperation)
  DecreaseDurabilityItemOperation() = default;
  DecreaseDurabilityItemOperation(const core::UniqueId& itemId, float quantity) : ItemId(itemId), Quantity(quantity) {}

  core::UniqueId ItemId;
  float Quantity = 0;

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  bool Execute(ItemsOperationContext& context);

  bool _executed = false;
  float _durability = 0;  // the durability before the operation
  std::optional<Utils::RemovedItem> _removedItem;
};

}  // namespace items
