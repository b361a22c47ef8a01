/*
 * Carries out the player's operations at once on this side and brings them into line with the
 * authority's answers later. Execute runs an operation locally and puts it in _pendingOperations;
 * Update sends only the front one, and the next has to wait for its answer. What the authority
 * sends waits in _received until Update or ApplyState applies it in order of arrival. Where that
 * changes items, pending operations are taken back first and then done again. A continuous
 * operation is also kept apart from the queue, because it outlives the answer to its start. When
 * the two sides can't be reconciled, both queues are dropped and an event is published.
 */
#include "items/operations/processing/NonAuthoritativeItemsOperationProcessor.h"

#include <algorithm>
#include <utility>

#include "core/events/EventBus.h"
#include "core/events/NetworkProblems.h"
#include "core/utils/CheckUtils.h"
#include "core/wire/IOperationSender.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "items/operations/processing/AbstractContinuousItemOperation.h"
#include "items/operations/processing/ContinuousOperationMessages.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {

namespace {

const engine::Logger kLog = engine::Logger::Get("NonAuthoritativeItemsOperationProcessor");

// Gives the authority's reason for a refusal, if it has one: it may know of other players what this side doesn't yet.
void Call(const IItemsOperationProcessor::ResultCallback& callback, bool success, const ItemOperationPtr& response,
          const ErrorInfo& errorInfo) {
  const bool isExplained = response && response->ErrorCode != ErrorCodes::None;
  if (callback) callback({success, response, isExplained ? response->GetErrorInfo() : errorInfo});
}

}  // namespace

// Leaves sending to a later Update. True means only that the operation ran here and is pending;
// the authority's verdict comes through the callback. After a local failure the callback has been
// called before this returns.
bool NonAuthoritativeItemsOperationProcessor::Execute(const ItemOperationPtr& operation, ResultCallback resultCallback,
                                                      const core::ConnectionIdPtr& receiver) {
  core::CheckUtils::ParameterIsNotNullOrThrow(operation, "operation");
  if (engine::As<AbstractServerOnlyItemOperation>(operation.get())) {
    kLog.Error("Server only operation is not allowed to execute on client side (operation={operation})", *operation);
    return false;
  }
  auto continuousOperation = engine::As<AbstractContinuousItemOperation>(operation);
  if (continuousOperation && _continuousOperationInProgress) {
    kLog.Debug("Execute locally failed, ContinuousOperationAlreadyInProgress (operation={operation})", *operation);
    Call(resultCallback, false, FailedItemOperationResponse::Create(-1),
         ErrorCodes::ContinuousOperationAlreadyInProgress);
    return false;
  }

  // Responses are matched by this id, so it's set before the operation enters the queue. One that
  // then fails locally uses up its number: after a failure with 7, the next operation gets 8.
  operation->OperationId = _operationId++;
  kLog.Debug("Execute locally: {Operation}", *operation);
  if (!operation->ExecuteLocally(_context, _localConnectionId)) {
    kLog.Debug("Execute locally failed (operation={operation})", *operation);
    Call(resultCallback, false, FailedItemOperationResponse::Create(-1), operation->GetErrorInfo());
    return false;
  }
  const core::ConnectionIdPtr& to = receiver ? receiver : _context.DefaultReceiver();
  // The callback is copied here and moved in the next line, so the two lines can't change places.
  // The pending entry needs it if the start is refused, the continuous one for the end result.
  if (continuousOperation) _continuousOperationInProgress.emplace(std::move(continuousOperation), resultCallback, to);
  _pendingOperations.emplace_back(operation, std::move(resultCallback), to);
  return true;
}

bool NonAuthoritativeItemsOperationProcessor::CanExecute(AbstractItemOperation& operation,
                                                         const core::ConnectionIdPtr& connection) {
  if (_continuousOperationInProgress && engine::As<AbstractContinuousItemOperation>(&operation)) {
    operation.ErrorCode = ErrorCodes::ContinuousOperationAlreadyInProgress;
    return false;
  }
  return operation.CanExecute(_context, connection ? connection : _localConnectionId);
}

