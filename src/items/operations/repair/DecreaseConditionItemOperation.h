/*
 * Describes an operation by which a server wears down an item: it carries the item's id and the
 * amount, and both ways of executing it lead to one private method.
 */
#pragma once

#include <string>

#include "core/values/UniqueId.h"
#include "items/operations/processing/ItemOperationBases.h"

namespace items {

// Reduces the condition of a used item, at most to 0.
class DecreaseConditionItemOperation final : public AbstractServerStartedItemOperation {
 public:
  ENGINE_TYPE(DecreaseConditionItemOperation)
  DecreaseConditionItemOperation() = default;
  DecreaseConditionItemOperation(const core::UniqueId& itemId, float quantity) : ItemId(itemId), Quantity(quantity) {}

  core::UniqueId ItemId;
  // The amount to take off, so a positive number lowers the condition.
  float Quantity = 0;

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  // Const, because the operation stores nothing about the item's former state.
  bool Execute(ItemsOperationContext& context) const;
};

}  // namespace items
