#pragma once

#include <deque>
#include <optional>

#include "engine/base/FunctionRef.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

class AbstractContinuousItemOperation;

// The operation processor of clients. Applies an operation at once; the operation is pending until the authority has
// answered. Operations are sent one by one, in order. When one is refused, it and all later operations are undone, the
// newest first, and only the callback of the refused operation is called.
//
// What the authority sends is applied in the order in which it was sent, as if the pending operations came after it:
// they are taken back for a moment and done again.
//
// When client and authority contradict each other, drops all pending operations and asks the player to reconnect (in a
// battle) or to log in again, by a CommonNetworkProblemEventArgs.
class NonAuthoritativeItemsOperationProcessor final : public IItemsOperationProcessor {
 public:
  // The context has to outlive the processor.
  explicit NonAuthoritativeItemsOperationProcessor(ItemsOperationContext& context) : _context(context) {}

  // The player of this client, who does all operations.
  void SetLocalConnectionId(core::ConnectionIdPtr connection) { _localConnectionId = std::move(connection); }

  bool IsBattleSession() const override { return _context.IsBattleSession(); }
  void Update(float deltaTime) override;
  bool Execute(const ItemOperationPtr& operation, ResultCallback resultCallback = {},
               const core::ConnectionIdPtr& receiver = {}) override;
  bool CanExecute(AbstractItemOperation& operation, const core::ConnectionIdPtr& connection = {}) override;
  void ReceiveOperation(const ItemOperationPtr& operation, const core::ConnectionIdPtr& sender) override;
  // This function and Cancel work on the only running continuous operation, for any player.
  bool HasContinuousOperationInProgress(int32_t playerId, int32_t operationId) const override;
  void Cancel(int32_t operationId, const core::ConnectionIdPtr& owner) override;
  void Abort(const core::ConnectionIdPtr& owner) override;
  const engine::TypeInfo* GetOperationType(int32_t operationId) const override;

  // Applies items that the authority has sent apart from operations. Call it as soon as they have arrived: they are
  // older than the operations that are pending then, and newer than all others.
  void ApplyState(engine::FunctionRef<void()> change);

 private:
  struct OperationData {
    ItemOperationPtr Operation;
    items::IItemsOperationProcessor::ResultCallback ResultCallback;
    core::ConnectionIdPtr Receiver;
    bool IsSent = false;
    bool IsDone = true;  // false: the operation was sent, but is impossible here now; the authority will refuse it, too
  };
  struct ContinuousOperationData {
    std::shared_ptr<AbstractContinuousItemOperation> Operation;
    items::IItemsOperationProcessor::ResultCallback ResultCallback;
    core::ConnectionIdPtr Receiver;
    bool IsConfirmed = false;        // the authority has started it
    ItemOperationPtr CancelRequest;  // sent after the operation itself
  };

  bool IsContinuousOperationRunning() const;
  const OperationData* FindPendingOperation(int32_t operationId) const;
  bool IsFinalResponse(const AbstractItemOperation& response) const;

  void UpdateContinuousOperation(float deltaTime);
  // These functions return false when client and authority contradict each other.
  bool ApplyReceived();
  bool ApplyResponse(const ItemOperationPtr& response);
  bool ApplyFinalResponse(const ItemOperationPtr& response);
  bool ExecuteReceivedOperation(AbstractItemOperation& operation);
  bool DoBeforePendingOperations(engine::FunctionRef<void()> change);
  bool DoAgain(AbstractItemOperation& operation);
  bool ApplyInAnyCase(engine::FunctionRef<bool()> change);
  bool DoLate(const OperationData& confirmed);
  bool RevertAllPendingOperations();
  bool Revert(const OperationData& pending) { return !pending.IsDone || Revert(*pending.Operation); }
  bool Revert(AbstractItemOperation& operation);

  void SendFirstPendingOperation();
  void SendCancelRequest();
  void DropAllOperations();
  void ReportNetworkProblem();

  ItemsOperationContext& _context;
  std::deque<OperationData> _pendingOperations;
  std::deque<ItemOperationPtr> _received;  // responses, and operations that the authority has started
  std::optional<ContinuousOperationData> _continuousOperationInProgress;
  int32_t _operationId = 1;
  core::ConnectionIdPtr _localConnectionId;
};

}  // namespace items