void NonAuthoritativeItemsOperationProcessor::ReceiveOperation(const ItemOperationPtr& operation,
                                                               const core::ConnectionIdPtr& sender) {
  core::CheckUtils::ParameterIsNotNullOrThrow(operation, "operation");
  core::CheckUtils::ParameterIsNotNullOrThrow(sender, "sender");
  kLog.Debug("Receive operation: {Operation}", *operation);
  // The result of a continuous operation may come before the answer to its start has been applied.
  // Say start 5 is pending and two responses with id 5 arrive: the second isn't final yet, but
  // passes because 5 is still pending. When its turn comes in ApplyReceived, the first has set
  // IsConfirmed, and it counts as final.
  if (!operation->IsResponse() || IsFinalResponse(*operation) || FindPendingOperation(operation->OperationId)) {
    _received.push_back(operation);
  } else {
    kLog.Warn("Received response for unknown pending operation (Operation={Operation})", *operation);
    kLog.Error("Received response for cleared operations");
  }
}

// Sends only after everything received has been applied, so an unsent operation that the
// authority's changes have made impossible is refused here instead of going out.
void NonAuthoritativeItemsOperationProcessor::Update(float deltaTime) {
  UpdateContinuousOperation(deltaTime);
  if (ApplyReceived()) {
    SendFirstPendingOperation();
  } else {
    ReportNetworkProblem();
  }
}

void NonAuthoritativeItemsOperationProcessor::ApplyState(engine::FunctionRef<void()> change) {
  if (!ApplyReceived()) ReportNetworkProblem();
  if (!DoBeforePendingOperations(change)) ReportNetworkProblem();
}

void NonAuthoritativeItemsOperationProcessor::UpdateContinuousOperation(float deltaTime) {
  if (!IsContinuousOperationRunning()) return;
  const auto operation = _continuousOperationInProgress->Operation;
  // A continuous operation pauses while later operations of the player wait for an answer: these may be taken back for
  // a moment, and couldn't return to cells that the continuous one has filled meanwhile. The authority ends it in any
  // case.
  if (!_pendingOperations.empty() && _pendingOperations.back().Operation != operation) return;
  // Once UpdateLocally returns true, the operation ends on this side only. It stays in
  // _continuousOperationInProgress until the authority's final response, so Execute refuses
  // another continuous one until then.
  if (!operation->UpdateLocally(deltaTime, _context, _localConnectionId)) return;
  kLog.Info("Finish continuous operation {OperationId}", operation->OperationId);
  operation->FinishLocally(_context, _localConnectionId);
}

// --- Operations and responses from the authority

bool NonAuthoritativeItemsOperationProcessor::ApplyReceived() {
  // The kind of each entry is decided only when its turn comes, as the one before it may have
  // confirmed a continuous operation. After a failure the rest stays queued for
  // ReportNetworkProblem to dispose of.
  while (!_received.empty()) {
    const ItemOperationPtr operation = std::move(_received.front());
    _received.pop_front();
    const bool isInSync = !operation->IsResponse()      ? ExecuteReceivedOperation(*operation)
                          : IsFinalResponse(*operation) ? ApplyFinalResponse(operation)
                                                        : ApplyResponse(operation);
    if (!isInSync) return false;
  }
  return true;
}

// Returns whether the response ends the running continuous operation, whose start the authority has already confirmed.
bool NonAuthoritativeItemsOperationProcessor::IsFinalResponse(const AbstractItemOperation& response) const {
  return _continuousOperationInProgress && _continuousOperationInProgress->IsConfirmed &&
         _continuousOperationInProgress->Operation->OperationId == response.OperationId;
}

// Settles the end of a continuous operation. A refusal reverts it, an AbstractFinishConfirmation
// is handed to it to apply, and any other response counts as success. A result that can't be
// applied reaches the callback as a failure but doesn't count as lost synchronization, while a
// failed revert does.
bool NonAuthoritativeItemsOperationProcessor::ApplyFinalResponse(const ItemOperationPtr& response) {
  // The operation has to be over before its callback, which may start the next one.
  const ContinuousOperationData ended = std::move(*_continuousOperationInProgress);
  _continuousOperationInProgress.reset();

  bool isApplied = false;
  bool isReverted = true;
  const bool isInSync = DoBeforePendingOperations([&] {
    if (IsRefusal(response.get())) {
      isReverted = Revert(*ended.Operation);
      return;
    }
    const auto* confirmation = engine::As<AbstractFinishConfirmation>(response.get());
    isApplied = !confirmation || ended.Operation->OnFinishConfirmed(_context, *confirmation, _localConnectionId);
    if (!isApplied) kLog.Error("Can't confirm operation finish result {Operation}", *ended.Operation);
  });
  Call(ended.ResultCallback, isApplied, response, ended.Operation->GetErrorInfo());
  return isInSync && isReverted;
}

