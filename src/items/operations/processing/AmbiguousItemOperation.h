#pragma once

#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

// Stands for several operations that dragging one item onto another could start. The screens let the player choose one
// of them and execute that. The ambiguous operation itself throws when it is executed.
class AmbiguousItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AmbiguousItemOperation)
  AmbiguousItemOperation(ItemOperationPtr operationA, ItemOperationPtr operationB)
      : _operationA(std::move(operationA)), _operationB(std::move(operationB)) {}

  const ItemOperationPtr& OperationA() const { return _operationA; }
  const ItemOperationPtr& OperationB() const { return _operationB; }

  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  [[noreturn]] void Refuse() const;

  ItemOperationPtr _operationA;
  ItemOperationPtr _operationB;
};

}  // namespace items
