#pragma once

namespace engine {
class World;
}

namespace net {

// Lets players connect to a server world.
class BattleServerConnectionListener {
 public:
  explicit BattleServerConnectionListener(engine::World& world) : _world(world) {}

  // On all of this machine's addresses, from the first call on. Throws when the port is taken.
  void Listen();

 private:
  engine::World& _world;
  bool _isListening = false;
};

}  // namespace net