// Handles the answer to the one operation that was sent, which has to be at the front of the
// queue. A confirmed operation leaves the queue, and is done late if it wasn't possible here
// before; a refusal reverts the whole queue. Then the response itself is executed, unless
// synchronization is already lost.
bool NonAuthoritativeItemsOperationProcessor::ApplyResponse(const ItemOperationPtr& response) {
  // A continuous operation that has become impossible here ends with the answer to its start. Its result may have
  // arrived together with that.
  if (_pendingOperations.empty() || !_pendingOperations.front().IsSent ||
      _pendingOperations.front().Operation->OperationId != response->OperationId) {
    kLog.Error("Received response not for the first pending operation");
    response->Dispose();
    return true;
  }

  const ItemOperationPtr request = _pendingOperations.front().Operation;
  const ResultCallback resultCallback = std::move(_pendingOperations.front().ResultCallback);
  const bool isConfirmed = !IsRefusal(response.get());
  bool isInSync = true;
  if (isConfirmed) {
    const OperationData confirmed = std::move(_pendingOperations.front());
    _pendingOperations.pop_front();
    // Other responses than a mere success bring the result themselves.
    isInSync = confirmed.IsDone || DoLate(confirmed) || !engine::As<SuccessItemOperationResponse>(response.get());
    if (!isInSync) kLog.Error("The authority has done what is impossible here (Operation={Operation})", *request);
  } else {
    kLog.Warn("Received FailedItemOperationResponse, reverting pending operations");
    isInSync = RevertAllPendingOperations();
  }
  // ApplyInAnyCase may call apply twice, so the flag lets OnConfirmation and Dispose run once at
  // most. For a refusal it starts as true, and they are skipped.
  bool isNoted = !isConfirmed;
  const auto apply = [&] {
    if (!std::exchange(isNoted, true)) {
      request->OnConfirmation(_context, _localConnectionId);
      request->Dispose();
    }
    return response->ExecuteLocally(_context, _localConnectionId);
  };
  // A mere success that changes no items is applied directly, which saves taking back and redoing
  // the whole queue.
  const bool changesItems =
      !engine::As<SuccessItemOperationResponse>(response.get()) || request->ChangesItemsOnConfirmation();
  if (isInSync && !(changesItems ? ApplyInAnyCase(apply) : apply())) {
    kLog.Error("Received response failed local execution (Operation={Operation};IsBattleSession={IsBattleSession})",
               *response, IsBattleSession());
    isInSync = false;
  }

  // A continuous operation calls back at its end, not when its start is confirmed. If it no longer runs here by then,
  // it has failed.
  if (isConfirmed && _continuousOperationInProgress && _continuousOperationInProgress->Operation == request) {
    _continuousOperationInProgress->IsConfirmed = true;
  } else {
    const bool isDone = isConfirmed && isInSync && !engine::As<AbstractContinuousItemOperation>(request.get());
    Call(resultCallback, isDone, response, request->GetErrorInfo());
  }
  return isInSync;
}

// Executes an operation that the authority has started.
bool NonAuthoritativeItemsOperationProcessor::ExecuteReceivedOperation(AbstractItemOperation& operation) {
  const bool isInSync = ApplyInAnyCase([&] { return operation.ExecuteLocally(_context, _localConnectionId); });
  if (!isInSync)
    kLog.Error(
        "Synchronization issue with incoming operation (Operation={Operation};IsBattleSession={IsBattleSession})",
        operation, IsBattleSession());
  operation.Dispose();
  return isInSync;
}

// --- Pending operations

const NonAuthoritativeItemsOperationProcessor::OperationData*
NonAuthoritativeItemsOperationProcessor::FindPendingOperation(int32_t operationId) const {
  const auto found = std::ranges::find(_pendingOperations, operationId,
                                       [](const OperationData& data) { return data.Operation->OperationId; });
  return found == _pendingOperations.end() ? nullptr : &*found;
}

