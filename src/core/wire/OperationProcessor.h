#pragma once

#include <unordered_map>
#include <vector>

#include "core/wire/IOperationHandler.h"
#include "core/wire/IOperationSender.h"
#include "engine/base/Clock.h"

namespace core {

class ISerializer;
class ITransport;

// Exchanges operations with the peers of one battle or shelter session. The session's game state owns it and updates it
// once a frame; features register their handlers and take them away before these end. Main thread only.
class OperationProcessor final : public IOperationSender {
 public:
  OperationProcessor(ITransport& transport, const ISerializer& serializer);

  void Send(const AbstractOperation& operation, const ConnectionIdPtr& receiver) override;
  // Hands every message that has arrived to the handlers of its class. A message that can't be read, or whose handler
  // fails, doesn't hold up the next one. Of each peer the first of these is logged, and then how many have followed;
  // who sends nothing else is disconnected.
  void Update();

  // For operations of exactly that class, not of derived ones. Handlers are called in the order in which they came; a
  // second registration of the same one changes nothing.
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
  static constexpr int kMostFaults = 500;     // of one peer in that time

  // Messages of a peer that were good for nothing, since the first of them.
  struct Faults {
    ConnectionIdPtr Sender;
    engine::Stopwatch Age;
    int Count = 0;
  };

  void Dispatch(const OperationPtr& operation, const ConnectionIdPtr& sender);
  // Whether to log this one.
  bool CountFault(const ConnectionIdPtr& sender);
  void ForgetOldFaults();
  bool IsRegistered(const engine::TypeInfo& operationType, const IOperationHandler& operationHandler) const;

  ITransport& _transport;
  const ISerializer& _serializer;
  std::unordered_map<const engine::TypeInfo*, std::vector<IOperationHandler*>> _handlers;
  std::vector<Faults> _faults;
};

}  // namespace core
