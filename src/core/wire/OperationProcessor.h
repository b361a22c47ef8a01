#pragma once

#include <unordered_map>
#include <vector>

#include "core/wire/IOperationHandler.h"
#include "core/wire/IOperationSender.h"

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
  // fails, is logged and doesn't hold up the next one.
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
  void Dispatch(const OperationPtr& operation, const ConnectionIdPtr& sender);
  bool IsRegistered(const engine::TypeInfo& operationType, const IOperationHandler& operationHandler) const;

  ITransport& _transport;
  const ISerializer& _serializer;
  std::unordered_map<const engine::TypeInfo*, std::vector<IOperationHandler*>> _handlers;
};

}  // namespace core
