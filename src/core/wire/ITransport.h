#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "core/wire/IConnectionId.h"

namespace core {

// Carries whole messages of any length between peers.
class ITransport {
 public:
  virtual ~ITransport() = default;

  // Copies the bytes. Null as the receiver is everybody connected.
  virtual void Send(std::span<const uint8_t> data, const ConnectionIdPtr& receiver) = 0;
  // Takes the oldest message that has arrived whole; false when there is none.
  virtual bool Receive(std::vector<uint8_t>& data, ConnectionIdPtr& sender) = 0;
  // An authority ends the connection of a peer that misbehaves. Nothing happens where the peer is the authority.
  virtual void Disconnect(const ConnectionIdPtr& /*peer*/) {}
};

}  // namespace core
