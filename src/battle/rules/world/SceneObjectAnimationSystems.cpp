/*
 * Keeps animated objects, and the bodies linked to them, where the start tick of their state puts
 * them. Initialization binds the companion's controller and creates the list of anchors. Before
 * prediction, marks on objects are passed on to their bodies; in each fixed step, the anchors are
 * sampled at its start and end, and marked bodies get the pose of the start and a velocity towards
 * the end. After prediction, the visual is posed for the current time. These systems share one
 * controller per object, so its pose is that of the latest call.
 */
#include "battle/rules/world/SceneObjectAnimationSystems.h"

#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/PhysicsBodyAnimation.h"
#include "battle/rules/world/SceneObjectAnimation.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/AtRest.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Matrix.h"
#include "engine/physics/Bodies.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;
using engine::WorldKind;
using AnchorStates = engine::DynamicList<SceneObjectAnchorState>;
using Link = SceneObjectAnimationControllerLink;

namespace {

core::ConfigVar* _enabled;

// Returns the seconds from the start of the object's state to the start of this tick.
float GetStateTime(const net::GameTime& time, const InteractiveObject& object) {
  // The ticks are unsigned: without the check, a state that begins in a later tick would give a
  // huge time instead of 0. For example, tick 130 with a start at 100 and an interval of 0.05
  // gives 1.5 seconds.
  const uint32_t started = object.StateStartedTick;
  return time.Tick < started ? 0 : static_cast<float>(time.Tick - started) * time.TickInterval;
}

}  // namespace

void SceneObjectUtils::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(
      _enabled, {"game.scene_object_animation_enable", "true", "Enables animation of physics bodies on scene"});
}
bool SceneObjectUtils::SceneObjectAnimationEnabled() {
  // RegisterConfigVars must have run before, since the pointer is null until then.
  return _enabled->BoolValue();
}

// --- Animated objects

void SceneObjectAnimationInitializationSystem::Describe(
    engine::TypeBuilder<SceneObjectAnimationInitializationSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void SceneObjectAnimationInitializationSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(WorldKind::Client, WorldKind::Server);
}
void SceneObjectAnimationInitializationSystem::InjectFrom(engine::Scope& scope) {
  // There may be no sound system in the scope; OnUpdate checks before it hands it on.
  _soundSystem = scope.TryGet<ISoundSystem>();
}

void SceneObjectAnimationInitializationSystem::OnCreate() {
  // The list of anchors marks an object as done. It is added even when it is empty, so that no
  // object is set up twice.
  _newObjects = NewQuery().All<SceneObject, HybridCompanionLink, Link>().None<AnchorStates>();
}

void SceneObjectAnimationInitializationSystem::OnUpdate() {
  if (!SceneObjectUtils::SceneObjectAnimationEnabled()) return;
  engine::World& world = GetWorld();
  Each(_newObjects, [&](Entity object) {
    const engine::SceneObject* companion = FindCompanion(world, object);
    auto* controller = companion ? companion->Find<SceneObjectAnimationController>() : nullptr;
    // Without a companion or controller nothing is added, so the object is tried again at the next
    // update.
    if (!controller) return;
    auto* sounds = companion->Find<TrackableSoundEventsPlayer>();
    if (sounds && _soundSystem) sounds->SetSoundSystem(*_soundSystem);
    Link& link = *world.Get<Link>(object);
    // From here on, the other systems pose the companion and not the object named in the map.
    link.Controller = controller;
    // Servers pose the companion too, for the sake of the bodies, but show no effects.
    controller->SetVisualFxEnabled(world.IsClient());
    controller->SetCurrentState(link.InitialStateId);

    AnchorStates anchors;
    for (const auto& anchor : controller->Anchors()) {
      const engine::Pose pose = controller->GetPositionAndRotation(anchor.AnchorId);
      // Prev and Next start equal, so an anchor describes no motion until it is first updated.
      anchors.Add({anchor.AnchorId, pose.position, pose.rotation, pose.position, pose.rotation});
    }
    Commands().Add(object, std::move(anchors));
    // The entities rest: only the visual moves, and the bodies that SceneObjectMotionEnableSystem wakes.
    Commands().Add(object, engine::AtRest());
    // Linked entities don't inherit the rest of the object, so each gets a component of its own.
    if (const auto* parts = world.Get<engine::LinkedEntities>(object))
      for (const engine::LinkedEntity& part : *parts) Commands().Add(part.value, engine::AtRest());
  });
}

