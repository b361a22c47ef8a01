#pragma once

#include "core/wire/AbstractOperation.h"
#include "core/wire/IConnectionId.h"
#include "engine/base/Error.h"

namespace core {

// Does what an operation from a peer asks for. Handlers are registered with an OperationProcessor.
class IOperationHandler {
 public:
  virtual ~IOperationHandler() = default;

  // The operation is never null, and the handler may keep it.
  virtual void Handle(const OperationPtr& operation, const ConnectionIdPtr& sender) = 0;
};

// For handlers of one class of operations.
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
