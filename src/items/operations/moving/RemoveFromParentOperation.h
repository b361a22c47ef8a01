#pragma once

#include "core/values/UniqueId.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

// Takes an item out of its container or slot and leaves it without a place: a step of operations that move the item.
class RemoveFromParentOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(RemoveFromParentOperation)
  RemoveFromParentOperation() = default;
  explicit RemoveFromParentOperation(const core::UniqueId& itemId) : ItemId(itemId) {}

  core::UniqueId ItemId;

  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  bool Execute(ItemsOperationContext& context);

  items::ParentCache _parentCache;  // the item's place before the first execution
};

}  // namespace items
