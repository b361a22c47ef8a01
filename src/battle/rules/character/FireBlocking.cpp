/*
 * Finds walls and obstacles that get between a character's weapon and its aim.
 * FireBlockedActivationSystem gives each predicted character a Cache and sets the flag in it from
 * the animator's state. FireBlockedUpdateSystem reads that flag during prediction and sets
 * FireBlocked when a ray along the barrel hits the map. AimCollisionControlSystem runs after it,
 * leaves blocked characters out, pulls the aim point to what the camera sees and sets
 * ObstacleWarning.
 */
#include "battle/rules/character/FireBlocking.h"

#include "battle/rules/character/AimingState.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/rules/world/HitCollectors.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/animation/AnimatorStateBehaviours.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/Net.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/replication/Replicas.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;
using engine::Vec3;

namespace {

// Both are set by AimCollisionControlSystem::RegisterConfigVars. CheckForClosestCollision uses
// them without a check, so registration must come before the first update.
core::ConfigVar* _maxObstacleDistance;
core::ConfigVar* _projectedDiffThreshold;

// Returns how far apart `a` and `b` are on the player's screen while the camera looks at the aim point.
float GetProjectedDistanceBetweenPoints(Vec3 cameraPoint, Vec3 aimPoint, Vec3 a, Vec3 b) {
  // Builds the camera's axes. Forward goes through the aim point, so the aim point itself projects
  // to (0, 0).
  const Vec3 forward = engine::Normalize(aimPoint - cameraPoint);
  const Vec3 right = engine::Normalize(engine::Cross(Vec3::Up(), forward));
  const Vec3 up = engine::Cross(forward, right);
  const auto project = [&](Vec3 point) {
    const Vec3 seen = point - cameraPoint;
    const float depth = engine::Dot(seen, forward);
    // Dividing by depth makes far offsets smaller. A point 1 to the right gives about 0.025 at
    // depth 10 and about 0.013 at depth 20.
    const engine::Vec2 onScreen{0.25143474f * engine::Dot(seen, right), 0.44699511f * engine::Dot(seen, up)};
    // At depth 0 the point lies beside the camera and a division would fail, so the undivided
    // offset is returned.
    return depth == 0 ? onScreen : onScreen / depth;
  };
  return engine::Length(project(a) - project(b));
}

}  // namespace

void FireBlockedUpdateSystem::Describe(engine::TypeBuilder<FireBlockedUpdateSystem>& t) {
  t.Base<engine::System>().Mark(net::kDisableInShelter);
}
void FireBlockedUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("PredictionSystemGroup").After("CharacterControlSystem").Before("CharacterUpdateSystem");
  p.Requires<net::GlobalGameTime>();
}

void FireBlockedUpdateSystem::OnCreate() {
  // Requiring Cache keeps a character out until FireBlockedActivationSystem has seen it.
  _characters = NewQuery().All<CharacterState, AimingState, WeaponLink, Cache, engine::Predicted>();
}

void FireBlockedUpdateSystem::OnUpdate() {
  const uint32_t tick = GetWorld().Single<net::GlobalGameTime>()->Time.Tick;
  Each(_characters, [&](Entity character) {
    // The flag is written anew on each predicted tick, so it clears itself once the muzzle is
    // free.
    if (GetWorld().Net().ShouldPredict(character, tick))
      GetWorld().Get<CharacterState>(character)->FireBlocked = IsBlocked(character);
  });
}

bool FireBlockedUpdateSystem::IsBlocked(Entity character) const {
  const engine::World& world = GetWorld();
  const CharacterState& state = *world.Get<CharacterState>(character);
  const auto* weapon = world.Get<WeaponInterpolatedState>(world.Get<WeaponLink>(character)->Value);
  // Fire is never blocked in these states, whatever the barrel touches. The test of the weapon
  // pointer must stay before the calls that read its Action.
  if (!world.Get<Cache>(character)->IsFireBlockingActive || !weapon || IsReloading(weapon->Action) ||
      IsWaitingForAnotherCartridge(weapon->Action) || state.ActiveEquipmentId.IsEmpty() ||
      state.ControlModeType == ControlModeType::Sprint || state.Action == CharacterBase::Action::RemoveEquipment ||
      state.Action == CharacterBase::Action::TakeEquipment)
    return false;
  // Casts a ray from the muzzle back to the shooter: it hits when the barrel sticks in a wall.
  const AimingState& aiming = *world.Get<AimingState>(character);
  // The ray is as long as the way from muzzle to handle, but runs along the line of aim. With the
  // handle at z = 0.4, the muzzle at 1 and the aim at 10, it goes from 1 back to 0.4.
  const Vec3 back = engine::Normalize(aiming.BarrelPoint - aiming.AimPoint);
  const float length = engine::Distance(aiming.BarrelPoint, aiming.HandlePoint);
  engine::CollisionHit hit;
  return world.Physics().Collisions().CastRay(aiming.BarrelPoint, aiming.BarrelPoint + back * length, kMapRay, hit);
}

