/*
 * Moves predicted characters tick by tick, in four systems that run one after the other. The first
 * settles phase, pose and collider, the second turns input and pushes into a MovementRequest, the
 * third moves the capsule through the collision world and writes a MoveResult, and the last takes
 * the resulting velocity and ground contact back into the state. They share their query and loop
 * through MovementSystem and pass data on solely through the character's components, so their
 * order matters. Characters that aren't predicted just get their colliders fitted to the pose.
 */
#include "battle/rules/locomotion/MovementSystems.h"

#include <cmath>

#include "battle/rules/locomotion/KeepApart.h"
#include "battle/rules/locomotion/Ladders.h"
#include "battle/rules/locomotion/LocomotionRootMotions.h"
#include "battle/rules/locomotion/LocomotionRules.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/KeptState.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/Net.h"
#include "engine/replication/Replicas.h"
#include "engine/replication/RoundAsSent.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;
using engine::Vec3;
using Phase = LocomotionPhase;

namespace {

// Positions are rounded as they are sent. Else a client that plays a tick again would start a little beside the server,
// and at an edge the character would fall on one side and stand on the other.
constexpr float kSteps = 1000;  // in a metre

// The ends are the middles of the two half spheres, so a height of 1.8 and a radius of 0.3 put
// them 1.2 apart. The height must be at least twice the radius, or start and end change places.
engine::CapsuleGeometry CapsuleOf(const LocomotionPoseSettings::Settings& pose) {
  const Vec3 half{0, pose.ColliderHeight / 2 - pose.ColliderRadius, 0};
  return {.start = pose.ColliderCenter - half, .end = pose.ColliderCenter + half, .radius = pose.ColliderRadius};
}

// Returns the animation that moves the character onto the ladder or off it; null when its figure has none.
const LocomotionRootMotionsAsset::AnimationDescription* FindLadderAnimation(const engine::World& world,
                                                                            Entity character) {
  using enum LocomotionRootMotionsAsset::Animations;
  const engine::SceneObject* figure = FindCompanion(world, character);
  const auto* motions = figure ? figure->Find<LocomotionRootMotions>() : nullptr;
  if (!motions || !motions->Motions()) return nullptr;
  const auto& data = *world.Get<LadderLocomotionData>(character);
  const bool isUp = data.CurrentZone == LadderZone::Upper, isRight = data.Hand == LadderHand::Right;
  // Meant for getting on and off: every phase but StartClimbLadder is taken as getting off. The
  // zone must already be that of the exit, which LocomotionStateResolveSystem sets when it enters
  // FinishClimbLadder.
  if (world.Get<LocomotionState>(character)->Phase == Phase::StartClimbLadder)
    return motions->Motions()->Get(isUp ? LadderTopIn : LadderBottomIn);
  if (isUp) return motions->Motions()->Get(isRight ? LadderTopOutRight : LadderTopOutLeft);
  return motions->Motions()->Get(isRight ? LadderBottomOutRight : LadderBottomOutLeft);
}

// Fits the character's capsule to its pose.
void UpdateCollider(engine::World& world, Entity character) {
  engine::Collider* collider = world.Get<engine::Collider>(character);
  // Colliders of other shapes keep their form in every pose.
  if (!collider || collider->Kind() != engine::ColliderKind::Capsule) return;
  const LocomotionPose pose = world.Get<LocomotionState>(character)->Pose;
  const engine::CapsuleGeometry wanted = CapsuleOf(world.Get<LocomotionPoseSettings>(character)->Get(pose));
  const engine::CapsuleGeometry current = collider->AsCapsule();
  // An exact comparison is enough, because the same settings give the same numbers; the collider
  // is touched just when the pose really changes its size.
  if (wanted.start != current.start || wanted.end != current.end || wanted.radius != current.radius)
    collider->SetCapsule(wanted);
}

}  // namespace

