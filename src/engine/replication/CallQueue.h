#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/FunctionRef.h"

namespace engine {

class BitWriter;

// The remote calls that wait for one connection. They leave in order and in whole packets, so many bytes a tick.
class CallQueue {
 public:
  static constexpr size_t kMostPayload = 1200;
  static constexpr size_t kBytesPerTick = 4800;

  // Throws above kMostPayload.
  void Add(uint16_t type, std::span<const uint8_t> payload);
  // The share of one tick, in packets that begin with `kind`.
  void Send(uint8_t kind, FunctionRef<void(std::span<const uint8_t>)> send);
  size_t WaitingBytes() const { return _bytes.size() - _sent; }

 private:
  std::vector<uint8_t> _bytes;  // calls behind each other: type, length, payload
  size_t _sent = 0;
  std::vector<uint8_t> _packet;
};

}  // namespace engine
