#pragma once

#include "core/wire/AbstractOperation.h"
#include "core/wire/IConnectionId.h"

namespace core {

// Sends operations to a peer. Code that sends operations only depends on this interface, not on the type of connection.
class IOperationSender {
 public:
  virtual ~IOperationSender() = default;

  // A null receiver means all connected peers; for a client, its server. Throws, without sending anything, when the
  // operation can't be sent.
  virtual void Send(const AbstractOperation& operation, const ConnectionIdPtr& receiver) = 0;
};

// Ignores all operations: for places without a receiver.
class NullOperationSender final : public IOperationSender {
 public:
  void Send(const AbstractOperation&, const ConnectionIdPtr&) override {}
};

}  // namespace core