void MovementSystemGroup::Describe(engine::TypeBuilder<MovementSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void MovementSystem::Describe(engine::TypeBuilder<MovementSystem>& t) {
  t.Base<engine::System>();
}
void LocomotionStateResolveSystem::Describe(engine::TypeBuilder<LocomotionStateResolveSystem>& t) {
  t.Base<MovementSystem>();
}
void LocomotionUpdateSystem::Describe(engine::TypeBuilder<LocomotionUpdateSystem>& t) {
  t.Base<MovementSystem>();
}
void MovementCollisionsResolveSystem::Describe(engine::TypeBuilder<MovementCollisionsResolveSystem>& t) {
  t.Base<MovementSystem>();
}
void LocomotionLateStateResolveSystem::Describe(engine::TypeBuilder<LocomotionLateStateResolveSystem>& t) {
  t.Base<MovementSystem>();
}
void LocomotionInterpolatedColliderUpdateSystem::Describe(
    engine::TypeBuilder<LocomotionInterpolatedColliderUpdateSystem>& t) {
  t.Base<engine::System>();
}

void MovementSystemGroup::Place(engine::SystemPlace& p) {
  p.In("PredictionSystemGroup");
}
void LocomotionStateResolveSystem::Place(engine::SystemPlace& p) {
  // Each of the four systems names the next one in its Before, which makes a single chain; a new
  // step has to be linked in on both sides.
  p.In("MovementSystemGroup").Before("LocomotionUpdateSystem");
}
void LocomotionUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("MovementSystemGroup").Before("MovementCollisionsResolveSystem");
}
void MovementCollisionsResolveSystem::Place(engine::SystemPlace& p) {
  p.In("MovementSystemGroup").Before("LocomotionLateStateResolveSystem");
}
void LocomotionLateStateResolveSystem::Place(engine::SystemPlace& p) {
  p.In("MovementSystemGroup");
}
void LocomotionInterpolatedColliderUpdateSystem::Place(engine::SystemPlace& p) {
  // Outside the movement group, since it serves the characters that the group leaves out.
  p.In("AfterPredictionSystemGroup");
}

void MovementSystem::OnCreate() {
  // A character that lacks one of these isn't moved by any of the four systems. The systems also
  // read Position, Rotation, ladder data and impact state unchecked, so whoever has these
  // components must have those too.
  _characters = NewQuery()
                    .All<LocomotionState, LocomotionInput, LocomotionSettings, LocomotionPoseSettings,
                         MovablePhysicalBody, MovementRequest, MoveResult, engine::Predicted>();
}

void MovementSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const auto* global = world.Single<net::GlobalGameTime>();
  // Collisions reads from the history, so nobody moves before it is ready.
  if (!global || !world.Physics().History().IsReady()) return;
  const net::GameTime& time = global->Time;
  Each(_characters, [&](Entity character) {
    // A client may play ticks again after news from the server, and not every character needs
    // every one of them.
    if (world.Net().ShouldPredict(character, time.Tick)) Move(character, time);
  });
}

const engine::CollisionWorld& MovementSystem::Collisions(const net::GameTime& time) const {
  // The world as it was in that tick, so that a tick played again meets the same obstacles and not
  // today's.
  return GetWorld().Physics().History().At(time.Tick);
}

// --- Phase and pose