// --- FireBlockedActivationSystem

namespace {

// Marks characters whose animator can't tell when to block fire: they are never blocked.
struct NeverBlockedTag {};

// A transition on a single layer is enough.
bool HasActiveTransition(const engine::Animator& animator) {
  for (int layer = 0; layer < animator.LayerCount(); ++layer)
    if (animator.TransitionDuration(layer) > 0) return true;
  return false;
}

}  // namespace

void FireBlockedActivationSystem::Describe(engine::TypeBuilder<FireBlockedActivationSystem>& t) {
  t.Base<engine::System>();
}
void FireBlockedActivationSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").Before("TriggerZoneUpdateSystem");
}

void FireBlockedActivationSystem::OnCreate() {
  _tags.Init();
  using Cache = FireBlockedUpdateSystem::Cache;
  // Adding the Cache takes a character out of this query, so each one gets it once and its flag
  // isn't reset later.
  _newCharacters = NewQuery().All<CharacterState, WeaponLink, engine::Predicted>().None<Cache>();
  // Leaving out tagged characters keeps the error below from being logged on each update.
  _characters = NewQuery().All<AnimatorLink, Cache>().None<NeverBlockedTag>();
}

void FireBlockedActivationSystem::OnUpdate() {
  static const engine::Logger kLog = engine::Logger::Get("FireBlockedActivationSystem");
  engine::World& world = GetWorld();
  Each(_newCharacters, [&](Entity character) { world.Add(character, FireBlockedUpdateSystem::Cache()); });
  Each(_characters, [&](Entity character) {
    const engine::Animator* animator = world.Get<AnimatorLink>(character)->Animator.Get();
    // The animator can be absent for a while. The flag keeps its value and the next update tries
    // again.
    if (!animator) return;
    const auto* tags = animator->GetBehaviour<TagsContainer>();
    if (!tags) {
      world.Add(character, NeverBlockedTag());
      return kLog.Error("Can't find TagsContainer behaviour in {AnimatorName}. Please add it on any state.",
                        animator->Object().Name());
    }
    bool& isActive = world.Get<FireBlockedUpdateSystem::Cache>(character)->IsFireBlockingActive;
    // The flag needs the tag and a moment without transitions to turn on, but then the tag alone
    // keeps it on. If the tag appears during a transition, the flag stays false until that ends; a
    // later transition that keeps the tag leaves it true, and losing the tag clears it at once.
    isActive = tags->ContainsTag(_tags.EnableFireBlocking) && (isActive || !HasActiveTransition(*animator));
  });
}

// --- AimCollisionControlSystem

// The player's camera stays before a wall at his shoulder, and the crosshair with it: the aim would begin in the wall.
static void KeepBeforeWall(const engine::CollisionWorld& collisions, AimingState& aiming) {
  constexpr float kSpace = 0.1f;  // metres
  engine::CollisionHit wall;
  // Looks from the eye to the camera. Without a hit nothing stands between them and the aim stays
  // as it is.
  if (!collisions.CastRay(aiming.EyePosition, aiming.CameraPoint, kMapRay, wall)) return;
  // Steps back from the wall towards the eye. With the eye at 0, the camera at 0.5 and the wall at
  // 0.4, the new place is 0.3.
  const Vec3 place = wall.position + engine::Normalize(aiming.EyePosition - aiming.CameraPoint) * kSpace;
  // The aim point moves by the same offset as the camera, so the direction of view doesn't change.
  // This needs the old CameraPoint and must come before the next line.
  aiming.AimPoint += place - aiming.CameraPoint;
  aiming.CameraPoint = place;
}

void AimCollisionControlSystem::Describe(engine::TypeBuilder<AimCollisionControlSystem>& t) {
  t.Base<engine::System>().Mark(net::kDisableInShelter);
}
void AimCollisionControlSystem::Place(engine::SystemPlace& p) {
  // It reads the FireBlocked value of the same tick, hence the place after
  // FireBlockedUpdateSystem.
  p.In("PredictionSystemGroup").After("FireBlockedUpdateSystem").Before("CharacterUpdateSystem");
  p.Requires<net::GlobalGameTime>();
}

void AimCollisionControlSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_maxObstacleDistance,
                         {"character.obstacle_warn.max_obstacle_distance", "2.5",
                          "Max distance to obstacle that we check for possible shooting overlap. -1.0 turn off max "
                          "distance check"});
  vars.RegisterConfigVar(_projectedDiffThreshold,
                         {"character.obstacle_warn.projected_diff_threshold", "0.0037",
                          "Minimal distance between projected points to rise obstacle warning"});
}

void AimCollisionControlSystem::OnCreate() {
  _characters = NewQuery().All<CharacterState, AimingState, WeaponLink, engine::Predicted>().None<IsDeadState>();
}

