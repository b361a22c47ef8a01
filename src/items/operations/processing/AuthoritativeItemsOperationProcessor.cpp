/*
 * Runs operations on the authority's items and answers the clients. ReceiveOperation takes a
 * client's request: a cancellation goes to TryCancel, others are checked and passed to Execute,
 * which the server can also call directly. Execute answers and disposes operations that are done
 * at once, and puts continuous ones into a shared list. Update advances that list in each tick
 * until the operations end; TryCancel and Abort can end them earlier. A player with a connection
 * has at most one entry in the list.
 */
#include "items/operations/processing/AuthoritativeItemsOperationProcessor.h"

#include <algorithm>
#include <exception>
#include <utility>

#include "core/utils/CheckUtils.h"
#include "core/wire/IOperationSender.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/log/LogPause.h"
#include "items/operations/processing/AbstractContinuousItemOperation.h"
#include "items/operations/processing/ContinuousOperationMessages.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "items/operations/processing/SanitizeClientRequest.h"

namespace items {

namespace {

const engine::Logger kLog = engine::Logger::Get("AuthoritativeItemsOperationProcessor");

}  // namespace

bool AuthoritativeItemsOperationProcessor::Execute(const ItemOperationPtr& operation, ResultCallback resultCallback,
                                                   const core::ConnectionIdPtr& givenReceiver) {
  core::CheckUtils::ParameterIsNotNullOrThrow(operation, "operation");
  const core::ConnectionIdPtr receiver = givenReceiver ? givenReceiver : _defaultReceiver;
  auto continuousOperation = engine::As<AbstractContinuousItemOperation>(operation);
  // Without a receiver nothing is found, so the limit of one doesn't apply to bots.
  if (continuousOperation && FindContinuousOperation(receiver)) {
    kLog.Error("Multiple continuous operations are forbiden");
    const ItemOperationPtr refusal = FailedItemOperationResponse::Create(operation->OperationId);
    Answer(operation, refusal, receiver);
    if (resultCallback) resultCallback({false, refusal, ErrorCodes::ContinuousOperationAlreadyInProgress});
    return false;
  }

  const ItemOperationPtr response = operation->ExecuteAuthoritative(_context, receiver);
  const bool isDone = !IsRefusal(response.get());
  // Sent before the operation joins the list, so that the client hears of the start before Update
  // sends a result.
  Answer(operation, response, receiver);
  kLog.Info("Execute (playerId={playerId}): {Operation}", _context.FindPlayerIdByConnectionId(receiver), *operation);
  if (isDone && continuousOperation) {
    // Not disposed yet: the operation needs its data until it ends.
    _continuousOperationsInProgress.emplace_back(std::move(continuousOperation), receiver);
    return true;
  }
  if (resultCallback) resultCallback({isDone, response, operation->GetErrorInfo()});
  operation->Dispose();
  return isDone;
}

bool AuthoritativeItemsOperationProcessor::CanExecute(AbstractItemOperation& operation,
                                                      const core::ConnectionIdPtr& connection) {
  return operation.CanExecute(_context, connection);
}

// Turns standard exceptions into a refusal, so that a failing request doesn't break the caller and
// the client can undo its change.
void AuthoritativeItemsOperationProcessor::ReceiveOperation(const ItemOperationPtr& operation,
                                                            const core::ConnectionIdPtr& sender) {
  core::CheckUtils::ParameterIsNotNullOrThrow(operation, "operation");
  core::CheckUtils::ParameterIsNotNullOrThrow(sender, "sender");
  // The argument is evaluated before the pause begins, so the warning in IsTooMany still reaches
  // the log. Only logging stops; the request is handled as usual.
  const engine::LogPause pause(IsTooMany(sender));
  kLog.Info("Receive operation: {Operation}", *operation);
  try {
    if (TryCancel(*operation, sender)) return;
    // The operation to cancel has just ended, and its result is on the way.
    if (engine::As<CancelContinuousItemOperationRequest>(operation.get())) return;
    if (SanitizeClientRequest(*operation, _context, sender)) {
      // Execute sends its own answer, also for a refusal. The response at the end is for requests
      // that fail the check or throw.
      Execute(operation, {}, sender);
      return;
    }
  } catch (const std::exception& error) {
    kLog.Error(error, "Can't execute operation (Operation={Operation})", *operation);
  }
  Send(FailedItemOperationResponse::Create(operation->OperationId, operation->ErrorCode), sender);
}

// Counts a client's requests in periods of 5 seconds; an older entry is dropped, and the next
// request starts a new count. Requests 1 to 200 return false. Request 201 logs the warning and
// returns true; later ones in the period return true without another warning.
bool AuthoritativeItemsOperationProcessor::IsTooMany(const core::ConnectionIdPtr& sender) {
  constexpr double kPeriod = 5;  // seconds
  constexpr int kMost = 200;
  std::erase_if(_requests, [](const Requests& requests) { return requests.Age.Seconds() >= kPeriod; });
  auto requests = std::ranges::find_if(_requests, [&](const Requests& one) { return one.Sender->Equals(*sender); });
  if (requests == _requests.end()) requests = _requests.insert(requests, Requests{.Sender = sender});
  if (++requests->Count == kMost + 1)
    kLog.Warn("A client sends too many requests to log them all (PlayerId={PlayerId})",
              _context.FindPlayerIdByConnectionId(sender));
  return requests->Count > kMost;
}

// Sends the client the response to its request, or a copy of an operation that the server has started for it.
void AuthoritativeItemsOperationProcessor::Answer(const ItemOperationPtr& operation, const ItemOperationPtr& response,
                                                  const core::ConnectionIdPtr& receiver) {
  if (engine::As<AbstractServerOnlyItemOperation>(operation.get())) return;
  if (operation->IsRequest()) {
    Send(response, receiver);
  } else if (!IsRefusal(response.get())) {
    // A refused operation of the server isn't sent, since the client would apply a change that the
    // authority hasn't made.
    Send(operation, receiver);
  }
}

void AuthoritativeItemsOperationProcessor::Send(const ItemOperationPtr& operation,
                                                const core::ConnectionIdPtr& receiver) {
  // Bots have no connection, and a message without receiver would go to everybody.
  if (operation && receiver) _context.OperationSender().Send(*operation, receiver);
}

// --- Continuous operations

void AuthoritativeItemsOperationProcessor::Update(float deltaTime) {
  // The index moves only past an operation that goes on. When entry 0 of three ends, Forget
  // removes it, and i stays 0 for the former entry 1.
  for (size_t i = 0; i < _continuousOperationsInProgress.size();) {
    const ContinuousOperationData running = _continuousOperationsInProgress[i];  // the list may change meanwhile
    AbstractContinuousItemOperation& operation = *running.Operation;
    // Stays false if UpdatedAuthoritative throws, so that a failed operation is disposed as well.
    bool isRunning = false;
    Try(operation, running.Receiver, [&] {
      isRunning = !operation.UpdatedAuthoritative(deltaTime, _context, running.Receiver);
      if (isRunning) return;
      Send(operation.FinishAuthoritative(_context, running.Receiver), running.Receiver);
      kLog.Info("Finished continuous operation: {Operation}", operation);
    });
    if (isRunning) {
      ++i;
      continue;
    }
    operation.Dispose();
    Forget(operation);
  }
}

// An error in the step ends only this operation. The caller has to hold a shared pointer of its
// own: Forget releases the one in the list, and the operation is still used afterwards.
void AuthoritativeItemsOperationProcessor::Try(AbstractContinuousItemOperation& operation,
                                               const core::ConnectionIdPtr& receiver,
                                               engine::FunctionRef<void()> step) {
  try {
    step();
  } catch (const std::exception& error) {
    kLog.Error(error, "Can't go on with operation (Operation={Operation})", operation);
    Forget(operation);  // first, in case the next calls fail
    operation.Abandon(_context, receiver);
    Send(FailedItemOperationResponse::Create(operation.OperationId), receiver);
  }
}

AuthoritativeItemsOperationProcessor::ContinuousOperationPtr
AuthoritativeItemsOperationProcessor::FindContinuousOperation(const core::ConnectionIdPtr& connection) const {
  if (!connection) return nullptr;
  for (const ContinuousOperationData& running : _continuousOperationsInProgress)
    if (running.Receiver && running.Receiver->Equals(*connection)) return running.Operation;
  return nullptr;
}

// Compares addresses, because operations of different players can have the same OperationId, and
// those started by a server have -1.
void AuthoritativeItemsOperationProcessor::Forget(const AbstractContinuousItemOperation& operation) {
  std::erase_if(_continuousOperationsInProgress,
                [&](const ContinuousOperationData& running) { return running.Operation.get() == &operation; });
}

// Returns false without a change unless the request is a cancellation with the number of the
// sender's running operation. Thus a late cancellation of operation 7 doesn't end operation 8,
// which has started since.
bool AuthoritativeItemsOperationProcessor::TryCancel(const AbstractItemOperation& request,
                                                     const core::ConnectionIdPtr& sender) {
  if (!engine::As<CancelContinuousItemOperationRequest>(&request)) return false;
  const ContinuousOperationPtr operation = FindContinuousOperation(sender);
  if (!operation || operation->OperationId != request.OperationId) return false;
  Try(*operation, sender, [&] {
    const ItemOperationPtr response = operation->CancelAuthoritative(_context, request, sender);
    if (!IsRefusal(response.get())) Send(response, sender);
  });
  operation->Dispose();
  Forget(*operation);
  return true;
}

// Needs both values: each client numbers its own operations, so two players can run operations
// with the same number.
bool AuthoritativeItemsOperationProcessor::HasContinuousOperationInProgress(int32_t playerId,
                                                                            int32_t operationId) const {
  return std::ranges::any_of(_continuousOperationsInProgress, [&](const ContinuousOperationData& running) {
    return running.Operation->OperationId == operationId &&
           _context.FindPlayerIdByConnectionId(running.Receiver) == playerId;
  });
}

// Builds the request that a client would send, so that both ways share TryCancel. Nothing happens
// if the owner's running operation has another number.
void AuthoritativeItemsOperationProcessor::Cancel(int32_t operationId, const core::ConnectionIdPtr& owner) {
  if (!owner) {
    kLog.Error("Can't cancel continuous operation: {OperationId} of undefined owner", operationId);
    return;
  }
  TryCancel(*CancelContinuousItemOperationRequest::Create(operationId), owner);
}

// Ends whichever operation the player is running, and sends no response itself. An error in the
// cancellation reaches the caller, as Try isn't used, but by then the operation is off the list
// and Update won't continue it.
void AuthoritativeItemsOperationProcessor::Abort(const core::ConnectionIdPtr& owner) {
  const ContinuousOperationPtr operation = FindContinuousOperation(owner);
  if (!operation) return;
  kLog.Info("Force abortion of continuous operation: {OperationId}", operation->OperationId);
  Forget(*operation);
  operation->CancelAuthoritative(_context, *CancelContinuousItemOperationRequest::Create(operation->OperationId),
                                 owner);
}

const engine::TypeInfo* AuthoritativeItemsOperationProcessor::GetOperationType(int32_t /*operationId*/) const {
  throw engine::NotImplemented();
}

}  // namespace items
