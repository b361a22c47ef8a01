#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/entity/System.h"
#include "engine/physics/CollisionWorld.h"
#include "engine/physics/DynamicsSolver.h"
#include "engine/physics/PhysicsHistory.h"

// The fixed step: BuildPhysicsSystem, StepPhysicsSystem and ExportPhysicsSystem run in the fixed-step group. Systems
// before them use the world of the previous step, systems after them the events of this step.
namespace engine {

class QueryList;
class SystemGroup;
class SystemRegistry;

// Singleton; without it, the defaults below apply.
struct PhysicsStepSettings {
  Vec3 gravity{0, -9.81f, 0};
  int32_t solverIterations = 4;
  bool refreshAfterStep = false;  // queries see the bodies after the step, not those before it
  bool multiThreaded = false;     // has no effect
};

// The physics of a world. Use it through world.Physics().
class Physics {
 public:
  // `group` has the systems of the step.
  Physics(World& world, const SystemGroup& group);

  // The bodies at the last build. Doesn't change until the next one; empty while the fixed-step group is disabled.
  const CollisionWorld& Collisions() const;
  // The events of the last step, in the order of the bodies.
  std::span<const CollisionEvent> CollisionEvents() const { return _solver.Events(); }
  // Not ready while the world has no LagCompensation.
  const PhysicsHistory& History() const { return _history; }

  // Stores the current bodies for a tick. For the replication layer: called before anything moves in that tick, and
  // when a connection gets its network id.
  void Store(uint32_t tick);

  // The three parts of a step.
  void Build();
  void Step();
  void Export();

 private:
  struct StillBody {
    Entity entity;
    const Collider* collider;
    Pose pose;
  };
  // A still body that isn't at rest.
  struct ChangeableBody {
    Entity entity;
    int place;  // in _stillNow; -1 without a collider
  };

  void BuildMoving();
  void BuildStill();
  bool AreChangeableBodiesUnchanged() const;
  void FindJoints();
  void Write(Entity entity, const Pose& pose, const Velocity& velocity);

  World& _world;
  const SystemGroup& _group;
  EntityQuery _movingBodies, _jointEntities;
  QueryList& _stillBodies;       // without a velocity
  QueryList& _restingBodies;     // with a velocity
  QueryList& _changeableBodies;  // those of _stillBodies that aren't at rest
  CollisionWorld _collisions;
  PhysicsHistory _history{1};
  DynamicsSolver _solver;
  std::vector<StillBody> _stillNow;
  // As of the last comparison of all still bodies.
  std::vector<ChangeableBody> _changeable;
  uint64_t _stillChanges = 0;                       // the changes of the three lists
  std::vector<DynamicsSolver::Handling> _handling;  // for the moving bodies
  std::vector<DynamicsSolver::PlacedJoint> _joints;
};

class BuildPhysicsSystem final : public System {
 public:
  ENGINE_TYPE(BuildPhysicsSystem)
  static void Place(SystemPlace& p) { p.In("FixedStepGroup"); }

 private:
  void OnCreate() override;
  void OnUpdate() override;
};
class StepPhysicsSystem final : public System {
 public:
  ENGINE_TYPE(StepPhysicsSystem)
  static void Place(SystemPlace& p) { p.In("FixedStepGroup").After("BuildPhysicsSystem"); }

 private:
  void OnUpdate() override;
};
class ExportPhysicsSystem final : public System {
 public:
  ENGINE_TYPE(ExportPhysicsSystem)
  static void Place(SystemPlace& p) { p.In("FixedStepGroup").After("StepPhysicsSystem"); }

 private:
  void OnUpdate() override;
};

void RegisterPhysicsSystems(SystemRegistry& r);

}  // namespace engine
