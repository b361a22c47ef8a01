#pragma once

#include "core/values/UniqueId.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

// A hit has knocked a piece of armor off a character. The battle server takes the item out of its slot and tells the
// player; the item stays registered, because it is in the world now.
class ShootOffItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(ShootOffItemOperation)
  ShootOffItemOperation() = default;
  explicit ShootOffItemOperation(const core::UniqueId& itemId) : ItemId(itemId) {}

  core::UniqueId ItemId;

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;  // throws
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  bool TryExecute(ItemsOperationContext& context) const;
};

}  // namespace items
