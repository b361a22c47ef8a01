#pragma once

#include <cstddef>
#include <memory>

namespace core {

// Who a message or an operation comes from, or goes to. Compared by value: two objects may stand for the same peer.
class IConnectionId {
 public:
  virtual ~IConnectionId() = default;

  virtual bool Equals(const IConnectionId& other) const = 0;
  virtual size_t GetHash() const = 0;
};

// Null for what no peer has sent: bots and the meta side act without a connection.
using ConnectionIdPtr = std::shared_ptr<const IConnectionId>;

}  // namespace core
