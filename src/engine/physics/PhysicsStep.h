#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/entity/System.h"
#include "engine/physics/CollisionWorld.h"
#include "engine/physics/DynamicsSolver.h"
#include "engine/physics/PhysicsHistory.h"

// The fixed step: BuildPhysicsSystem, StepPhysicsSystem and ExportPhysicsSystem run in the fixed-step group. Members
// before the first one read the world of the step before, members after the last one the events of this step.
namespace engine {

class SystemGroup;
class SystemRegistry;

// Singleton; without it the step takes these values.
struct PhysicsStepSettings {
  Vec3 gravity{0, -9.81f, 0};
  int32_t solverIterations = 4;
  bool refreshAfterStep = false;  // questions see the bodies where the step has left them, not where it began
  bool multiThreaded = false;     // accepted, without effect
};

// The physics of a world: world.Physics().
class Physics {
 public:
  // `group` is the one whose members make the steps.
  Physics(World& world, const SystemGroup& group);

  // The bodies at the last build. It stays the same until the next one, and has none while the fixed-step group is off.
  const CollisionWorld& Collisions() const;
  // Of the last step, in order of the bodies.
  std::span<const CollisionEvent> CollisionEvents() const { return _solver.Events(); }
  // Not ready while the world has no LagCompensation.
  const PhysicsHistory& History() const { return _history; }

  // Keeps the present bodies as those of a tick. For the replication layer, before anything moves in that tick, and
  // once a connection has its network id.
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

  void BuildMoving();
  void BuildStill();
  void FindJoints();
  void Write(Entity entity, const Pose& pose, const Velocity& velocity);

  World& _world;
  const SystemGroup& _group;
  EntityQuery _movingBodies, _stillBodies, _jointEntities;
  CollisionWorld _collisions;
  PhysicsHistory _history{1};
  DynamicsSolver _solver;
  std::vector<StillBody> _stillNow;
  std::vector<DynamicsSolver::Handling> _handling;  // of the moving bodies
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
