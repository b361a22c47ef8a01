#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/World.h"

namespace engine {

class FrameHost;

// All worlds of the process. Worlds only share immutable data.
class Worlds {
 public:
  // Makes a world with all systems of the registry for that kind of world. The world exists until World::Dispose.
  static World& Create(std::string name, WorldKind kind, const SystemRegistry& systems = SystemRegistry::Shared());
  // In the order of creation.
  static std::vector<World*> All();
  // Updates each world once, in the order of creation.
  static void Update(double seconds);
  // Updates the worlds in every frame, as long as the subscription exists.
  [[nodiscard]] static Subscription Attach(FrameHost& host);

 private:
  friend class World;
  friend class WorldRef;
  static void End(World& world);
  static World* Find(uint32_t number);
};

// A reference to a world that other code may dispose.
class WorldRef {
 public:
  WorldRef() = default;
  WorldRef(const World& world) : _number(world.Number()) {}

  bool IsAlive() const { return Get() != nullptr; }
  World* Get() const { return Worlds::Find(_number); }  // null for a disposed world

 private:
  uint32_t _number = 0;
};

}  // namespace engine
