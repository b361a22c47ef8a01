#pragma once

#include <cstdint>

#include "engine/base/Error.h"

namespace engine {
class World;
}

namespace net {

// Thrown when another program uses the port for players.
class PortTaken final : public engine::Error {
 public:
  explicit PortTaken(uint16_t port);
  const uint16_t Port;
};

// Lets players connect to a server world.
class BattleServerConnectionListener {
 public:
  explicit BattleServerConnectionListener(engine::World& world) : _world(world) {}

  // Listens on all addresses of this machine, from the first call on. Throws PortTaken.
  void Listen();

 private:
  engine::World& _world;
  bool _isListening = false;
};

}  // namespace net
