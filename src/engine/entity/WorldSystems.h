#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/entity/CommandPoint.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/World.h"

namespace engine {

// The systems of one world.
class WorldSystems {
 public:
  explicit WorldSystems(World& world) : _world(world) {}
  WorldSystems(const WorldSystems&) = delete;
  WorldSystems& operator=(const WorldSystems&) = delete;
  ~WorldSystems();  // the last one first

  // All are made and in their groups before the first OnCreate runs.
  void Create(const SystemRegistry& registry);
  void Add(std::unique_ptr<System> system, void (*place)(SystemPlace&));
  // The object lasts until FreeEnded: it may be running.
  void Destroy(System& system);
  void FreeEnded() { _ended.clear(); }

  System* Find(const TypeInfo& type) const;
  template <class T>
  T* Find() const {
    return static_cast<T*>(Find(T::StaticType()));
  }
  // In the order in which they run, then those without a group.
  std::vector<System*> All() const;

  SystemGroup& Receive() const { return *_roots[0]; }
  SystemGroup& Initialization() const { return *_roots[1]; }
  SystemGroup& Simulation() const { return *_roots[2]; }
  SystemGroup* Presentation() const { return _roots[3]; }  // null without
  CommandPoint* PointAt(Point point) const { return _points[static_cast<size_t>(point)]; }

 private:
  System& Join(std::unique_ptr<System> system, const SystemPlace& place);

  World& _world;
  std::vector<std::unique_ptr<System>> _systems;  // in order of creation
  std::vector<std::unique_ptr<System>> _ended;
  std::array<SystemGroup*, 4> _roots{};
  std::array<CommandPoint*, 6> _points{};
};

}  // namespace engine
