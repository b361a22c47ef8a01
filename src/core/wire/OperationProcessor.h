#pragma once

#include <unordered_map>
#include <vector>

#include "core/wire/IOperationHandler.h"
#include "core/wire/IOperationSender.h"
#include "engine/base/Clock.h"

namespace core {

class ISerializer;
class ITransport;

// Exchanges operations with the peers of a battle or shelter session. The game state of the session owns it and updates
// it once a frame. Features have to unregister their handlers before these are destroyed. Main thread only.
class OperationProcessor final : public IOperationSender {
 public:
  OperationProcessor(ITransport& transport, const ISerializer& serializer);

  void Send(const AbstractOperation& operation, const ConnectionIdPtr& receiver) override;
  // Passes every received message to the handlers of its class. An unreadable message or a failing handler doesn't
  // affect other messages. For each peer, logs the first failure, and later the number of further ones; disconnects a
  // peer with too many of them.
  void Update();

  // Registers a handler for exactly that class, not for derived ones. Handlers are called in the order of their
  // registration; registering the same handler twice has no effect.
  void RegisterOperationHandler(const engine::TypeInfo& operationType, IOperationHandler& operationHandler);
  void UnregisterOperationHandler(const engine::TypeInfo& operationType, IOperationHandler& operationHandler);
  template <class T>
  void RegisterOperationHandler(GenericOperationHandler<T>& operationHandler) {
    RegisterOperationHandler(T::StaticType(), operationHandler);
  }
  template <class T>
  void UnregisterOperationHandler(GenericOperationHandler<T>& operationHandler) {
    UnregisterOperationHandler(T::StaticType(), operationHandler);
  }
  void UnregisterAllHandlers();

 private:
  static constexpr double kFaultsPeriod = 5;  // seconds
  static constexpr int kMostFaults = 500;     // per peer in that period

  // The number of unusable messages from a peer, and the time since the first of them.
  struct Faults {
    ConnectionIdPtr Sender;
    engine::Stopwatch Age;
    int Count = 0;
  };

  void Dispatch(const OperationPtr& operation, const ConnectionIdPtr& sender);
  // Whether to log this failure.
  bool CountFault(const ConnectionIdPtr& sender);
  void ForgetOldFaults();
  bool IsRegistered(const engine::TypeInfo& operationType, const IOperationHandler& operationHandler) const;

  ITransport& _transport;
  const ISerializer& _serializer;
  std::unordered_map<const engine::TypeInfo*, std::vector<IOperationHandler*>> _handlers;
  std::vector<Faults> _faults;
};

}  // namespace core
