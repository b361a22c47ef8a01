#pragma once

#include <deque>
#include <optional>

#include "engine/base/FunctionRef.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

class AbstractContinuousItemOperation;

// The client's side. The player sees the result of an operation at once; it is then pending until the authority has
// answered. One at a time is sent, in order. When one is refused, it and all that were executed after it are reverted,
// newest first, and only its own callback is called.
//
// When the two sides contradict each other, everything pending is dropped and the player is asked to reconnect (in a
// battle) or to log in again, by a CommonNetworkProblemEventArgs.
class NonAuthoritativeItemsOperationProcessor final : public IItemsOperationProcessor {
 public:
  // The context has to outlive it.
  explicit NonAuthoritativeItemsOperationProcessor(ItemsOperationContext& context) : _context(context) {}

  // The player of this client, for whom everything is done.
  void SetLocalConnectionId(core::ConnectionIdPtr connection) { _localConnectionId = std::move(connection); }

  bool IsBattleSession() const override { return _context.IsBattleSession(); }
  void Update(float deltaTime) override;
  bool Execute(const ItemOperationPtr& operation, ResultCallback resultCallback = {},
               const core::ConnectionIdPtr& receiver = {}) override;
  bool CanExecute(AbstractItemOperation& operation, const core::ConnectionIdPtr& connection = {}) override;
  void ReceiveOperation(const ItemOperationPtr& operation, const core::ConnectionIdPtr& sender) override;
  // This and the next work on the one that there is, whoever asks.
  bool HasContinuousOperationInProgress(int32_t playerId, int32_t operationId) const override;
  void Cancel(int32_t operationId, const core::ConnectionIdPtr& owner) override;
  void Abort(const core::ConnectionIdPtr& owner) override;
  const engine::TypeInfo* GetOperationType(int32_t operationId) const override;

 private:
  struct OperationData {
    ItemOperationPtr Operation;
    items::IItemsOperationProcessor::ResultCallback ResultCallback;
    core::ConnectionIdPtr Receiver;
    bool IsSent = false;
    bool IsDone = true;  // else it was sent, but has become impossible here; the authority will refuse it, too
  };
  struct ContinuousOperationData {
    std::shared_ptr<AbstractContinuousItemOperation> Operation;
    items::IItemsOperationProcessor::ResultCallback ResultCallback;
    core::ConnectionIdPtr Receiver;
    bool IsConfirmed = false;        // the authority has started it
    ItemOperationPtr CancelRequest;  // waits until the operation is sent
  };

  bool IsContinuousOperationRunning() const;
  const OperationData* FindPendingOperation(int32_t operationId) const;
  bool IsFinalResponse(const AbstractItemOperation& response) const;

  void UpdateContinuousOperation(float deltaTime);
  // These are false when the two sides contradict each other.
  bool ApplyResponses();
  bool ApplyResponse(const ItemOperationPtr& response);
  bool ApplyFinalResponse(const ItemOperationPtr& response);
  bool ExecuteReceivedOperations();
  bool ExecuteReceivedOperation(AbstractItemOperation& operation);
  bool DoBeforePendingOperations(engine::FunctionRef<void()> change);
  bool DoAgain(AbstractItemOperation& operation);
  bool ApplyInAnyCase(engine::FunctionRef<bool()> change);
  bool RevertAllPendingOperations();
  bool Revert(const OperationData& pending) { return !pending.IsDone || Revert(*pending.Operation); }
  bool Revert(AbstractItemOperation& operation);

  void SendFirstPendingOperation();
  void SendCancelRequest();
  void DropAllOperations();
  void ReportNetworkProblem();

  ItemsOperationContext& _context;
  std::deque<OperationData> _pendingOperations;
  std::deque<ItemOperationPtr> _receivedOperations;  // the authority's own, to be repeated here
  std::deque<ItemOperationPtr> _responses;
  std::optional<ContinuousOperationData> _continuousOperationInProgress;
  int32_t _operationId = 1;
  core::ConnectionIdPtr _localConnectionId;
};

}  // namespace items