// Makes a change by the authority, which doesn't know the player's pending operations yet: takes them back, makes the
// change, and does them again. Operations that have become impossible are refused, or left to the authority if they
// were sent. Returns false when one can't be taken back.
bool NonAuthoritativeItemsOperationProcessor::DoBeforePendingOperations(engine::FunctionRef<void()> change) {
  // Goes from newest to oldest, as each operation was done on top of those before it. With A
  // (sent), B and C pending, C, B and A are taken back, the change is made, and A, B and C are
  // tried again. If A and B fail, A stays with IsDone false, because its answer is still to come,
  // B is refused, and C moves up behind A.
  for (auto data = _pendingOperations.rbegin(); data != _pendingOperations.rend(); ++data)
    if (!Revert(*data)) return false;
  std::deque<OperationData> waiting = std::exchange(_pendingOperations, {});
  change();
  std::vector<OperationData> refused;
  for (OperationData& data : waiting) {
    data.IsDone = DoAgain(*data.Operation);
    data.IsDone || data.IsSent ? _pendingOperations.push_back(std::move(data)) : refused.push_back(std::move(data));
  }
  // These callbacks wait until the queue is rebuilt: one may call Execute, whose new operation
  // would otherwise land before older ones.
  for (const OperationData& data : refused) {
    Call(data.ResultCallback, false, FailedItemOperationResponse::Create(-1), data.Operation->GetErrorInfo());
    data.Operation->Dispose();
  }
  return true;
}

// A continuous operation needs more than being executed again. If that fails, its slot is freed.
// If the player cancelled it before its start was sent, CancelRequest is still held, and the
// operation has to be finished again at once.
bool NonAuthoritativeItemsOperationProcessor::DoAgain(AbstractItemOperation& operation) {
  const bool isDone = operation.ExecuteLocally(_context, _localConnectionId);
  if (!_continuousOperationInProgress || _continuousOperationInProgress->Operation.get() != &operation) return isDone;
  if (!isDone) {
    _continuousOperationInProgress.reset();
  } else if (_continuousOperationInProgress->CancelRequest) {
    _continuousOperationInProgress->Operation->FinishLocally(_context, _localConnectionId);
  }
  return isDone;
}

// Makes a change by the authority that has to succeed: if pending operations of the player stand in its way, gives them
// up.
bool NonAuthoritativeItemsOperationProcessor::ApplyInAnyCase(engine::FunctionRef<bool()> change) {
  // The change has to bear two calls: one while the pending operations are taken back for a
  // moment, and one after they are given up for good. When a revert fails, no further call is made
  // and the change counts as not applied.
  bool isApplied = false;
  const auto tryToApply = [&] { isApplied = change(); };
  if (!DoBeforePendingOperations(tryToApply)) return false;
  if (!isApplied && RevertAllPendingOperations()) tryToApply();
  return isApplied;
}

// Does an operation that the authority has confirmed but that was impossible here, for example because an item hadn't
// appeared yet. Cancels continuous operations instead: the player may do something else by now.
bool NonAuthoritativeItemsOperationProcessor::DoLate(const OperationData& confirmed) {
  if (engine::As<AbstractContinuousItemOperation>(confirmed.Operation.get())) {
    _context.OperationSender().Send(*CancelContinuousItemOperationRequest::Create(confirmed.Operation->OperationId),
                                    confirmed.Receiver);
    return true;
  }
  // Repeating mode covers only this one operation. The guard ends it within the change, before
  // DoBeforePendingOperations does the player's other operations again, so the flag doesn't affect
  // them.
  return ApplyInAnyCase([&] {
    _context.SetRepeating(true);
    const engine::ScopeGuard end([&] { _context.SetRepeating(false); });
    return confirmed.Operation->ExecuteLocally(_context, _localConnectionId);
  });
}

// Even after a failed revert the loop goes on to dispose of the rest, so the queue ends up empty
// and only the result tells of the failure.
bool NonAuthoritativeItemsOperationProcessor::RevertAllPendingOperations() {
  bool isReverted = true;
  while (!_pendingOperations.empty()) {
    const OperationData pending = std::move(_pendingOperations.back());
    const ItemOperationPtr& operation = pending.Operation;
    _pendingOperations.pop_back();
    // Once an operation can't be reverted, older ones aren't either: they would find items in a wrong state.
    isReverted = isReverted && Revert(pending);
    if (_continuousOperationInProgress && _continuousOperationInProgress->Operation == operation)
      _continuousOperationInProgress.reset();
    operation->Dispose();
  }
  return isReverted;
}

bool NonAuthoritativeItemsOperationProcessor::Revert(AbstractItemOperation& operation) {
  if (operation.RevertLocally(_context, _localConnectionId)) return true;
  kLog.Error("Can't revert operation (Operation={Operation};IsBattleSession={IsBattleSession})", operation,
             IsBattleSession());
  return false;
}

