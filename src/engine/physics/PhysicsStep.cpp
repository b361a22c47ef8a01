/*
 * Runs the physics of a fixed step in three parts: Build copies colliders, poses and velocities
 * from the entities into the collision world, Step hands that world to the solver, and Export
 * writes the results back to the entities. Moving bodies are copied anew in each build, while the
 * set of still bodies is replaced only when a comparison finds a difference. The parts depend on
 * their order, because the solver names bodies by their index in the world that Build made. The
 * systems at the end only forward to these parts.
 */
#include "engine/physics/PhysicsStep.h"

#include <algorithm>

#include "engine/entity/AtRest.h"
#include "engine/entity/QueryList.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/physics/RateManager.h"
#include "engine/types/TypeBuilder.h"

namespace engine {
namespace {

// Returns whether a body that doesn't move was built from these values. Its mass doesn't count.
bool IsSame(const CollisionBody& built, Entity entity, const Collider& collider, const Pose& pose) {
  return built.entity == entity && built.pose == pose && built.shape == collider.Shape() &&
         built.filter == collider.Filter() && built.material == collider.Material();
}

QueryList& ListOf(World& world, QueryTerms terms) {
  terms.none.insert(terms.none.end(), {&componentType<Disabled>, &componentType<IsTemplate>});
  return world.Entities().Query(std::move(terms));
}

// Returns the pose as BodySet stores it, with a rotation that is normalized once: a second time can change its last
// digit.
Pose StillPose(const World& world, Entity entity) {
  const Pose pose = PoseOf(world, entity);
  return {pose.position, Normalize(pose.rotation)};
}

}  // namespace

Physics::Physics(World& world, const SystemGroup& group)
    : _world(world),
      _group(group),
      _movingBodies(world.NewQuery().All<Collider, InPhysics, Velocity>().None<AtRest>()),
      _jointEntities(world.NewQuery().All<Joint, InPhysics>()),
      _stillBodies(ListOf(
          world, {.all = {&componentType<Collider>, &componentType<InPhysics>}, .none = {&componentType<Velocity>}})),
      _restingBodies(ListOf(world, {.all = {&componentType<Collider>, &componentType<InPhysics>,
                                            &componentType<Velocity>, &componentType<AtRest>}})),
      _changeableBodies(ListOf(world, {.all = {&componentType<Collider>, &componentType<InPhysics>},
                                       .none = {&componentType<Velocity>, &componentType<AtRest>}})) {}

const CollisionWorld& Physics::Collisions() const {
  static const CollisionWorld nothing;
  return _group.IsEnabled() ? _collisions : nothing;
}

void Physics::Store(uint32_t tick) {
  const LagCompensation* settings = _world.Single<LagCompensation>();
  if (!settings) {
    // Dropping the filled history frees its worlds and makes IsReady false. The size is read only
    // while nothing is stored, so a new setting has no effect until the singleton was missing
    // during a call.
    if (_history.IsReady()) _history = PhysicsHistory(1);
    return;
  }
  if (!_history.IsReady()) _history = PhysicsHistory(PhysicsHistory::SizeFor(*settings, _world.IsServer()));
  _history.Store(tick, Collisions());
}

void Physics::Build() {
  BuildMoving();
  BuildStill();
}

void Physics::BuildMoving() {
  BodySet& bodies = _collisions.Moving();
  bodies.Begin();
  // Each Add below is paired with one entry here, after the same early return for an empty
  // collider, so entry i belongs to the i-th body added.
  _handling.clear();
  Each(_movingBodies, [&](Entity entity) {
    const Collider& collider = *_world.Get<Collider>(entity);
    if (!collider) return;
    const Mass* mass = _world.Get<Mass>(entity);
    bodies.Add(entity, collider, PoseOf(_world, entity), *_world.Get<Velocity>(entity), mass ? *mass : Mass());
    const GravityFactor* gravity = _world.Get<GravityFactor>(entity);
    const Damping* damping = _world.Get<Damping>(entity);
    _handling.push_back({gravity ? gravity->value : 1, damping ? *damping : Damping()});
  });
  bodies.Finish();
}

// Finds edits made in place, which don't show as an entity coming or going: another pose, shape,
// filter or material. Call it only when the lists' changes are as before, since it dereferences
// the colliders of remembered entities without a check. Bodies at rest aren't compared, which
// keeps them cheap; an edit to one waits for the next full comparison.
bool Physics::AreChangeableBodiesUnchanged() const {
  const std::span<const CollisionBody> built = _collisions.Still().Bodies();
  return std::ranges::all_of(_changeable, [&](const ChangeableBody& body) {
    const Collider& collider = *_world.Get<Collider>(body.entity);
    if (body.place < 0) return !collider;
    return collider &&
           IsSame(built[static_cast<size_t>(body.place)], body.entity, collider, StillPose(_world, body.entity));
  });
}

// Builds the set of bodies that don't move. Quick while nothing has come, gone, come to rest or been woken, however
// many bodies are at rest.
void Physics::BuildStill() {
  // The third list is needed for a body without a velocity that gets or loses AtRest: it stays in
  // _stillBodies and never was in _restingBodies.
  const uint64_t changes = _stillBodies.Changes() + _restingBodies.Changes() + _changeableBodies.Changes();
  if (changes == _stillChanges && AreChangeableBodiesUnchanged()) return;
  _stillChanges = changes;
  _changeable.clear();
  _stillNow.clear();
  const std::span<const CollisionBody> built = _collisions.Still().Bodies();
  bool isSame = true;
  for (QueryList* list : {&_stillBodies, &_restingBodies})
    Each(EntityQuery(_world, *list), [&](Entity entity) {
      const Collider& collider = *_world.Get<Collider>(entity);
      const size_t index = _stillNow.size();
      if (!_world.Has<AtRest>(entity)) _changeable.push_back({entity, collider ? static_cast<int>(index) : -1});
      if (!collider) return;
      // Compares by place, so another order counts as a difference, too. If A, B and C were built
      // and A is gone, B is compared with A and the set is made anew.
      isSame = isSame && index < built.size() && IsSame(built[index], entity, collider, StillPose(_world, entity));
      // Takes the pose as it is, not StillPose, because Add normalizes the rotation itself. The
      // collider pointer is used only further down in this call.
      _stillNow.push_back({entity, &collider, PoseOf(_world, entity)});
    });
  // The sizes show bodies missing at the end: if only A and B are left of A, B and C, isSame is
  // still true.
  if (isSame && _stillNow.size() == built.size()) return;

  // Makes a new set instead of refilling the old one, which the worlds in the history may still
  // share.
  auto bodies = std::make_shared<BodySet>();
  bodies->Begin();
  for (const StillBody& body : _stillNow) bodies->Add(body.entity, *body.collider, body.pose);
  bodies->Finish();
  _collisions.SetStill(std::move(bodies));
}

void Physics::FindJoints() {
  _joints.clear();
  Each(_jointEntities, [&](Entity entity) { _joints.push_back({entity, *_world.Get<Joint>(entity)}); });
}

void Physics::Step() {
  const PhysicsStepSettings* custom = _world.Single<PhysicsStepSettings>();
  const PhysicsStepSettings settings = custom ? *custom : PhysicsStepSettings();
  FindJoints();
  // The rate manager has pushed the time of the step, so delta is the fixed interval and not the
  // frame's time.
  _solver.Step(_collisions, _handling, _joints, settings.gravity, settings.solverIterations, _world.Time().delta);
}

void Physics::Export() {
  // Bodies that aren't dynamic just follow their velocity; the solver's results come after them.
  // Both loops read the bodies as built before the step, so the rebuild has to stay last: it
  // replaces what moved.index refers to. Still bodies need no rebuild, as nothing here moves them.
  for (const CollisionBody& body : _collisions.Moving().Bodies())
    if (!body.IsDynamic())
      Write(body.entity, Advance(body.pose, body.mass, body.velocity, _world.Time().delta), body.velocity);
  for (const DynamicsSolver::MovedBody& moved : _solver.Moved())
    Write(_collisions.Body(moved.index).entity, moved.pose, moved.velocity);
  const PhysicsStepSettings* settings = _world.Single<PhysicsStepSettings>();
  if (settings && settings->refreshAfterStep) BuildMoving();
}

// Writes pose and velocity back to an entity, unless a parent or a scene object places it.
void Physics::Write(Entity entity, const Pose& pose, const Velocity& velocity) {
  // Only receives the result of Find, whose return value is what counts. An entity that is placed
  // by something else keeps its velocity as well.
  Pose followed;
  if (_world.Has<Parent>(entity) || (_world.FollowedPoses() && _world.FollowedPoses()->Find(entity, followed))) return;
  if (Position* position = _world.Get<Position>(entity)) position->value = pose.position;
  if (Rotation* rotation = _world.Get<Rotation>(entity)) rotation->value = pose.rotation;
  if (Velocity* own = _world.Get<Velocity>(entity)) *own = velocity;
}

void BuildPhysicsSystem::OnCreate() {
  World& world = GetWorld();
  FixedStepGroup& group = world.GetOrCreate<FixedStepGroup>();
  // A group that already has a manager keeps it, and with it its own step length.
  if (!group.RateManager()) group.SetRateManager(std::make_unique<FixedRateManager>());
  world.SetPhysics(std::make_shared<Physics>(world, group));
}

void BuildPhysicsSystem::OnUpdate() {
  GetWorld().Physics().Build();
}
void StepPhysicsSystem::OnUpdate() {
  GetWorld().Physics().Step();
}
void ExportPhysicsSystem::OnUpdate() {
  GetWorld().Physics().Export();
}

void BuildPhysicsSystem::Describe(TypeBuilder<BuildPhysicsSystem>& t) {
  t.Base<System>();
}
void StepPhysicsSystem::Describe(TypeBuilder<StepPhysicsSystem>& t) {
  t.Base<System>();
}
void ExportPhysicsSystem::Describe(TypeBuilder<ExportPhysicsSystem>& t) {
  t.Base<System>();
}

void RegisterPhysicsSystems(SystemRegistry& r) {
  r.Add<BuildPhysicsSystem, StepPhysicsSystem, ExportPhysicsSystem>();
}

}  // namespace engine
