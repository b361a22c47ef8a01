#pragma once

#include <cstdint>
#include <functional>

#include "items/operations/processing/AbstractItemOperation.h"

namespace engine {
template <class T>
class Task;
}

namespace items {

// Runs operations: on clients at once, before the server's confirmation; on battle servers with the final result.
class IItemsOperationProcessor {
 public:
  struct OperationResult {
    bool Success = false;
    ItemOperationPtr Response;        // the response of the authority, or a failed one if this side refused
    items::ErrorInfo ErrorInfo = {};  // the error of the operation itself
  };
  using ResultCallback = std::function<void(const OperationResult&)>;

  virtual ~IItemsOperationProcessor() = default;

  virtual bool IsBattleSession() const = 0;
  // Call it in every update of the owner. The time is in seconds.
  virtual void Update(float deltaTime) = 0;

  // False when this side refuses the operation. The callback may be empty, and may execute the next operation. A null
  // receiver means the default receiver.
  virtual bool Execute(const ItemOperationPtr& operation, ResultCallback resultCallback = {},
                       const core::ConnectionIdPtr& receiver = {}) = 0;
  // Executes the operation in a coroutine. The task is cancelled when there can't be a response any more.
  engine::Task<OperationResult> ExecuteAsync(const ItemOperationPtr& operation);
  // Whether Execute would accept the operation; otherwise the operation has the reason.
  virtual bool CanExecute(AbstractItemOperation& operation, const core::ConnectionIdPtr& connection = {}) = 0;
  // Call it for each operation that arrives from the other side.
  virtual void ReceiveOperation(const ItemOperationPtr& operation, const core::ConnectionIdPtr& sender) = 0;

  // --- Continuous operations. Each player can have one at a time.

  virtual bool HasContinuousOperationInProgress(int32_t playerId, int32_t operationId) const = 0;
  // Ends the operation with the result so far.
  virtual void Cancel(int32_t operationId, const core::ConnectionIdPtr& owner) = 0;
  // Drops all running operations of that player, without a message to the other side.
  virtual void Abort(const core::ConnectionIdPtr& owner) = 0;

  // The class of a running operation; null when no operation has that number. For clients only.
  virtual const engine::TypeInfo* GetOperationType(int32_t operationId) const = 0;
};

}  // namespace items
