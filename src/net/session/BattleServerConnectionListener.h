#pragma once

#include <cstdint>

#include "engine/base/Error.h"

namespace engine {
class World;
}

namespace net {

// Another program has the port on which players should connect.
class PortTaken final : public engine::Error {
 public:
  explicit PortTaken(uint16_t port);
  const uint16_t Port;
};

// Lets players connect to a server world.
class BattleServerConnectionListener {
 public:
  explicit BattleServerConnectionListener(engine::World& world) : _world(world) {}

  // On all of this machine's addresses, from the first call on. Throws PortTaken.
  void Listen();

 private:
  engine::World& _world;
  bool _isListening = false;
};

}  // namespace net
