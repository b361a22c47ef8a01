#pragma once

#include "core/wire/AbstractOperation.h"
#include "core/wire/IConnectionId.h"
#include "engine/base/Error.h"

namespace core {

// Executes operations from a peer. Handlers are registered with an OperationProcessor.
class IOperationHandler {
 public:
  virtual ~IOperationHandler() = default;

  // The operation is never null. The handler may store it.
  virtual void Handle(const OperationPtr& operation, const ConnectionIdPtr& sender) = 0;
};

// The base of handlers for one class of operations.
template <class T>
class GenericOperationHandler : public IOperationHandler {
 public:
  void Handle(const OperationPtr& operation, const ConnectionIdPtr& sender) final {
    const T* own = engine::As<T>(operation.get());
    if (!own) throw engine::Argument("Not an operation of this handler", "operation");
    HandleOperation(*own, sender);
  }

 protected:
  virtual void HandleOperation(const T& operation, const ConnectionIdPtr& sender) = 0;
};

}  // namespace core
