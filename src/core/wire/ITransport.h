#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "core/wire/IConnectionId.h"

namespace core {

// Sends and receives messages of any length.
class ITransport {
 public:
  virtual ~ITransport() = default;

  // Copies the data. A null receiver means all connected peers.
  virtual void Send(std::span<const uint8_t> data, const ConnectionIdPtr& receiver) = 0;
  // Returns the oldest complete message; false when there is none.
  virtual bool Receive(std::vector<uint8_t>& data, ConnectionIdPtr& sender) = 0;
  // Lets an authority disconnect a peer that misbehaves. Does nothing when the peer is the authority.
  virtual void Disconnect(const ConnectionIdPtr& /*peer*/) {}
};

}  // namespace core