void LocomotionStateResolveSystem::Move(Entity character, const net::GameTime& time) {
  engine::World& world = GetWorld();
  auto& state = *world.Get<LocomotionState>(character);
  auto& input = *world.Get<LocomotionInput>(character);
  auto& ladderData = *world.Get<LadderLocomotionData>(character);
  const auto& settings = *world.Get<LocomotionSettings>(character);
  const Vec3 position = world.Get<engine::Position>(character)->value;
  const engine::CollisionWorld& collisions = Collisions(time);

  // Comes first, because a push changes the desired move type and pose that are read below.
  LocomotionRules::UpdateImpact(input, *world.Get<LocomotionImpactState>(character), time);
  state.MoveType = input.DesiredMoveType;
  state.Mode = input.DesiredMode;
  // Judged by the phase and pose of the tick before, as both change further down.
  state.Action = LocomotionRules::GetPreferredAction(input.DesiredAction, state);

  const float elapsed = time.DurationSinceTick(state.PhaseStartTick);
  // Read before the switch, so a zone that ClimbLadder changes below counts from the next tick on,
  // when FinishClimbLadder measures its duration.
  const bool isUp = ladderData.CurrentZone == LadderZone::Upper;
  const Ladder* ladder = world.Get<Ladder>(ladderData.LadderEntity);
  switch (state.Phase) {
    case Phase::OnGround:
      // A refused ladder leaves the character on the ground: UpdateTimedPhase leaves that phase
      // for a jump alone.
      if (state.Action == LocomotionAction::ClimbLadder && ladder &&
          LadderUtils::CanStart(GetWorld(), collisions, character, *ladder, ladderData.CurrentZone))
        LocomotionRules::EnterPhase(state, Phase::StartClimbLadder, time);
      else
        LocomotionRules::UpdateTimedPhase(state, settings, time);
      break;
    case Phase::StartClimbLadder:
      if (elapsed > (isUp ? settings.StartClimbLadderDurationTop : settings.StartClimbLadderDurationBottom))
        LocomotionRules::EnterPhase(state, Phase::ClimbLadder, time);
      break;
    case Phase::ClimbLadder: {
      if (!ladder) break;
      // Height alone isn't enough, the character must also climb that way. So one that has just
      // got on near an end can still climb away from it.
      const bool isAtTop = input.InputVelocity.y > 0 && position.y >= ladder->Upper.FinishZoneHeight;
      const bool isAtBottom = input.InputVelocity.y < 0 && position.y <= ladder->Bottom.FinishZoneHeight;
      if (!isAtTop && !isAtBottom) break;
      LocomotionRules::EnterPhase(state, Phase::FinishClimbLadder, time);
      // From here on the zone means the exit: it picks the duration, the animation and the point
      // to step off at.
      ladderData.CurrentZone = isAtTop ? LadderZone::Upper : LadderZone::Bottom;
      // At the top, the hand that ClimbLadder set last is kept and chooses between the two
      // animations.
      if (isAtBottom) ladderData.Hand = LadderHand::Right;
      break;
    }
    case Phase::FinishClimbLadder:
      if (elapsed > (isUp ? settings.FinishClimbLadderDurationTop : settings.FinishClimbLadderDurationBottom))
        LocomotionRules::EnterPhase(state, Phase::OnGround, time);
      break;
    default:
      LocomotionRules::UpdateTimedPhase(state, settings, time);
  }

  LocomotionPose pose = input.DesiredPose;
  // Under a low ceiling the character stays crouched and tries again in every tick in which it
  // wants to stand.
  if (pose == LocomotionPose::Stand && state.Pose == LocomotionPose::Crouch &&
      !LocomotionRules::CanExitCrouch(collisions, position, *world.Get<LocomotionPoseSettings>(character)))
    pose = LocomotionPose::Crouch;
  // The ladder pose can be entered while getting on and at no other time. Later in the climb this
  // line keeps it, since it is the current pose by then.
  if (pose == LocomotionPose::ClimbLadder && state.Phase != Phase::StartClimbLadder) pose = state.Pose;
  // Once off the ladder the pose ends, even if the input still asks for it.
  if (state.Phase == Phase::OnGround && state.Pose == LocomotionPose::ClimbLadder) pose = LocomotionPose::Stand;
  state.Pose = pose;
  // Must follow the pose at once, because the collision step of this same tick uses the new
  // capsule.
  UpdateCollider(world, character);
}

// --- Velocity