void SceneObjectAnimationUpdateSystem::Describe(engine::TypeBuilder<SceneObjectAnimationUpdateSystem>& t) {
  t.Base<engine::System>();
}
void SceneObjectAnimationUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(WorldKind::Client, WorldKind::Server).Requires<net::GlobalGameTime>();
}

void SceneObjectAnimationUpdateSystem::OnCreate() {
  // Objects with AnimatorExclude are left out, which is why UpdateAnchors sets the state for them
  // itself.
  _objects = NewQuery().All<InteractiveObject, Link>().None<AnimatorExclude>();
}

void SceneObjectAnimationUpdateSystem::OnUpdate() {
  if (!SceneObjectUtils::SceneObjectAnimationEnabled()) return;
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  Each(_objects, [&](Entity entity) {
    const InteractiveObject& object = *world.Get<InteractiveObject>(entity);
    Link& link = *world.Get<Link>(entity);
    // State 0 means none, so the companion keeps the pose that it has.
    if (object.CurrentStateId == 0 || !link.Controller) return;
    // The state must come first, because the time counts within its clip. GetStateTime ends at the
    // start of the tick, and PredictedTickDuration is added to it. With a modifier of 2, 1.5 and
    // 0.02 seconds give a clip time of 3.04. A changed StateSyncTick forces the time, so that the
    // controller also accepts an earlier one as its latest.
    link.Controller->SetCurrentState(object.CurrentStateId);
    link.Controller->SetCurrentTime(link.SpeedModifier * (GetStateTime(time, object) + time.PredictedTickDuration),
                                    link.LastSyncTick != object.StateSyncTick);
    link.LastSyncTick = object.StateSyncTick;
  });
}

// --- Animated bodies

void SceneObjectMotionEnableSystem::Describe(engine::TypeBuilder<SceneObjectMotionEnableSystem>& t) {
  t.Base<engine::System>();
}
void SceneObjectMotionEnableSystem::Place(engine::SystemPlace& p) {
  p.In("BeforePredictionSystemGroup").On(WorldKind::Client, WorldKind::Server);
}

void SceneObjectMotionEnableSystem::OnCreate() {
  // Bodies that already have a mark are left out, so they are not marked again while they move.
  _stillBodies =
      NewQuery().All<PhysicsBodyAnimationSource, PhysicsBodyAnimation>().None<MotionUpdateEnabled, MotionUpdateOnce>();
  _moving = NewQuery().Any<MotionUpdateEnabled, MotionUpdateOnce>();
}

void SceneObjectMotionEnableSystem::OnUpdate() {
  // In a map where nothing moves, this spares the look at every still body.
  if (_moving.IsEmpty()) return;
  engine::World& world = GetWorld();
  Each(_stillBodies, [&](Entity body) {
    const Entity object = world.Get<PhysicsBodyAnimationSource>(body)->SceneObjectEntity;
    // When the object has both marks, the lasting one wins.
    if (world.Has<MotionUpdateEnabled>(object)) {
      Commands().Add(body, MotionUpdateEnabled());
    } else if (world.Has<MotionUpdateOnce>(object)) {
      Commands().Add(body, MotionUpdateOnce());
    } else {
      return;
    }
    // A resting body has to be woken to follow; UpdateBody puts it to rest again when its object
    // no longer moves.
    Commands().Remove<engine::AtRest>(body);
  });
}

void SceneObjectMotionUpdateSystem::Describe(engine::TypeBuilder<SceneObjectMotionUpdateSystem>& t) {
  t.Base<engine::System>();
}
void SceneObjectMotionUpdateSystem::Place(engine::SystemPlace& p) {
  // Physics must be built from the poses and velocities of this step, so they are written before
  // it.
  p.In("FixedStepGroup").Before("BuildPhysicsSystem").On(WorldKind::Client, WorldKind::Server);
  p.Requires<net::GlobalGameTime>();
}

void SceneObjectMotionUpdateSystem::OnCreate() {
  _movingObjects = NewQuery().All<InteractiveObject, Link, AnchorStates>().Any<MotionUpdateOnce, MotionUpdateEnabled>();
  _movingBodies = NewQuery()
                      .All<engine::Mass, PhysicsBodyAnimation, PhysicsBodyAnimationSource, engine::Position>()
                      .All<engine::Rotation, engine::WorldMatrix, engine::Velocity>()
                      .Any<MotionUpdateOnce, MotionUpdateEnabled>();
}

