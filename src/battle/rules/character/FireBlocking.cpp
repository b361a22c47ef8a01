#include "battle/rules/character/FireBlocking.h"

#include <optional>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/rules/world/HitCollectors.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/animation/AnimatorStateBehaviours.h"
#include "battle/stage/camera/FreeView.h"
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

core::ConfigVar* _maxObstacleDistance;
core::ConfigVar* _projectedDiffThreshold;

// Returns how far apart `a` and `b` are on the player's screen while the camera looks at the aim point.
float GetProjectedDistanceBetweenPoints(Vec3 cameraPoint, Vec3 aimPoint, Vec3 a, Vec3 b) {
  const Vec3 forward = engine::Normalize(aimPoint - cameraPoint);
  const Vec3 right = engine::Normalize(engine::Cross(Vec3::Up(), forward));
  const Vec3 up = engine::Cross(forward, right);
  const auto project = [&](Vec3 point) {
    const Vec3 seen = point - cameraPoint;
    const float depth = engine::Dot(seen, forward);
    const engine::Vec2 onScreen{0.25143474f * engine::Dot(seen, right), 0.44699511f * engine::Dot(seen, up)};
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
  _characters = NewQuery().All<CharacterState, AimingState, WeaponLink, Cache, engine::Predicted>();
}

void FireBlockedUpdateSystem::OnUpdate() {
  const uint32_t tick = GetWorld().Single<net::GlobalGameTime>()->Time.Tick;
  Each(_characters, [&](Entity character) {
    if (GetWorld().Net().ShouldPredict(character, tick))
      GetWorld().Get<CharacterState>(character)->FireBlocked = IsBlocked(character);
  });
}

bool FireBlockedUpdateSystem::IsBlocked(Entity character) const {
  const engine::World& world = GetWorld();
  const CharacterState& state = *world.Get<CharacterState>(character);
  const auto* weapon = world.Get<WeaponInterpolatedState>(world.Get<WeaponLink>(character)->Value);
  if (!world.Get<Cache>(character)->IsFireBlockingActive || !weapon || IsReloading(weapon->Action) ||
      IsWaitingForAnotherCartridge(weapon->Action) || state.ActiveEquipmentId.IsEmpty() ||
      state.ControlModeType == ControlModeType::Sprint || state.Action == CharacterBase::Action::RemoveEquipment ||
      state.Action == CharacterBase::Action::TakeEquipment)
    return false;
  // Casts a ray from the muzzle back to the shooter: it hits when the barrel sticks in a wall.
  const AimingState& aiming = *world.Get<AimingState>(character);
  const Vec3 back = engine::Normalize(aiming.BarrelPoint - aiming.AimPoint);
  const float length = engine::Distance(aiming.BarrelPoint, aiming.HandlePoint);
  engine::CollisionHit hit;
  return world.Physics().Collisions().CastRay(aiming.BarrelPoint, aiming.BarrelPoint + back * length, kMapRay, hit);
}

// --- FireBlockedActivationSystem

namespace {

// Marks characters whose animator can't tell when to block fire: they are never blocked.
struct NeverBlockedTag {};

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
  _newCharacters = NewQuery().All<CharacterState, WeaponLink, engine::Predicted>().None<Cache>();
  _characters = NewQuery().All<AnimatorLink, Cache>().None<NeverBlockedTag>();
}

void FireBlockedActivationSystem::OnUpdate() {
  static const engine::Logger kLog = engine::Logger::Get("FireBlockedActivationSystem");
  engine::World& world = GetWorld();
  Each(_newCharacters, [&](Entity character) { world.Add(character, FireBlockedUpdateSystem::Cache()); });
  Each(_characters, [&](Entity character) {
    const engine::Animator* animator = world.Get<AnimatorLink>(character)->Animator.Get();
    if (!animator) return;
    const auto* tags = animator->GetBehaviour<TagsContainer>();
    if (!tags) {
      world.Add(character, NeverBlockedTag());
      return kLog.Error("Can't find TagsContainer behaviour in {AnimatorName}. Please add it on any state.",
                        animator->Object().Name());
    }
    bool& isActive = world.Get<FireBlockedUpdateSystem::Cache>(character)->IsFireBlockingActive;
    isActive = tags->ContainsTag(_tags.EnableFireBlocking) && (isActive || !HasActiveTransition(*animator));
  });
}

// --- AimCollisionControlSystem

namespace {

// Turns a character's aim to what the player sees at the crosshair. `seen` is the world as he saw it.
class AimCorrection {
 public:
  AimCorrection(const engine::World& world, const engine::CollisionWorld& seen, Entity character, AimingState& aiming);
  // Returns whether an obstacle close to the weapon will stop the shots.
  bool Run();

 private:
  bool Cast(Vec3 from, Vec3 to, uint32_t category, HitColliderQuery::HitResult& hit) const;
  bool IsSomebody(Entity entity) const {
    return _world.Has<CharacterState>(entity) && !_world.Has<IsDeadState>(entity);
  }
  void FollowCamera();
  bool AimAtHiddenBody();
  bool AimBesideMuzzle();
  bool FindObstacle();

  const engine::World& _world;
  const engine::CollisionWorld& _seen;
  const Entity _character;
  AimingState& _aiming;
  const float _piercingPower;
  const bool _isBot;                                  // bots have neither camera nor crosshair
  Vec3 _forward;                                      // the line of sight
  std::optional<HitColliderQuery::HitResult> _sight;  // what the player sees at the crosshair
  HitColliderQuery::HitResult _obstacle;
};

float PiercingPowerOf(const engine::World& world, Entity character) {
  const auto* weapon = world.Get<WeaponPredictedState>(world.Get<WeaponLink>(character)->Value);
  return weapon ? weapon->PiercingPower : 0;
}

constexpr float kBeforeSkin = 0.1f;  // metres between a body and the start of shots at it

AimCorrection::AimCorrection(const engine::World& world, const engine::CollisionWorld& seen, Entity character,
                             AimingState& aiming)
    : _world(world),
      _seen(seen),
      _character(character),
      _aiming(aiming),
      _piercingPower(PiercingPowerOf(world, character)),
      _isBot(world.Has<CharacterBotOwner>(character)) {}

bool AimCorrection::Run() {
  const ControlModeType mode = _world.Get<CharacterState>(_character)->ControlModeType;
  if (!_isBot && mode != ControlModeType::AimDownSight && mode != ControlModeType::FirstPerson) FollowCamera();
  _forward = engine::Normalize(_aiming.AimPoint - _aiming.CameraPoint);
  HitColliderQuery::HitResult sight;
  if (Cast(_aiming.CameraPoint, _aiming.AimPoint, CollisionCategory::kQueries, sight)) _sight = sight;
  if (AimAtHiddenBody() || AimBesideMuzzle()) return false;
  if (_sight) _aiming.AimPoint = _sight->Position;
  return FindObstacle();
}

bool AimCorrection::Cast(Vec3 from, Vec3 to, uint32_t category, HitColliderQuery::HitResult& hit) const {
  ClosestHitCollectorIgnoreCasterAndTransparentSurfacesWithOwnerChecks collector(_world, _character, _piercingPower);
  return HitColliderQuery::Query(_world, _seen, from, to, {.belongsTo = category, .collidesWith = kShotsCollideWith},
                                 collector, hit);
}

// Beside a wall, the player's camera is nearer to him than usual. Moves the line of sight there, or shots would go into
// the wall while the crosshair is free.
void AimCorrection::FollowCamera() {
  constexpr float kSize = 0.2f;  // metres between the camera and walls, as in Gameplay/CharacterCameraSetup
  const LocomotionPose pose = _world.Get<LocomotionState>(_character)->Pose;
  const auto& offset = _world.Get<CharacterSettings>(_character)->GetPoseSettings(pose).ThirdPersonAimingCameraOffset;
  const Vec3 forward = engine::Normalize(_aiming.AimPoint - _aiming.CameraPoint);
  const Vec3 right = engine::Rotate(_aiming.AimRotation(), {1, 0, 0});
  const CameraLookAt lookAt{_aiming.CameraPoint, _aiming.CameraPoint - right * offset.Right};
  const Vec3 camera = _aiming.CameraPoint + forward * offset.Forward;
  const FreeView view = FindView(_seen, lookAt, camera, kSize);
  Vec3 way = PushOffWalls(_seen, lookAt, camera, GetWay(lookAt, camera, view.Forward, view.Inwards), kSize);
  way -= forward * engine::Dot(way, forward);
  _aiming.CameraPoint += way;
  _aiming.AimPoint += way;
}

// Somebody who stands against the player is hidden behind the player's own figure, beside crosshair and muzzle.
bool AimCorrection::AimAtHiddenBody() {
  if (_isBot || (_sight && IsSomebody(_sight->Entity))) return false;
  constexpr float kWeapon = 0.9f;  // metres from the chest to the muzzle
  const Vec3 chest{_aiming.EyePosition.x, _aiming.ProjectileSpawnPoint.y, _aiming.EyePosition.z};
  HitColliderQuery::HitResult body;
  if (!Cast(chest, chest + _forward * kWeapon, CollisionCategory::kQueries, body) || !IsSomebody(body.Entity))
    return false;
  _aiming.AimPoint = body.Position + _forward;
  _aiming.ProjectileSpawnPoint = body.Position - _forward * kBeforeSkin;
  return true;
}

// The point that the player sees may lie beside or behind the muzzle: aims beyond it. Somebody at arm's length is shot
// along the player's line of sight. From the muzzle, a shot at the arm that he stabs with would go past his body.
bool AimCorrection::AimBesideMuzzle() {
  if (!_sight) return false;
  const Vec3 muzzle = _aiming.ProjectileSpawnPoint;
  const float ahead =
      engine::Dot(engine::Normalize(_aiming.AimPoint - muzzle), engine::Normalize(_sight->Position - muzzle));
  const float farAside = _isBot ? 0 : 0.97f;  // the cosine of 14 degrees
  const bool isAtArmsLength =
      IsSomebody(_sight->Entity) && ahead < farAside &&
      (!Cast(muzzle, _sight->Position, engine::kAllCategories, _obstacle) || _obstacle.Entity == _sight->Entity);
  if (ahead >= 0 && !isAtArmsLength) return false;
  _aiming.AimPoint = _sight->Position + _forward * engine::Distance(muzzle, _sight->Position);
  if (isAtArmsLength) _aiming.ProjectileSpawnPoint = _sight->Position - _forward * kBeforeSkin;
  return true;
}

// Looks for what stands between the weapon and what the player sees.
bool AimCorrection::FindObstacle() {
  constexpr float kSamePlace = 0.1f;
  const Vec3 muzzle = _aiming.ProjectileSpawnPoint, camera = _aiming.CameraPoint, aim = _aiming.AimPoint;
  if (!Cast(muzzle, aim, engine::kAllCategories, _obstacle) || IsSomebody(_obstacle.Entity)) return false;
  if (_sight && engine::Distance(_obstacle.Position, _sight->Position) <= kSamePlace) return false;
  const float reach = _maxObstacleDistance->FloatValue();
  const bool isNear = reach <= 0 || engine::Distance(muzzle, _obstacle.Position) <= reach;
  if (isNear &&
      GetProjectedDistanceBetweenPoints(camera, aim, _obstacle.Position, aim) > _projectedDiffThreshold->FloatValue()) {
    _aiming.ObstacleCollisionPosition = _obstacle.Position;
    return true;
  }
  // Obstacles that the player isn't warned of don't catch shots that pass them on his line of sight.
  if (!_isBot) _aiming.ProjectileSpawnPoint = camera + _forward * engine::Dot(muzzle - camera, _forward);
  return false;
}

}  // namespace

void AimCollisionControlSystem::Describe(engine::TypeBuilder<AimCollisionControlSystem>& t) {
  t.Base<engine::System>().Mark(net::kDisableInShelter);
}
void AimCollisionControlSystem::Place(engine::SystemPlace& p) {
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
  if (!GetWorld().Physics().History().IsReady()) return;
  Each(_characters, [&](Entity character) {
    if (!GetWorld().Net().ShouldPredict(character, tick)) return;
    const CharacterState& state = *GetWorld().Get<CharacterState>(character);
    const Entity weapon = GetWorld().Get<WeaponLink>(character)->Value;
    GetWorld().Get<AimingState>(character)->ObstacleWarning =
        weapon && state.IsAiming && state.Action == CharacterBase::Action::None && !state.FireBlocked &&
        !GetWorld().Has<MeleeWeaponTag>(weapon) && CheckForClosestCollision(character, tick);
  });
}

bool AimCollisionControlSystem::CheckForClosestCollision(Entity character, uint32_t tick) const {
  const auto* delay = GetWorld().Get<engine::CommandDelay>(character);
  const engine::CollisionWorld& seen = GetWorld().Physics().History().At(tick, delay ? delay->ticks : 0);
  return AimCorrection(GetWorld(), seen, character, *GetWorld().Get<AimingState>(character)).Run();
}

}  // namespace battle
