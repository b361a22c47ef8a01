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
  ~WorldSystems();  // destroys the last system first

  // Makes all systems and adds them to their groups, before the first OnCreate runs.
  void Create(const SystemRegistry& registry);
  void Add(std::unique_ptr<System> system, void (*place)(SystemPlace&));
  // The object exists until FreeEnded, because it may be running.
  void Destroy(System& system);
  void FreeEnded() { _ended.clear(); }

  System* Find(const TypeInfo& type) const;
  template <class T>
  T* Find() const {
    return static_cast<T*>(Find(T::StaticType()));
  }
  // In the order in which the systems run, then those without a group.
  std::vector<System*> All() const;

  SystemGroup& Receive() const { return *_roots[0]; }
  SystemGroup& Initialization() const { return *_roots[1]; }
  SystemGroup& Simulation() const { return *_roots[2]; }
  SystemGroup* Presentation() const { return _roots[3]; }  // null in worlds without presentation
  CommandPoint* PointAt(Point point) const { return _points[static_cast<size_t>(point)]; }

 private:
  System& Join(std::unique_ptr<System> system, const SystemPlace& place);

  World& _world;
  std::vector<std::unique_ptr<System>> _systems;  // in the order of creation
  std::vector<std::unique_ptr<System>> _ended;
  std::array<SystemGroup*, 4> _roots{};
  std::array<CommandPoint*, 6> _points{};
};

}  // namespace engine