void LocomotionUpdateSystem::Move(Entity character, const net::GameTime& time) {
  engine::World& world = GetWorld();
  auto& state = *world.Get<LocomotionState>(character);
  auto& request = *world.Get<MovementRequest>(character);
  const auto& input = *world.Get<LocomotionInput>(character);
  const auto& settings = *world.Get<LocomotionSettings>(character);
  const engine::Quat rotation = world.Get<engine::Rotation>(character)->value;
  // Only the yaw counts: looking up or down doesn't tilt the way the character walks.
  const engine::Quat lookDirection = engine::Quat::Euler(0, input.LookYaw, 0);

  LocomotionRules::UpdateSpeed(state, settings, input, lookDirection, time);
  // The air and landing phases go on from this value in the next tick, so a client that starts
  // again from the sent one has to find the same number.
  state.CurrentSpeedModifier = engine::RoundAsSent(state.CurrentSpeedModifier, kSteps);
  const auto& pose = world.Get<LocomotionPoseSettings>(character)->Get(state.Pose);
  const bool strafes = state.MoveType == LocomotionMoveType::Strafe;
  const LocomotionPoseSettings::Data& speeds = strafes ? pose.StrafeData : pose.FreeData;
  // A modifier of 1.25 and a pose speed of 4 allow 5 m/s.
  state.CurrentMaxMoveSpeed = state.CurrentSpeedModifier * speeds.MoveSpeed;
  state.MoveSpeedThreshold = settings.MoveSpeedThreshold;

  // The request lives on between ticks, so what getting on or off a ladder set has to be cleared.
  request.IgnoreCollision = false;
  request.StartPosition = world.Get<engine::Position>(character)->value;
  Vec3 velocity;
  if (LocomotionUtils::IsOnLadder(state.Phase)) {
    request.CheckSupport = false;
    request.Rotation = rotation;
    // ClimbLadder sets it again when there is something to climb; its early returns rely on the
    // zero.
    request.Velocity = {};
    velocity = ClimbLadder(character, time, state.CurrentMaxMoveSpeed);
  } else {
    const bool isInAir = state.Phase == Phase::Jump || state.Phase == Phase::InAir;
    const Vec3 impact = world.Get<LocomotionImpactState>(character)->ImpactVelocity();
    // The wish and the push are both turned by the direction stored on the ground, so in the air a
    // turn of the head doesn't bend the flight. Landing already brakes with the ground's friction.
    velocity = LocomotionRules::CalculateVelocity(
        time.TickDuration, state.CurrentVelocity,
        {.Directional = Rotate(state.LastInputDirection, state.LastInputVelocity),
         .Impact = Rotate(state.LastInputDirection, impact),
         .MoveSpeed = state.CurrentMaxMoveSpeed,
         .Friction = isInAir ? settings.AirFriction : settings.GroundFriction,
         .Acceleration = isInAir ? settings.AirAcceleration : settings.GroundAcceleration});
    // Comes before gravity, or the small speed of a fall's first tick would be thrown away as
    // well.
    if (Length(velocity) < settings.MoveSpeedThreshold) velocity = {};
    velocity =
        LocomotionRules::CalculateGravity(state, velocity, world.Get<MovablePhysicalBody>(character)->Gravity, time);
    request.Velocity = velocity;
    // A jump starts on the ground. If support were checked, Resolve would turn the upward velocity
    // along the ground and the character wouldn't take off.
    request.CheckSupport = state.Phase != Phase::Jump;

    // Without input a freely moving character keeps the rotation of its last request, so a push
    // moves it without turning it.
    engine::Quat facing = strafes ? lookDirection : request.Rotation;
    const Vec3 way{velocity.x, 0, velocity.z};
    if (!strafes && input.InputVelocity != engine::Vec2() && way != Vec3()) facing = engine::Quat::LookRotation(way);
    // Covers part of the remaining angle: a rotation speed of 10 and a tick of 0.05 s close half
    // of it, so the turn slows down towards its end.
    request.Rotation = Slerp(rotation, facing, time.TickDuration * speeds.RotationSpeed);
  }
  // Uses the new rotation, so the animator sees the velocity as the body stands after this tick.
  const Vec3 local = Rotate(Inverse(request.Rotation), velocity);
  state.AnimatorLocalVelocity = {local.x, local.z};
}

