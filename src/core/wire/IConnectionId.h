#pragma once

#include <cstddef>
#include <memory>

namespace core {

// The peer that sends or receives a message or operation. Compare by value: two objects may mean the same peer.
class IConnectionId {
 public:
  virtual ~IConnectionId() = default;

  virtual bool Equals(const IConnectionId& other) const = 0;
  virtual size_t GetHash() const = 0;
};

// Null for operations without a connection: those of bots and of the meta server.
using ConnectionIdPtr = std::shared_ptr<const IConnectionId>;

}  // namespace core
