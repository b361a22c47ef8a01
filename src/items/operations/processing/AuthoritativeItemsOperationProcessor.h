#pragma once

#include <vector>

#include "engine/base/FunctionRef.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

class AbstractContinuousItemOperation;

// The battle server's side: what it executes holds. It answers the requests of clients, and sends them those operations
// that the server starts by itself (Execute with the player's connection), so that they repeat them.
//
// What clients send goes through SanitizeClientRequest; what the server starts is trusted.
class AuthoritativeItemsOperationProcessor final : public IItemsOperationProcessor {
 public:
  // The context has to outlive it.
  explicit AuthoritativeItemsOperationProcessor(ItemsOperationContext& context,
                                                core::ConnectionIdPtr defaultReceiver = {})
      : _context(context), _defaultReceiver(std::move(defaultReceiver)) {}

  bool IsBattleSession() const override { return _context.IsBattleSession(); }
  void Update(float deltaTime) override;
  // An operation that takes its time never calls the callback once it has started.
  bool Execute(const ItemOperationPtr& operation, ResultCallback resultCallback = {},
               const core::ConnectionIdPtr& receiver = {}) override;
  bool CanExecute(AbstractItemOperation& operation, const core::ConnectionIdPtr& connection = {}) override;
  // Never throws for what a client can send.
  void ReceiveOperation(const ItemOperationPtr& operation, const core::ConnectionIdPtr& sender) override;
  bool HasContinuousOperationInProgress(int32_t playerId, int32_t operationId) const override;
  void Cancel(int32_t operationId, const core::ConnectionIdPtr& owner) override;
  void Abort(const core::ConnectionIdPtr& owner) override;
  const engine::TypeInfo* GetOperationType(int32_t operationId) const override;  // throws

 private:
  using ContinuousOperationPtr = std::shared_ptr<AbstractContinuousItemOperation>;
  struct ContinuousOperationData {
    ContinuousOperationPtr Operation;
    core::ConnectionIdPtr Receiver;
  };

  void Answer(const ItemOperationPtr& operation, const ItemOperationPtr& response,
              const core::ConnectionIdPtr& receiver);
  void Send(const ItemOperationPtr& operation, const core::ConnectionIdPtr& receiver);

  ContinuousOperationPtr FindContinuousOperation(const core::ConnectionIdPtr& connection) const;
  // What goes wrong in the step ends the operation without a result.
  void Try(AbstractContinuousItemOperation& operation, const core::ConnectionIdPtr& receiver,
           engine::FunctionRef<void()> step);
  void Forget(const AbstractContinuousItemOperation& operation);
  // Whether it is to cancel the sender's running operation, and so was handled.
  bool TryCancel(const AbstractItemOperation& request, const core::ConnectionIdPtr& sender);

  ItemsOperationContext& _context;
  core::ConnectionIdPtr _defaultReceiver;
  std::vector<ContinuousOperationData> _continuousOperationsInProgress;  // at most one for each connection
};

}  // namespace items
