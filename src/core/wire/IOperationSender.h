#pragma once

#include "core/wire/AbstractOperation.h"
#include "core/wire/IConnectionId.h"

namespace core {

// The way of operations to a peer. All that send depend on this alone, not on what connects them.
class IOperationSender {
 public:
  virtual ~IOperationSender() = default;

  // Null as the receiver is everybody connected; for a client that is the server. Throws when the operation can't
  // travel this way; then nothing was sent.
  virtual void Send(const AbstractOperation& operation, const ConnectionIdPtr& receiver) = 0;
};

// Where there is nobody to send to.
class NullOperationSender final : public IOperationSender {
 public:
  void Send(const AbstractOperation&, const ConnectionIdPtr&) override {}
};

}  // namespace core
