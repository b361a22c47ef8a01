#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/FunctionRef.h"

namespace engine {

class BitWriter;

// The remote calls that wait for one connection. They are sent in order, in whole packets, with a limit for each tick.
class CallQueue {
 public:
  static constexpr size_t kMostPayload = 1200;
  static constexpr size_t kBytesPerTick = 4800;

  // Throws for a payload above kMostPayload.
  void Add(uint16_t type, std::span<const uint8_t> payload);
  // Sends the calls for one tick, in packets that begin with `kind`.
  void Send(uint8_t kind, FunctionRef<void(std::span<const uint8_t>)> send);
  size_t WaitingBytes() const { return _bytes.size() - _sent; }

 private:
  std::vector<uint8_t> _bytes;  // type, length and payload of each call
  size_t _sent = 0;
  std::vector<uint8_t> _packet;
};

}  // namespace engine
