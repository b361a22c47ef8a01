#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/FunctionRef.h"
#include "engine/entity/EntityStore.h"
#include "engine/entity/Query.h"
#include "engine/entity/WorldKind.h"

namespace engine {

class CommandBuffer;
class CommandPoint;
class IFollowedPoses;
class Net;
class Physics;
class Scope;
class System;
class SystemGroup;
class SystemPlace;
class SystemRegistry;
class Worlds;
class WorldSystems;

// Tags of entities that queries and physics ignore. A template is only used for copying.
struct Disabled {};
struct IsTemplate {};

// The points of the frame at which recorded changes are made. Other libraries add their own (CommandPoint.h).
enum class Point : uint8_t {
  BeginInitialization,
  EndInitialization,
  BeginSimulation,
  EndSimulation,
  EndFixedStep,
  BeginPresentation,  // only on full clients
};

struct WorldTime {
  double elapsed = 0;  // in seconds since the world was made
  float delta = 0;     // seconds of the current update, tick or part of a tick
};

// A set of entities with their components, and the systems that work on them. Worlds.h makes and updates worlds. Main
// thread only.
class World {
 public:
  World(const World&) = delete;
  World& operator=(const World&) = delete;

  const std::string& Name() const { return _name; }
  uint32_t Number() const { return _number; }  // counts all worlds of the process
  WorldKind Kind() const { return _kind; }
  bool IsClient() const { return _kind == WorldKind::Client || _kind == WorldKind::ThinClient; }
  bool IsServer() const { return _kind == WorldKind::Server; }
  bool HasPresentation() const { return _kind == WorldKind::Client; }

  // --- Entities and components. All changes are made at once. A component keeps its address until it is removed,
  // whatever happens to other components.

  Entity Create() { return _entities.Create(); }
  template <class... T>
  requires(sizeof...(T) > 0) Entity Create(T... components) {
    const Entity entity = Create();
    (Add(entity, std::move(components)), ...);
    return entity;
  }
  // Copies the entity and its linked entities (LinkedEntities.h); references between them refer to the copies. Copies
  // of templates aren't templates. Returns null for a destroyed source.
  Entity Instantiate(Entity source);
  // Destroys the entity and its linked entities. Only cleanup components stay until they are removed; Exists already
  // returns false.
  void Destroy(Entity entity);
  void DestroyAll(const EntityQuery& query);
  bool Exists(Entity entity) const { return _entities.Exists(entity); }

  template <class T>
  T* Get(Entity entity) {
    return static_cast<T*>(_entities.Find(entity, componentType<T>));
  }
  template <class T>
  const T* Get(Entity entity) const {
    return static_cast<const T*>(_entities.Find(entity, componentType<T>));
  }
  template <class T>
  bool Has(Entity entity) const {
    return _entities.Find(entity, componentType<T>) != nullptr;
  }
  // Replaces an existing component. Null, without changes, when the entity doesn't exist.
  template <class T>
  T* Add(Entity entity, T value = {}) {
    return static_cast<T*>(_entities.Add(entity, componentType<T>, &value));
  }
  template <class T>
  void Remove(Entity entity) {
    _entities.Remove(entity, componentType<T>);
  }

  // A component that exists once in a world. Null when there is none; null, with an error in the log, for several.
  template <class T>
  T* Single() {
    return static_cast<T*>(FindSingle(componentType<T>));
  }
  // Replaces the component, or makes an entity for it.
  template <class T>
  T& SetSingle(T value) {
    return *static_cast<T*>(PutSingle(componentType<T>, &value));
  }

  QueryBuilder NewQuery() { return QueryBuilder(*this); }
  EntityStore& Entities() { return _entities; }

  // The buffer that is played at that point. It stays the same as long as the world.
  CommandBuffer& Commands(Point point);

  // --- Systems. SystemRegistry.h has the systems of new worlds; these functions add and remove others.