// One operation is under way at a time. With A, B and C pending, A goes out and gets IsSent; B
// follows only after A has left the front. A cancel request held back for a continuous operation
// goes out right after its start.
void NonAuthoritativeItemsOperationProcessor::SendFirstPendingOperation() {
  if (_pendingOperations.empty() || _pendingOperations.front().IsSent) return;
  OperationData& first = _pendingOperations.front();
  _context.OperationSender().Send(*first.Operation, first.Receiver);
  first.IsSent = true;
  if (_continuousOperationInProgress && _continuousOperationInProgress->Operation == first.Operation)
    SendCancelRequest();
}

void NonAuthoritativeItemsOperationProcessor::DropAllOperations() {
  for (const OperationData& pending : std::exchange(_pendingOperations, {})) pending.Operation->Dispose();
  for (const ItemOperationPtr& operation : std::exchange(_received, {})) operation->Dispose();
}

// Both queues and the continuous operation are cleared before the event is published, so its
// handlers find nothing left in progress here.
void NonAuthoritativeItemsOperationProcessor::ReportNetworkProblem() {
  DropAllOperations();
  _continuousOperationInProgress.reset();
  using core::CommonNetworkProblemEventArgs;
  _context.EventPublisher().Publish(
      CommonNetworkProblemEventArgs(IsBattleSession() ? CommonNetworkProblemEventArgs::Types::NeedReconnect
                                                      : CommonNetworkProblemEventArgs::Types::NeedRelogin));
}

// --- The continuous operation

bool NonAuthoritativeItemsOperationProcessor::IsContinuousOperationRunning() const {
  // An operation that is finished here but still waits for the authority's final response doesn't
  // count as running, though it still blocks the next one in Execute.
  return _continuousOperationInProgress && !_continuousOperationInProgress->Operation->IsFinished();
}

bool NonAuthoritativeItemsOperationProcessor::HasContinuousOperationInProgress(int32_t /*playerId*/,
                                                                               int32_t operationId) const {
  return IsContinuousOperationRunning() && _continuousOperationInProgress->Operation->OperationId == operationId;
}

// Ignores its arguments, as this side has just one continuous operation. The request that
// CancelLocally returns goes out now if the start was sent or already answered; otherwise it's
// kept for SendFirstPendingOperation.
void NonAuthoritativeItemsOperationProcessor::Cancel(int32_t /*operationId*/, const core::ConnectionIdPtr& /*owner*/) {
  if (!IsContinuousOperationRunning()) return;
  ContinuousOperationData& running = *_continuousOperationInProgress;
  running.CancelRequest = running.Operation->CancelLocally(_context, _localConnectionId);
  if (!running.CancelRequest) {
    kLog.Error("Operation already finished or canceled");
    return;
  }
  // The authority must hear of the operation first.
  const OperationData* pending = FindPendingOperation(running.Operation->OperationId);
  if (!pending || pending->IsSent) SendCancelRequest();
}

void NonAuthoritativeItemsOperationProcessor::SendCancelRequest() {
  const ItemOperationPtr request = std::exchange(_continuousOperationInProgress->CancelRequest, nullptr);
  if (!request) return;
  _context.OperationSender().Send(*request, _continuousOperationInProgress->Receiver);
  kLog.Info("Request cancel operation {Operation}", *request);
}

// Ends everything on this side without sending anything to the authority: the request that
// CancelLocally returns isn't used.
void NonAuthoritativeItemsOperationProcessor::Abort(const core::ConnectionIdPtr& owner) {
  DropAllOperations();
  if (IsContinuousOperationRunning()) {
    const auto operation = _continuousOperationInProgress->Operation;
    kLog.Info("Force abortion of continuous operation: {OperationId}", operation->OperationId);
    operation->CancelLocally(_context, owner);
  }
  _continuousOperationInProgress.reset();
}

// The continuous operation is looked up apart from the queue, because it leaves the queue when its
// start is confirmed. An unknown id gives null.
const engine::TypeInfo* NonAuthoritativeItemsOperationProcessor::GetOperationType(int32_t operationId) const {
  if (_continuousOperationInProgress && _continuousOperationInProgress->Operation->OperationId == operationId)
    return &_continuousOperationInProgress->Operation->GetType();
  const OperationData* pending = FindPendingOperation(operationId);
  return pending ? &pending->Operation->GetType() : nullptr;
}

}  // namespace items
