#pragma once

#include <vector>

#include "core/utils/ObjectPool.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

// An operation made of simpler ones that succeed together or not at all. Only its own fields travel: each side collects
// the children itself, each time that it executes the operation. Children have no number.
class CompositeOperation : public AbstractItemOperation {
 public:
  ENGINE_TYPE(CompositeOperation)

  void Dispose() override { _operations = nullptr; }
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
  // Collects the children to ask them.
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 protected:
  // Checks the parameters against the items as they are now, and adds the children. False, with an error, when it can't
  // be done. None at all is a success.
  virtual bool CollectOperations(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) = 0;
  void AddOperation(ItemOperationPtr operation) { _operations->push_back(std::move(operation)); }

  virtual void OnSuccess(ItemsOperationContext& /*context*/, const core::ConnectionIdPtr& /*owner*/) {}
  virtual void OnFail(ItemsOperationContext& /*context*/, const core::ConnectionIdPtr& /*owner*/) {}

 private:
  // The child's way of executing, one for each side.
  using Execution = bool (*)(AbstractItemOperation& operation, ItemsOperationContext& context,
                             const core::ConnectionIdPtr& player);
  bool ExecuteAll(ItemsOperationContext& context, const core::ConnectionIdPtr& player, Execution execute);
  static bool RevertChild(AbstractItemOperation& operation, ItemsOperationContext& context,
                          const core::ConnectionIdPtr& player);

  core::PooledCollectionHandle<std::vector<ItemOperationPtr>> _operations =
      core::StackPool<ItemOperationPtr>::Get();  // null after Dispose
};

}  // namespace items
