/*
 * Sends operations through a serializer and a transport, and hands received ones to the registered
 * handlers. Update() drains the transport, and Dispatch() finds the handlers by the operation's
 * own class. Unreadable messages, classes without an entry in the handler map and exceptions from
 * handlers all go to CountFault(), which keeps one record per peer until ForgetOldFaults() drops
 * it. Transport, serializer and handlers are not owned, so they must outlive their use here.
 */
#include "core/wire/OperationProcessor.h"

#include <algorithm>
#include <exception>
#include <string>

#include "core/serial/Serializer.h"
#include "core/wire/ITransport.h"
#include "engine/log/Log.h"

namespace core {

static const engine::Logger kLog = engine::Logger::Get("OperationProcessor");

OperationProcessor::OperationProcessor(ITransport& transport, const ISerializer& serializer)
    : _transport(transport), _serializer(serializer) {}

void OperationProcessor::Send(const AbstractOperation& operation, const ConnectionIdPtr& receiver) {
  _transport.Send(_serializer.Serialize(operation), receiver);
}

void OperationProcessor::Update() {
  // Runs before the loop, so that faults of a period that is over don't add to those of this
  // frame.
  ForgetOldFaults();
  std::vector<uint8_t> data;
  ConnectionIdPtr sender;
  while (_transport.Receive(data, sender)) {
    OperationPtr operation;
    std::string reason;
    if (!_serializer.Deserialize(data, operation, &reason) || !operation) {
      if (CountFault(sender)) kLog.Error("Received not an operation (Reason={Reason})", reason);
      continue;
    }
    // An exception skips the remaining handlers of this operation, but the loop goes on with the
    // next message.
    try {
      Dispatch(operation, sender);
    } catch (const std::exception& exception) {
      if (CountFault(sender))
        kLog.Error(exception, "Can't handle operation (Type={Type})", operation->GetType().Name());
    }
  }
}

bool OperationProcessor::CountFault(const ConnectionIdPtr& sender) {
  const auto isSame = [&](const Faults& faults) {
    // The pointer comparison also matches two null senders; Equals() is called only when neither
    // is null.
    return faults.Sender == sender || (faults.Sender && sender && faults.Sender->Equals(*sender));
  };
  const auto found = std::ranges::find_if(_faults, isSame);
  Faults& faults = found == _faults.end() ? _faults.emplace_back(Faults{.Sender = sender}) : *found;
  // Tests for equality, so that a record causes one disconnect, at its 500th fault, even if more
  // messages of that peer are still waiting.
  if (++faults.Count == kMostFaults) _transport.Disconnect(sender);
  return faults.Count == 1;
}

void OperationProcessor::ForgetOldFaults() {
  std::erase_if(_faults, [](const Faults& faults) {
    if (faults.Age.Seconds() < kFaultsPeriod) return false;
    // The first fault was logged when it occurred, so 500 faults are reported as 499 more, and a
    // single one adds nothing.
    if (faults.Count > 1)
      kLog.Error("A peer has sent {Count} more messages that are good for nothing", faults.Count - 1);
    return true;
  });
}

void OperationProcessor::Dispatch(const OperationPtr& operation, const ConnectionIdPtr& sender) {
  const engine::TypeInfo& type = operation->GetType();
  const auto found = _handlers.find(&type);
  if (found == _handlers.end()) {
    if (CountFault(sender)) kLog.Error("Unhandled operation type {Type}", type.Name());
    return;
  }
  // Iterates over a copy, because a handler may unregister itself or another one.
  const std::vector<IOperationHandler*> handlers = found->second;
  // Checks again before each call, because an earlier handler may have unregistered this one, and
  // its pointer in the copy may no longer be valid. A handler added meanwhile is not in the copy
  // and has to wait for the next operation.
  for (IOperationHandler* handler : handlers)
    if (IsRegistered(type, *handler)) handler->Handle(operation, sender);
}

bool OperationProcessor::IsRegistered(const engine::TypeInfo& operationType,
                                      const IOperationHandler& operationHandler) const {
  const auto found = _handlers.find(&operationType);
  return found != _handlers.end() && std::ranges::find(found->second, &operationHandler) != found->second.end();
}

void OperationProcessor::RegisterOperationHandler(const engine::TypeInfo& operationType,
                                                  IOperationHandler& operationHandler) {
  if (!IsRegistered(operationType, operationHandler)) _handlers[&operationType].push_back(&operationHandler);
}

void OperationProcessor::UnregisterOperationHandler(const engine::TypeInfo& operationType,
                                                    IOperationHandler& operationHandler) {
  const auto found = _handlers.find(&operationType);
  // Leaves the entry in the map even when its list becomes empty. Later operations of that class
  // are then dropped without counting as faults, unlike after UnregisterAllHandlers().
  if (found != _handlers.end()) std::erase(found->second, &operationHandler);
}

void OperationProcessor::UnregisterAllHandlers() {
  _handlers.clear();
}

}  // namespace core