void AimCollisionControlSystem::OnUpdate() {
  const uint32_t tick = GetWorld().Single<net::GlobalGameTime>()->Time.Tick;
  // CheckForClosestCollision casts against the physics history, so nothing can be decided before
  // that is ready.
  if (!GetWorld().Physics().History().IsReady()) return;
  Each(_characters, [&](Entity character) {
    if (!GetWorld().Net().ShouldPredict(character, tick)) return;
    const CharacterState& state = *GetWorld().Get<CharacterState>(character);
    const Entity weapon = GetWorld().Get<WeaponLink>(character)->Value;
    // CheckForClosestCollision also moves the aim. As the last operand it runs just when all other
    // conditions hold; in other cases the aim stays untouched and the warning is cleared.
    GetWorld().Get<AimingState>(character)->ObstacleWarning =
        weapon && state.IsAiming && state.Action == CharacterBase::Action::None && !state.FireBlocked &&
        !GetWorld().Has<MeleeWeaponTag>(weapon) && CheckForClosestCollision(character, tick);
  });
}

bool AimCollisionControlSystem::CheckForClosestCollision(Entity character, uint32_t tick) const {
  const engine::World& world = GetWorld();
  AimingState& aiming = *GetWorld().Get<AimingState>(character);
  const auto* delay = world.Get<engine::CommandDelay>(character);
  // Takes the collision world from the history, set back by the player's command delay, or by 0
  // ticks when the character has no such component.
  const engine::CollisionWorld& seen = world.Physics().History().At(tick, delay ? delay->ticks : 0);
  const auto* weapon = world.Get<WeaponPredictedState>(world.Get<WeaponLink>(character)->Value);
  const auto cast = [&](Vec3 from, Vec3 to, uint32_t category, HitColliderQuery::HitResult& hit) {
    // The collector is made anew for each cast, so hits of the first can't affect the second. A
    // weapon without predicted state counts as having no piercing power.
    ClosestHitCollectorIgnoreCasterAndTransparentSurfacesWithOwnerChecks collector(world, character,
                                                                                   weapon ? weapon->PiercingPower : 0);
    return HitColliderQuery::Query(world, seen, from, to, {.belongsTo = category, .collidesWith = kShotsCollideWith},
                                   collector, hit);
  };
  const ControlModeType mode = world.Get<CharacterState>(character)->ControlModeType;
  // Must come before the casts, which start from or aim at the points that it moves.
  if (mode != ControlModeType::AimDownSight && mode != ControlModeType::FirstPerson) KeepBeforeWall(seen, aiming);
  const Vec3 muzzle = aiming.ProjectileSpawnPoint;
  HitColliderQuery::HitResult sight, obstacle;
  const bool seesSomething = cast(aiming.CameraPoint, aiming.AimPoint, CollisionCategory::kQueries, sight);
  if (seesSomething) {
    // A negative dot product means that the seen point and the aim lie on opposite sides of the
    // muzzle. Say the camera is at depth 0, the muzzle at depth 2 and 0.3 to the side, and the
    // seen point at depth 1.5: the distance is about 0.58, so the new aim is at depth 2.08, just
    // past the muzzle.
    if (engine::Dot(engine::Normalize(aiming.AimPoint - muzzle), engine::Normalize(sight.Position - muzzle)) < 0) {
      // The point that the player sees lies behind the muzzle: aim beyond it.
      aiming.AimPoint = sight.Position + engine::Normalize(aiming.AimPoint - aiming.CameraPoint) *
                                             engine::Distance(muzzle, sight.Position);
      return false;
    }
    // From here on the aim point is the seen point. If the camera's ray hits nothing, the aim
    // keeps its distance.
    aiming.AimPoint = sight.Position;
  }
  const float reach = _maxObstacleDistance->FloatValue();
  // With a positive reach the ray has that length even if the aim point is nearer. Zero or less
  // makes it end at the aim point.
  const Vec3 end = reach > 0 ? muzzle + engine::Normalize(aiming.AimPoint - muzzle) * reach : aiming.AimPoint;
  if (!cast(muzzle, end, engine::kAllCategories, obstacle)) return false;
  constexpr float kSamePlace = 0.1f;
  // The weapon's ray ends where the camera's does, so the shot reaches what the player sees and no
  // warning is due.
  if (seesSomething && engine::Distance(obstacle.Position, sight.Position) <= kSamePlace) return false;
  // A living character in the way is no obstacle; a dead one still counts.
  if (world.Has<CharacterState>(obstacle.Entity) && !world.Has<IsDeadState>(obstacle.Entity)) return false;
  // Obstacles that look almost in line with the aim give no warning. At the default threshold of
  // 0.0037, one at depth 10 must be more than about 0.15 to the side, or 0.08 above or below.
  if (GetProjectedDistanceBetweenPoints(aiming.CameraPoint, aiming.AimPoint, obstacle.Position, aiming.AimPoint) <=
      _projectedDiffThreshold->FloatValue())
    return false;
  // Written just when the result is true. After a false result it still holds an older position,
  // so read it together with ObstacleWarning.
  aiming.ObstacleCollisionPosition = obstacle.Position;
  return true;
}

}  // namespace battle
