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

// Where and when a system runs. Groups and other systems are given by class name, so that nobody needs their headers.
//
//   static void Place(engine::SystemPlace& p) {
//     p.In("InteractionSystemGroup").Before("DoorRotatingSystem").On(engine::WorldKind::Server).Requires<GameTime>();
//   }
//
// A class without such a function takes its base's.
class SystemPlace {
 public:
  // The group; without one it is the simulation group.
  SystemPlace& In(std::string_view group) {
    _group = group;
    return *this;
  }
  // Members of a group are sorted by these, ties in order of addition. A name that stands for something inside another
  // member counts for that member; one that isn't in this group at all is passed over. A base class's name stands for
  // all derived ones.
  SystemPlace& Before(std::string_view other) {
    _before.push_back(other);
    return *this;
  }
  SystemPlace& After(std::string_view other) {
    _after.push_back(other);
    return *this;
  }
  // Ahead of all that don't say so, or behind them.
  SystemPlace& First() {
    _rank = Rank::First;
    return *this;
  }
  SystemPlace& Last() {
    _rank = Rank::Last;
    return *this;
  }
  // In ties, others go first whenever they were added.
  SystemPlace& Yields() {
    _yields = true;
    return *this;
  }

  // By default it is in worlds of all kinds. Thin clients have what clients have, except for presentation.
  template <class... Kind>
  SystemPlace& On(Kind... kinds) {
    _kinds = static_cast<uint8_t>((static_cast<uint8_t>(kinds) | ...));
    return *this;
  }
  // Worlds don't make it themselves.
  SystemPlace& ByHand() {
    _isByHand = true;
    return *this;
  }

  // It is off while no entity has each of these.
  template <class... T>
  SystemPlace& Requires() {
    (_required.push_back(&componentType<T>), ...);
    return *this;
  }
  // It is off until it was injected.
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
  uint8_t _kinds = 0;  // 0: all
  Rank _rank = Rank::Middle;
  bool _yields = false;
  bool _isByHand = false;
  bool _needsServices = false;
};

// Code that works on the entities of a world, once in each run of its group. An exception in one of its functions is
// logged with world and system, and the next system runs.
class System {
 public:
  ENGINE_TYPE(System)
  static void Place(SystemPlace&) {}

  System() = default;
  System(const System&) = delete;
  System& operator=(const System&) = delete;
  virtual ~System() = default;

  World& GetWorld() const { return *_world; }  // from OnCreate on
  SystemGroup* Group() const { return _group; }

  // Off, it keeps its place.
  void SetEnabled(bool on) { _isEnabled = on; }
  bool IsEnabled() const { return _isEnabled; }

  // Runs it now if it is enabled and its conditions hold. Groups do that; by hand it gives one more run.
  void Update();
  // Gives an IInjectable its services; nothing for others.
  void Inject(Scope& scope);

  // The clock's nanoseconds (Clock.h) around the last update, kept only when measured; 0 before the first.
  void SetMeasured(bool on) { _isMeasured = on; }
  int64_t LastStart() const { return _lastStart; }
  int64_t LastEnd() const { return _lastEnd; }
  void ResetMeasure() { _lastStart = _lastEnd = 0; }

 protected:
  virtual void OnCreate() {}  // joined a world, whose other first systems are there, too
  virtual void OnStart() {}   // before the first update after being off
  virtual void OnUpdate() {}
  virtual void OnStop() {}  // went off, or ends while it is on
  virtual void OnDestroy() {}

  QueryBuilder NewQuery() const;
  // It is off while the query finds nothing.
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
  bool _isRunning = false;  // between OnStart and OnStop
  bool _isMeasured = false;
  bool _hasServices = false;
  int64_t _quietUntil = 0;  // no failed step of a walk is logged before
};

}  // namespace engine