Vec3 LocomotionUpdateSystem::ClimbLadder(Entity character, const net::GameTime& time, float climbSpeed) {
  engine::World& world = GetWorld();
  const auto& state = *world.Get<LocomotionState>(character);
  auto& data = *world.Get<LadderLocomotionData>(character);
  auto& request = *world.Get<MovementRequest>(character);
  // While getting on or off, the character is placed and not driven: StartPosition is changed
  // directly, and Resolve takes it over without collisions. The returned velocity is zero.
  if (state.Phase != Phase::ClimbLadder) {
    request.IgnoreCollision = true;
    const auto* animation = FindLadderAnimation(world, character);
    const bool starts = state.Phase == Phase::StartClimbLadder;
    const auto* ladder = world.Get<Ladder>(data.LadderEntity);
    // Getting on begins with a jump to the ladder's point, so that the curves start from a known
    // place. Getting off does so only without an animation; with one, the curves lead on from
    // where the character hangs.
    if (state.PhaseStartTick == time.Tick && (starts || !animation)) {
      if (!ladder) return {};
      const engine::Pose& point = ladder->GetPointData(data.CurrentZone, starts, animation != nullptr);
      request.StartPosition = point.position;
      request.Rotation = point.rotation;
    } else if (animation) {
      // The curves give the way since the last tick, which is added to the position and turned
      // into the body's rotation.
      const float elapsed = time.DurationSinceTick(state.PhaseStartTick);
      request.StartPosition +=
          Rotate(request.Rotation, animation->GetDeltaMovement(elapsed, elapsed - time.TickDuration));
    }
    return {};
  }

  // Positions are rounded to a thousandth of a metre, so a character on a rung may be slightly off
  // its exact height.
  constexpr float kOnRung = 0.001f;
  const float step = world.Get<LocomotionSettings>(character)->LadderClimbingPointsHeightDelta;
  const auto& pose = world.Get<LocomotionPoseSettings>(character)->Get(LocomotionPose::ClimbLadder);
  const float y = request.StartPosition.y;
  // Rungs are counted from StartPositionY in steps of the settings' height, and the two around the
  // character are returned.
  const auto [previous, next, nextIndex] = LadderUtils::CalculateSegmentsHeight(data.StartPositionY, step, y);
  const bool isOnPrevious = std::abs(y - previous) <= kOnRung, isOnNext = std::abs(y - next) <= kOnRung;

  float climb = world.Get<LocomotionInput>(character)->InputVelocity.y;
  float direction = climb > 0 ? 1.0f : climb < 0 ? -1.0f : 0.0f;
  // The end of the capsule that goes ahead: the top when climbing up, the foot when climbing down,
  // the centre at rest.
  const Vec3 reach = pose.ColliderCenter + Vec3{0, direction * pose.ColliderHeight / 2, 0};
  const auto isFree = [&](float way) {
    return LadderUtils::IsFree(world, world.Physics().Collisions(), character, pose.ColliderRadius,
                               request.StartPosition + reach, {0, way, 0});
  };
  // Two who got on in the same tick are in each other's place: both can leave it.
  if (!isFree(direction * step) && isFree(direction * kOnRung)) climb = direction = 0;
  float speed = climbSpeed * direction;
  if (climb == 0) {
    // Neither input nor movement: the hand and direction stay as they were, and the request keeps
    // its zero velocity.
    if (std::abs(state.CurrentVelocity.y) < kOnRung) return {};
    // On a rung the speed is already 0, as the direction is, and the character stops there.
    if (!isOnPrevious && !isOnNext) {  // the character doesn't stop between two rungs
      direction = state.CurrentVelocity.y > 0 ? 1.0f : -1.0f;
      const float way = (direction > 0 ? next : previous) - y;
      const float stride = climbSpeed * direction;
      // The last stride is shortened to end on the rung. With 0.02 m to go, a climbing speed of 1
      // and a tick of 0.05 s, the full stride would be 0.05 m, so the speed becomes 0.4.
      speed = std::abs(stride * time.TickDuration) > std::abs(way) ? way / time.TickDuration : stride;
    }
  }

  data.LadderDirection = static_cast<int32_t>(direction);
  // The hands take turns by rung: an odd next index means the right one, an even one the left.
  data.Hand = nextIndex & 1 ? LadderHand::Right : LadderHand::Left;
  // A character that has reached the end of its segment counts as in the one beyond it. Going up
  // with next index 3 the hand is the right one; on that rung it becomes the left, as for index 4.
  // Beside the place where it got on the hand is fixed instead: left for index 1 at the bottom,
  // right for index 0 at the top.
  if ((direction < 0 && isOnPrevious) || (direction > 0 && isOnNext))
    data.Hand = LadderUtils::GetSwapHand(data.Hand);
  else if (nextIndex == 1 && data.CurrentZone == LadderZone::Bottom)
    data.Hand = LadderHand::Left;
  else if (nextIndex == 0 && data.CurrentZone == LadderZone::Upper)
    data.Hand = LadderHand::Right;
  return request.Velocity = {0, speed, 0};
}

