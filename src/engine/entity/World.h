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

// Tags of entities that queries pass over and physics leaves out. A template is only there to be copied.
struct Disabled {};
struct IsTemplate {};

// The points of the frame at which recorded changes are made; parts of the game add their own (CommandPoint.h).
enum class Point : uint8_t {
  BeginInitialization,
  EndInitialization,
  BeginSimulation,
  EndSimulation,
  EndFixedStep,
  BeginPresentation,  // full clients only
};

struct WorldTime {
  double elapsed = 0;  // seconds since the world began
  float delta = 0;     // of the update, tick or part of a tick that runs
};

// A set of entities with their components, and the systems that work on them. Worlds.h makes and updates them. Main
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

  // --- Entities and components. All of this acts at once. A component stays in place until it is removed, whatever
  // happens to others.

  Entity Create() { return _entities.Create(); }
  template <class... T>
  requires(sizeof...(T) > 0) Entity Create(T... components) {
    const Entity entity = Create();
    (Add(entity, std::move(components)), ...);
    return entity;
  }
  // A copy of the entity and of those linked to it (LinkedEntities.h); references among them name the copies. Copies of
  // templates are no templates. Null for a dead source.
  Entity Instantiate(Entity source);
  // With those linked to it. Cleanup components stay, with nothing else, until they are removed; Exists is false by
  // then.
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
  // Overwrites one that is there. Null, and nothing done, when the entity is dead.
  template <class T>
  T* Add(Entity entity, T value = {}) {
    return static_cast<T*>(_entities.Add(entity, componentType<T>, &value));
  }
  template <class T>
  void Remove(Entity entity) {
    _entities.Remove(entity, componentType<T>);
  }

  // The component of which a world has one. Null for none; null and an Error in the log for several.
  template <class T>
  T* Single() {
    return static_cast<T*>(FindSingle(componentType<T>));
  }
  // Replaces it, or makes an entity for it.
  template <class T>
  T& SetSingle(T value) {
    return *static_cast<T*>(PutSingle(componentType<T>, &value));
  }

  QueryBuilder NewQuery() { return QueryBuilder(*this); }
  EntityStore& Entities() { return _entities; }

  // The buffer that is played at that point. It is the same one for the whole life of the world.
  CommandBuffer& Commands(Point point);

  // --- Systems. SystemRegistry.h tells which ones a world starts with; these functions add and end others by hand.

  // Runs OnCreate. The system has no turn in the frame until a group gets it (SystemGroup::Append).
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
  // The system of exactly that class, null when there is none.
  template <class T>
  T* Find() const {
    return static_cast<T*>(FindSystem(T::StaticType()));
  }
  // Runs OnStop and OnDestroy. A system may end itself.
  void Destroy(System& system);
  // All systems and groups in the order in which they run, then those without a group.
  void EachSystem(FunctionRef<void(System&)> visit);
  // Gives services to every enabled system that is an IInjectable.
  void Inject(Scope& scope);

  SystemGroup& Initialization();
  SystemGroup& Simulation();
  SystemGroup& Presentation();  // full clients only

  // --- Time.

  // One frame. The worlds' host calls it, and tests. Longer steps than MaxDelta are cut.
  void Update(double seconds);
  float MaxDelta() const { return _maxDelta; }
  void SetMaxDelta(float seconds) { _maxDelta = seconds; }

  const WorldTime& Time() const { return _times.back(); }
  // What Time answers until PopTime.
  void PushTime(const WorldTime& time) { _times.push_back(time); }
  void PopTime() { _times.pop_back(); }

  // The tick that a server plays, from 1 on; 0 elsewhere. Net answers for clients, too.
  uint32_t Tick() const { return _tick; }
  // Ticks that long frames owed and that were never played.
  uint64_t DroppedTicks() const { return _droppedTicks; }

  // --- What the layers below hang in. Asking for one that isn't there is an error.

  engine::Physics& Physics() const;
  void SetPhysics(std::shared_ptr<engine::Physics> physics) { _physics = std::move(physics); }
  engine::Net& Net() const;
  void SetNet(std::shared_ptr<engine::Net> net) { _net = std::move(net); }
  // See Transforms.h; null without scenes.
  const IFollowedPoses* FollowedPoses() const { return _followedPoses.get(); }
  void SetFollowedPoses(std::shared_ptr<const IFollowedPoses> poses) { _followedPoses = std::move(poses); }

  // Ends the world: systems stop and are destroyed in reverse order, then components. Called from its own update it
  // waits for the end of that.
  void Dispose();

 private:
  friend class CommandBuffer;
  friend class System;
  friend class Worlds;
  friend void Each(const EntityQuery&, FunctionRef<void(Entity)>);

  World(std::string name, uint32_t number, WorldKind kind, const SystemRegistry& registry);
  ~World();

  // Makes an entity that is only reserved a copy.
  void CopyTo(Entity reserved, Entity source);
  // Of all entities with that component.
  const EntityQuery& QueryFor(const ComponentType& type);
  void* FindSingle(const ComponentType& type);
  void* PutSingle(const ComponentType& type, void* value);
  void AddSystem(std::unique_ptr<System> system, void (*place)(SystemPlace&));
  System* FindSystem(const TypeInfo& type) const;
  void PlayDueTicks(double step);
  void LogStepFailure(Entity entity, const std::exception_ptr& exception);

  std::string _name;
  uint32_t _number;
  WorldKind _kind;
  float _maxDelta = 0.1f;
  EntityStore _entities;
  std::vector<Entity> _walks;         // the lists of the walks under way, one after the other
  std::vector<EntityQuery> _queries;  // by number of the component type
  std::vector<std::pair<Entity, Entity>> _copies;
  std::vector<WorldTime> _times;
  std::shared_ptr<engine::Physics> _physics;
  std::shared_ptr<engine::Net> _net;
  std::shared_ptr<const IFollowedPoses> _followedPoses;
  std::unique_ptr<WorldSystems> _systems;
  System* _running = nullptr;
  int64_t _quietUntil = 0;  // no failure outside of systems is logged before
  uint32_t _tick = 0;
  uint64_t _droppedTicks = 0;
  double _owed = 0;  // seconds that no tick has played yet
  bool _isUpdating = false;
  bool _isEnding = false;
};

}  // namespace engine
