#pragma once

#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/FunctionRef.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

class AbstractContinuousItemOperation;

// The operation processor of a battle server, whose results are final. Responds to the requests of clients, and sends
// clients the operations that the server starts (Execute with the player's connection), so that they repeat them.
//
// Checks requests of clients with SanitizeClientRequest; operations that the server starts are trusted.
class AuthoritativeItemsOperationProcessor final : public IItemsOperationProcessor {
 public:
  // The context has to outlive the processor.
  explicit AuthoritativeItemsOperationProcessor(ItemsOperationContext& context,
                                                core::ConnectionIdPtr defaultReceiver = {})
      : _context(context), _defaultReceiver(std::move(defaultReceiver)) {}

  bool IsBattleSession() const override { return _context.IsBattleSession(); }
  void Update(float deltaTime) override;
  // For a continuous operation that could start, the callback is never called.
  bool Execute(const ItemOperationPtr& operation, ResultCallback resultCallback = {},
               const core::ConnectionIdPtr& receiver = {}) override;
  bool CanExecute(AbstractItemOperation& operation, const core::ConnectionIdPtr& connection = {}) override;
  // Doesn't throw, whatever a client sends. Logs only the first requests of a client that sends too many.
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
  // The number of requests from a client, and the time since the first of them.
  struct Requests {
    core::ConnectionIdPtr Sender;
    engine::Stopwatch Age;
    int Count = 0;
  };

  void Answer(const ItemOperationPtr& operation, const ItemOperationPtr& response,
              const core::ConnectionIdPtr& receiver);
  void Send(const ItemOperationPtr& operation, const core::ConnectionIdPtr& receiver);
  // Counts a request. True when the client has sent more of them than any player does: they would fill the log.
  bool IsTooMany(const core::ConnectionIdPtr& sender);

  ContinuousOperationPtr FindContinuousOperation(const core::ConnectionIdPtr& connection) const;
  // Runs one step of the operation. An exception in the step ends the operation without a result.
  void Try(AbstractContinuousItemOperation& operation, const core::ConnectionIdPtr& receiver,
           engine::FunctionRef<void()> step);
  void Forget(const AbstractContinuousItemOperation& operation);
  // True when the request was to cancel the sender's running operation, which is done then.
  bool TryCancel(const AbstractItemOperation& request, const core::ConnectionIdPtr& sender);

  ItemsOperationContext& _context;
  core::ConnectionIdPtr _defaultReceiver;
  std::vector<ContinuousOperationData> _continuousOperationsInProgress;  // at most one for each connection
  std::vector<Requests> _requests;                                       // of the last seconds
};

}  // namespace items