// --- Position and collisions

void MovementCollisionsResolveSystem::OnUpdate() {
  engine::World& world = GetWorld();
  // The pushes are gathered while the characters move and applied after the last one, so the
  // velocities of the pushed bodies don't change halfway through the loop.
  _impulses.clear();
  MovementSystem::OnUpdate();
  for (const engine::CharacterImpulse& push : _impulses) {
    auto* velocity = world.Get<engine::Velocity>(push.entity);
    const auto* mass = world.Get<engine::Mass>(push.entity);
    // Whatever has no velocity or mass can't be pushed and is passed over.
    if (!velocity || !mass) continue;
    const engine::Pose pose{world.Get<engine::Position>(push.entity)->value,
                            world.Get<engine::Rotation>(push.entity)->value};
    engine::ApplyImpulse(*velocity, *mass, pose, push.impulse, push.point);
  }
}

void MovementCollisionsResolveSystem::Move(Entity character, const net::GameTime& time) {
  engine::World& world = GetWorld();
  // Kept as a component as well, because the late system reads the velocity and the contact from
  // it.
  const MoveResult result = Resolve(character, time);
  *world.Get<MoveResult>(character) = result;
  world.Get<engine::Position>(character)->value = result.Position;
  world.Get<engine::Rotation>(character)->value = result.Rotation;
}

