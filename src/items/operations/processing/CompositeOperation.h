#pragma once

#include <vector>

#include "core/utils/ObjectPool.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

// An operation made of simpler operations, its children: all of them succeed, or none. Only its own fields are sent:
// client and server each collect the children at every execution. Children have no number.
class CompositeOperation : public AbstractItemOperation {
 public:
  ENGINE_TYPE(CompositeOperation)

  void Dispose() override { _operations = nullptr; }
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
  void OnConfirmation(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  // Collects the children and asks each whether it can be executed.
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 protected:
  // Checks the parameters against the current items and adds the children. False, with an error, when the operation
  // isn't possible. Adding no children counts as success.
  virtual bool CollectOperations(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) = 0;
  void AddOperation(ItemOperationPtr operation) { _operations->push_back(std::move(operation)); }

  virtual void OnSuccess(ItemsOperationContext& /*context*/, const core::ConnectionIdPtr& /*owner*/) {}
  virtual void OnFail(ItemsOperationContext& /*context*/, const core::ConnectionIdPtr& /*owner*/) {}

 private:
  // A function that executes a child: on the client or on the server.
  using Execution = bool (*)(AbstractItemOperation& operation, ItemsOperationContext& context,
                             const core::ConnectionIdPtr& player);
  bool ExecuteAll(ItemsOperationContext& context, const core::ConnectionIdPtr& player, Execution execute);
  static bool RevertChild(AbstractItemOperation& operation, ItemsOperationContext& context,
                          const core::ConnectionIdPtr& player);

  core::PooledCollectionHandle<std::vector<ItemOperationPtr>> _operations =
      core::StackPool<ItemOperationPtr>::Get();  // null after Dispose
};

}  // namespace items