  // Runs OnCreate. The system only runs in frames after it was added to a group (SystemGroup::Append).
  template <class T>
  T& Add(std::unique_ptr<T> system) {
    T& added = *system;
    AddSystem(std::move(system), &T::Place);
    return added;
  }
  template <class T>
  T& GetOrCreate() {
    T* found = Find<T>();
    return found ? *found : Add(std::make_unique<T>());
  }
  // The system of exactly that class; null when there is none.
  template <class T>
  T* Find() const {
    return static_cast<T*>(FindSystem(T::StaticType()));
  }
  // Runs OnStop and OnDestroy. A system may destroy itself.
  void Destroy(System& system);
  // Visits all systems and groups in the order in which they run, then those without a group.
  void EachSystem(FunctionRef<void(System&)> visit);
  // Gives services to every enabled system that is an IInjectable.
  void Inject(Scope& scope);

  SystemGroup& Initialization();
  SystemGroup& Simulation();
  SystemGroup& Presentation();  // only on full clients

  // --- Time.

  // Runs one frame. Called by the owner of the worlds, and by tests. Steps longer than MaxDelta are shortened.
  void Update(double seconds);
  float MaxDelta() const { return _maxDelta; }
  void SetMaxDelta(float seconds) { _maxDelta = seconds; }

  const WorldTime& Time() const { return _times.back(); }
  // Sets the value of Time until PopTime.
  void PushTime(const WorldTime& time) { _times.push_back(time); }
  void PopTime() { _times.pop_back(); }

  // The current tick of a server, starting with 1; 0 in other worlds. Use Net for the tick of a client.
  uint32_t Tick() const { return _tick; }

  // --- Extensions by other libraries. Access to a missing one is an error.

  engine::Physics& Physics() const;
  void SetPhysics(std::shared_ptr<engine::Physics> physics) { _physics = std::move(physics); }
  engine::Net& Net() const;
  void SetNet(std::shared_ptr<engine::Net> net) { _net = std::move(net); }
  // See Transforms.h; null in worlds without scenes.
  const IFollowedPoses* FollowedPoses() const { return _followedPoses.get(); }
  void SetFollowedPoses(std::shared_ptr<const IFollowedPoses> poses) { _followedPoses = std::move(poses); }

  // Destroys the world: first the systems in reverse order, then the components. During an update of the world, waits
  // for the end of the update.
  void Dispose();

 private:
  friend class CommandBuffer;
  friend class System;
  friend class Worlds;
  friend void Each(const EntityQuery&, FunctionRef<void(Entity)>);

  World(std::string name, uint32_t number, WorldKind kind, const SystemRegistry& registry);
  ~World();

  // Makes a reserved entity a copy of `source`.
  void CopyTo(Entity reserved, Entity source);
  // The query for all entities with that component.
  const EntityQuery& QueryFor(const ComponentType& type);
  void* FindSingle(const ComponentType& type);
  void* PutSingle(const ComponentType& type, void* value);
  void AddSystem(std::unique_ptr<System> system, void (*place)(SystemPlace&));
  System* FindSystem(const TypeInfo& type) const;
  int TakeDueTicks(double step);
  void PlayTicks(int count);
  void LogStepFailure(Entity entity, const std::exception_ptr& exception);

  std::string _name;
  uint32_t _number;
  WorldKind _kind;
  float _maxDelta = 0.1f;
  EntityStore _entities;
  std::vector<Entity> _walks;         // the lists of all running calls of Each, one after the other
  std::vector<EntityQuery> _queries;  // by the number of the component type
  std::vector<std::pair<Entity, Entity>> _copies;
  std::vector<WorldTime> _times;
  std::shared_ptr<engine::Physics> _physics;
  std::shared_ptr<engine::Net> _net;
  std::shared_ptr<const IFollowedPoses> _followedPoses;
  std::unique_ptr<WorldSystems> _systems;
  System* _running = nullptr;
  int64_t _quietUntil = 0;  // until this time, no further failures outside of systems are logged
  uint32_t _tick = 0;
  double _owed = 0;    // seconds for which no tick has run yet
  double _waited = 0;  // seconds since the groups of frames have last run
  bool _isUpdating = false;
  bool _isEnding = false;
};

}  // namespace engine
