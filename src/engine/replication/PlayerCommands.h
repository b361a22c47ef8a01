#pragma once

#include <array>
#include <cstdint>

#include "engine/replication/Ticks.h"

namespace engine {

// The newest 64 commands of one entity, by their ticks. The player's input adds them to the ring of the client's
// character, the network to that of the server's character, and bots to their own.
template <class Command>
class CommandRing {
 public:
  static constexpr uint32_t kSize = 64;

  // Replaces the command for the same tick. A full ring drops its oldest command.
  void Put(uint32_t tick, const Command& command) {
    uint32_t at = _count;  // the index in the order of ticks
    while (at > 0 && IsNewer(Tick(at - 1), tick)) --at;
    if (at > 0 && Tick(at - 1) == tick) {
      At(at - 1).command = command;
      return;
    }
    if (_count == kSize) {
      if (at == 0) return;  // older than all others
      ++_first;
      --_count;
      --at;
    }
    for (uint32_t i = _count++; i > at; --i) At(i) = At(i - 1);
    At(at) = {tick, command};
  }

  // The newest command that isn't later than the tick; null when there is none.
  const Command* Get(uint32_t tick) const {
    for (uint32_t i = _count; i > 0; --i)
      if (!IsNewer(Tick(i - 1), tick)) return &At(i - 1).command;
    return nullptr;
  }

  // Access to the commands in the order of ticks, from 0 to Count() - 1.
  uint32_t Count() const { return _count; }
  uint32_t Tick(uint32_t i) const { return At(i).tick; }
  const Command& operator[](uint32_t i) const { return At(i).command; }

 private:
  struct Slot {
    uint32_t tick = 0;
    Command command{};
  };
  Slot& At(uint32_t i) { return _slots[(_first + i) % kSize]; }
  const Slot& At(uint32_t i) const { return _slots[(_first + i) % kSize]; }

  std::array<Slot, kSize> _slots{};
  uint32_t _first = 0;
  uint32_t _count = 0;
};

// On entities of a server with commands: how many ticks ago the player saw other players when giving the newest
// command.
struct CommandDelay {
  uint32_t ticks = 0;
};

}  // namespace engine
