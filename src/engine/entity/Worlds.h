#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/World.h"

namespace engine {

class FrameHost;

// The worlds of the process. They share only immutable data.
class Worlds {
 public:
  // With all systems of the registry that are meant for that kind. The world lasts until World::Dispose.
  static World& Create(std::string name, WorldKind kind, const SystemRegistry& systems = SystemRegistry::Shared());
  // In order of creation.
  static std::vector<World*> All();
  // Updates each once, in order of creation.
  static void Update(double seconds);
  // Has every frame update them, for as long as the subscription lasts.
  [[nodiscard]] static Subscription Attach(FrameHost& host);

 private:
  friend class World;
  friend class WorldRef;
  static void End(World& world);
  static World* Find(uint32_t number);
};

// Names a world that others may end.
class WorldRef {
 public:
  WorldRef() = default;
  WorldRef(const World& world) : _number(world.Number()) {}

  bool IsAlive() const { return Get() != nullptr; }
  World* Get() const { return Worlds::Find(_number); }  // null when it has ended

 private:
  uint32_t _number = 0;
};

}  // namespace engine