void SceneObjectMotionUpdateSystem::OnUpdate() {
  if (!SceneObjectUtils::SceneObjectAnimationEnabled()) return;
  // Anchors come first: they are written in place, not through commands, and UpdateBody reads them
  // in the same step.
  Each(_movingObjects, [this](Entity object) { UpdateAnchors(object); });
  Each(_movingBodies, [this](Entity body) { UpdateBody(body); });
}

void SceneObjectMotionUpdateSystem::UpdateAnchors(Entity entity) {
  engine::World& world = GetWorld();
  // Removed through the command buffer, so the mark still holds while this step is worked out.
  if (world.Has<MotionUpdateOnce>(entity)) Commands().Remove<MotionUpdateOnce>(entity);
  const Link& link = *world.Get<Link>(entity);
  SceneObjectAnimationController* controller = link.Controller.Get();
  if (!controller) return;
  const InteractiveObject& object = *world.Get<InteractiveObject>(entity);
  const float seconds = GetStateTime(world.Single<net::GlobalGameTime>()->Time, object);
  // SceneObjectAnimationUpdateSystem skips these objects, so without this they would be sampled in
  // an old state, or in none.
  if (world.Has<AnimatorExclude>(entity)) controller->SetCurrentState(object.CurrentStateId);

  AnchorStates& anchors = *world.Get<AnchorStates>(entity);
  // Samples the start of the step. Unforced, so going back from a later time that was already
  // shown doesn't raise its events again.
  controller->SetCurrentTime(link.SpeedModifier * seconds, false);
  for (SceneObjectAnchorState& anchor : anchors) {
    const engine::Pose pose = controller->GetPositionAndRotation(anchor.AnchorId);
    anchor.PrevPosition = pose.position;
    anchor.PrevRotation = pose.rotation;
  }
  // Samples the end of the step. With a state time of 1.5, a step of 0.05 and a modifier of 2, the
  // clip times are 3.0 and 3.1. The poses of the first sample must be stored before this call,
  // which moves the anchors on.
  controller->SetCurrentTime(link.SpeedModifier * (seconds + world.Time().delta), false);
  for (SceneObjectAnchorState& anchor : anchors) {
    const engine::Pose pose = controller->GetPositionAndRotation(anchor.AnchorId);
    anchor.NextPosition = pose.position;
    anchor.NextRotation = pose.rotation;
  }
}

void SceneObjectMotionUpdateSystem::UpdateBody(Entity body) {
  engine::World& world = GetWorld();
  if (world.Has<MotionUpdateOnce>(body)) Commands().Remove<MotionUpdateOnce>(body);
  auto& velocity = *world.Get<engine::Velocity>(body);
  const Entity object = world.Get<PhysicsBodyAnimationSource>(body)->SceneObjectEntity;
  const auto* anchors = world.Get<AnchorStates>(object);
  // With no anchors to follow, the body stops where it is instead of drifting on with its last
  // velocity.
  if (!anchors) {
    velocity = {};
    return;
  }
  // The object decides, not the body: once the object has lost its mark, the body gives up its
  // own.
  const bool isMoving = world.Has<MotionUpdateEnabled>(object);
  if (!isMoving && world.Has<MotionUpdateEnabled>(body)) Commands().Remove<MotionUpdateEnabled>(body);
  const auto* anchor = SceneObjectAnchorState::Find(*anchors, world.Get<PhysicsBodyAnimation>(body)->AnchorId);
  if (!anchor) return;
  const engine::Pose from{anchor->PrevPosition, anchor->PrevRotation};
  // Starting each step from the anchor itself keeps small errors of the physics from adding up.
  world.Get<engine::Position>(body)->value = from.position;
  world.Get<engine::Rotation>(body)->value = from.rotation;
  world.Get<engine::WorldMatrix>(body)->value = engine::ToMatrix(from.position, from.rotation, engine::Vec3::One());
  // Without this, a body whose object has stopped would move on after this step.
  velocity = {};
  // The body has taken its place and may rest, until SceneObjectMotionEnableSystem wakes it for
  // the next change.
  if (!isMoving) return Commands().Add(body, engine::AtRest());
  // The velocity is meant to bring the body from Prev to Next within one step, so it depends on
  // the step's length: a step of 0.25 seconds makes 4 steps per second.
  const auto stepsPerSecond = static_cast<float>(static_cast<int32_t>(1 / world.Time().delta));
  velocity = engine::VelocityToTarget(*world.Get<engine::Mass>(body), from,
                                      {anchor->NextPosition, anchor->NextRotation}, stepsPerSecond);
}

}  // namespace battle
