#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/entity/Query.h"
#include "engine/entity/WorldKind.h"
#include "engine/types/TypeInfo.h"

namespace engine {

class Scope;
class SystemGroup;
class World;

// The place of a system in the frame. Groups and other systems are given by class name, so that no headers are needed.
//
//   static void Place(engine::SystemPlace& p) {
//     p.In("InteractionSystemGroup").Before("DoorRotatingSystem").On(engine::WorldKind::Server).Requires<GameTime>();
//   }
//
// A class without this function uses that of its base.
class SystemPlace {
 public:
  // Sets the group; the default is the simulation group.
  SystemPlace& In(std::string_view group) {
    _group = group;
    return *this;
  }
  // Sort the members of a group; otherwise the order of addition applies. The name of a system inside another member
  // counts for that member; a name that isn't in this group is ignored. The name of a base class includes all derived
  // classes.
  SystemPlace& Before(std::string_view other) {
    _before.push_back(other);
    return *this;
  }
  SystemPlace& After(std::string_view other) {
    _after.push_back(other);
    return *this;
  }
  // The system runs before, or after, all members without such a setting.
  SystemPlace& First() {
    _rank = Rank::First;
    return *this;
  }
  SystemPlace& Last() {
    _rank = Rank::Last;
    return *this;
  }
  // Without other rules, the system runs after the others, whenever they were added.
  SystemPlace& Yields() {
    _yields = true;
    return *this;
  }

  // Sets the kinds of worlds with the system; by default all. Thin clients have those of clients, without presentation.
  template <class... Kind>
  SystemPlace& On(Kind... kinds) {
    _kinds = (kinds | ...);
    return *this;
  }
  // Worlds don't make the system automatically.
  SystemPlace& ByHand() {
    _isByHand = true;
    return *this;
  }

  // The system is stopped while no entity has one of these components.
  template <class... T>
  SystemPlace& Requires() {
    (_required.push_back(&componentType<T>), ...);
    return *this;
  }
  // The system is stopped until it gets its services by Inject.
  SystemPlace& NeedsServices() {
    _needsServices = true;
    return *this;
  }

 private:
  friend class System;
  friend class SystemChoice;
  friend class SystemOrder;
  friend class WorldSystems;
  enum class Rank : uint8_t { First, Middle, Last };

  bool IsOn(WorldKind kind) const;

  std::string_view _group = "SimulationGroup";
  std::vector<std::string_view> _before, _after;
  std::vector<const ComponentType*> _required;
  WorldKind _kinds{};  // none: all kinds
  Rank _rank = Rank::Middle;
  bool _yields = false;
  bool _isByHand = false;
  bool _needsServices = false;
};

// Code that works on the entities of a world, once in each run of its group. An exception in a function is logged with
// the world and the system, and the next system runs.
class System {
 public:
  ENGINE_TYPE(System)
  static void Place(SystemPlace&) {}

  System() = default;
  System(const System&) = delete;
  System& operator=(const System&) = delete;
  virtual ~System() = default;

  World& GetWorld() const { return *_world; }  // available from OnCreate on
  SystemGroup* Group() const { return _group; }

  // A disabled system keeps its place in the group.
  void SetEnabled(bool on) { _isEnabled = on; }
  bool IsEnabled() const { return _isEnabled; }

  // Runs the system once if it is enabled and its conditions are met. Groups call it; other calls are extra runs.
  void Update();
  // Gives an IInjectable system its services; does nothing for others.
  void Inject(Scope& scope);

  // The start and end of the last update, in nanoseconds of Clock.h, if SetMeasured is on; 0 before the first update.
  void SetMeasured(bool on) { _isMeasured = on; }
  int64_t LastStart() const { return _lastStart; }
  int64_t LastEnd() const { return _lastEnd; }
  void ResetMeasure() { _lastStart = _lastEnd = 0; }

 protected:
  virtual void OnCreate() {}  // the system was added to a world; other systems added with it exist, too
  virtual void OnStart() {}   // called before the first update after a stop
  virtual void OnUpdate() {}
  virtual void OnStop() {}  // the system was stopped, or is destroyed while running
  virtual void OnDestroy() {}

  QueryBuilder NewQuery() const;
  // Stops the system while the query finds nothing.
  void RunWhile(const EntityQuery& query) { _conditions.push_back(query); }

 private:
  friend class SystemGroup;
  friend class SystemOrder;
  friend class WorldSystems;
  friend class World;

  virtual void RunUpdate() { OnUpdate(); }
  virtual void RunStop() { OnStop(); }
  void Join(World& world);
  void Create();
  void Stop();
  void Destroy();
  bool CanRun() const;
  void Guard(void (System::*hook)());

  World* _world = nullptr;
  SystemGroup* _group = nullptr;
  SystemPlace _place;
  std::vector<EntityQuery> _conditions;
  int64_t _lastStart = 0;
  int64_t _lastEnd = 0;
  bool _isEnabled = true;
  bool _isRunning = false;  // true between OnStart and OnStop
  bool _isMeasured = false;
  bool _hasServices = false;
  int64_t _quietUntil = 0;  // until this time, no further failures of Each are logged
};

}  // namespace engine
