#pragma once

#include <cstdint>
#include <functional>

#include "items/operations/processing/AbstractItemOperation.h"

namespace engine {
template <class T>
class Task;
}

namespace items {

// Runs operations: on a client, where they are done at once and confirmed later, and on a battle server, which decides.
class IItemsOperationProcessor {
 public:
  struct OperationResult {
    bool Success = false;
    ItemOperationPtr Response;        // the authority's, or a failed one when this side refused
    items::ErrorInfo ErrorInfo = {};  // that of the operation itself
  };
  using ResultCallback = std::function<void(const OperationResult&)>;

  virtual ~IItemsOperationProcessor() = default;

  virtual bool IsBattleSession() const = 0;
  // Once in every update of the owner; seconds.
  virtual void Update(float deltaTime) = 0;

  // False when it was refused here. The callback may be empty, and may execute the next operation. Without a receiver
  // it is the default one.
  virtual bool Execute(const ItemOperationPtr& operation, ResultCallback resultCallback = {},
                       const core::ConnectionIdPtr& receiver = {}) = 0;
  // The same for coroutines. Cancelled when nobody will answer any more.
  engine::Task<OperationResult> ExecuteAsync(const ItemOperationPtr& operation);
  // Whether Execute would refuse it; the reason is in the operation then.
  virtual bool CanExecute(AbstractItemOperation& operation, const core::ConnectionIdPtr& connection = {}) = 0;
  // What has come in from the other side.
  virtual void ReceiveOperation(const ItemOperationPtr& operation, const core::ConnectionIdPtr& sender) = 0;

  // --- Operations that take their time; each player has at most one at work

  virtual bool HasContinuousOperationInProgress(int32_t playerId, int32_t operationId) const = 0;
  // Ends it with what is done by now.
  virtual void Cancel(int32_t operationId, const core::ConnectionIdPtr& owner) = 0;
  // Forgets all that is under way for that player, without a word to the other side.
  virtual void Abort(const core::ConnectionIdPtr& owner) = 0;

  // The class of an operation under way, null when there is none of that number. For clients only.
  virtual const engine::TypeInfo* GetOperationType(int32_t operationId) const = 0;
};

}  // namespace items