MoveResult MovementCollisionsResolveSystem::Resolve(Entity character, const net::GameTime& time) {
  const engine::World& world = GetWorld();
  const auto& request = *world.Get<MovementRequest>(character);
  const auto& body = *world.Get<MovablePhysicalBody>(character);
  const MoveResult& before = *world.Get<MoveResult>(character);
  const engine::Collider* own = world.Get<engine::Collider>(character);
  // A body that can't collide stays where its last result put it.
  if (!own || !*own || !body.CollisionFilter.belongsTo || !body.CollisionFilter.collidesWith) return before;
  // Reported as supported, so a character that has just left a ladder begins its ground phase
  // standing, and CalculateGravity doesn't pull it down.
  if (request.IgnoreCollision)
    return {request.Velocity, request.StartPosition, request.Rotation, SupportGroundState::Supported};

  engine::Collider collider = *own;
  const engine::CollisionFilter filter = collider.Filter();
  // The body's filter replaces the collider's own during the step and is taken back at the end, so
  // there must be no return in between.
  collider.SetFilter(body.CollisionFilter);
  engine::CharacterStep::Input input{.world = Collisions(time),
                                     .self = character,
                                     .seconds = time.TickInterval,
                                     .maxIterations = body.MaxIterations,
                                     .skinWidth = body.SkinWidth,
                                     .contactTolerance = body.ContactTolerance,
                                     .maxSlope = body.MaxSlope,
                                     .maxSpeed = body.MaxMovementSpeed};
  engine::Pose pose{request.StartPosition, request.Rotation};
  Vec3 velocity = request.Velocity;
  engine::CharacterSupport support;
  if (request.CheckSupport) {
    support = engine::CharacterStep::CheckSupport(collider, input, pose);
    // Scales just the ground's way down: with a factor of 1.5, a platform that sinks at 2 m/s
    // takes the character down at 3.
    if (support.velocity.y < 0) support.velocity.y *= body.GroundDescentFactor;
    // On ground that is too steep the velocity isn't turned, so gravity goes on pulling the
    // character down.
    if (support.state == engine::GroundSupport::Supported)
      velocity = LocomotionRules::AlongGround(velocity, support.normal, support.velocity);
  }
  // Climbers and the dead aren't kept apart from others. The push apart goes along the ground's
  // normal, or level if nothing supports the character.
  if (!LocomotionUtils::IsOnLadder(world.Get<LocomotionState>(character)->Phase) &&
      !world.Has<IsDeadState>(character)) {
    const bool isOnGround = support.state == engine::GroundSupport::Supported;
    velocity = KeepApart(world, character, velocity, isOnGround ? support.normal : Vec3::Up(), time);
  }
  // The support check used TickInterval; the way itself must cover the same TickDuration that the
  // velocities were worked out with.
  input.seconds = time.TickDuration;
  engine::CharacterStep::Move(input, body.Mass, body.AffectPhysicsBodies, collider, pose, velocity, _impulses);
  collider.SetFilter(filter);
  // The ground's own velocity is taken out again, because the result is where the next tick starts
  // from; else a moving platform would add its speed again and again. The cast needs both enums to
  // have the same values.
  return {engine::RoundAsSent(velocity - support.velocity, kSteps), engine::RoundAsSent(pose.position, kSteps),
          request.Rotation, static_cast<SupportGroundState>(support.state)};
}

// --- Ground contact

void LocomotionLateStateResolveSystem::Move(Entity character, const net::GameTime& time) {
  engine::World& world = GetWorld();
  auto& state = *world.Get<LocomotionState>(character);
  const MoveResult& result = *world.Get<MoveResult>(character);
  state.CurrentVelocity = result.Velocity;
  state.SupportGroundState = result.SupportGroundState;
  // Kept with the new velocity and contact, but before the phase may change below.
  if (world.IsClient()) KeepState(world, character, time.Tick, state);
  // Ground that is too steep to stand on is contact too, so sliding down it isn't falling.
  const bool hasContact = state.SupportGroundState != SupportGroundState::Unsupported;
  // Leaves unless the phase and the contact disagree: on the ground without contact, or in the air
  // with it.
  if (LocomotionUtils::IsOnLadder(state.Phase) || state.IsOnGround() == hasContact) return;
  if (!hasContact) {
    const auto& pose = world.Get<LocomotionPoseSettings>(character)->Get(state.Pose);
    const float distance =
        LocomotionRules::CalculateDistanceToTheGround(world.Physics().Collisions(), result.Position, pose);
    // A small step down isn't a fall. With a least height of 0.3, a stair of 0.2 leaves the phase
    // as it is, and the unsupported character sinks by gravity until it touches again.
    if (distance < world.Get<LocomotionSettings>(character)->MinHeightToFall) return;
  }
  // The other systems have already run, so the new phase takes effect in the next tick, though its
  // time counts from this one.
  LocomotionRules::EnterPhase(state, hasContact ? Phase::Landing : Phase::InAir, time);
}

void LocomotionInterpolatedColliderUpdateSystem::OnCreate() {
  // Predicted characters are left out, as LocomotionStateResolveSystem fits their colliders
  // whenever it settles the pose.
  _characters = NewQuery().All<LocomotionState, LocomotionPoseSettings, engine::Collider>().None<engine::Predicted>();
}

void LocomotionInterpolatedColliderUpdateSystem::OnUpdate() {
  Each(_characters, [this](Entity character) { UpdateCollider(GetWorld(), character); });
}

}  // namespace battle
