/*
 * Replaces weak look input with a turn towards the chest of a character near the middle of the
 * view. ApplyAssistInput takes the limits for the weapon's type from SetupAimAssistSettings, gives
 * up if assistance is disabled or the player steers too strongly, and otherwise scales the
 * direction found by FindNearestEnemy. That search applies its cheap distance and angle tests
 * first and leaves the physics query to the end. RegisterConfigVars has to run before
 * AimAssistConfigEnabled.
 */
#include "battle/rules/control/AimAssist.h"

#include <cmath>
#include <limits>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/damage/BodyPartLink.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/world/HitCollectors.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"

namespace battle {

using engine::Entity;
using engine::Vec3;

namespace {

core::ConfigVar* _aimAssistEnabled;
constexpr float kEpsilon = 1.1920929e-7f;

}  // namespace

AimAssistController::AimAssistController(const items::GameplayConstantsData& constants, engine::World& world)
    : _constants(constants),
      _world(world),
      _characters(world.NewQuery().All<CharacterState, engine::Position>().None<IsDeadState>()) {}

void AimAssistController::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_aimAssistEnabled, {"character.aim_assist_enabled", "true", "Aim assist enabled"});
}

bool AimAssistController::AimAssistConfigEnabled() {
  return _aimAssistEnabled->BoolValue();
}

const AimAssistController::CalculatedAimAssistParameters& AimAssistController::SetupAimAssistSettings(
    int32_t aimAssistType) {
  // The cache is keyed by type alone, so changed constants show only after another type has been
  // asked for.
  if (_parameters && _parameters->Type == aimAssistType) return *_parameters;
  using enum items::AimAssistType;
  constexpr float kRadians = 0.017453292f;
  const items::AimAssistSettings settings = _constants.AimAssistSettings.GetSetting(aimAssistType);
  // Assigns the whole struct, so that no limit of the previous type remains, such as a cone's
  // angle when a cylinder follows.
  _parameters = {.Type = aimAssistType, .Disabled = settings.DetectionType == Disabled};
  if (_parameters->Disabled) return *_parameters;
  const float input = settings.MinInputValueToStopAimAssist;
  _parameters->MaxDistanceSquare = settings.MaxDistance * settings.MaxDistance;
  // ConeAngle is measured from the middle of the view: 10 degrees give a cosine of about 0.985,
  // and targets below that are outside. Other types keep -1, which excludes nothing.
  if (settings.DetectionType == Cone) _parameters->MaxAngleCos = std::cos(settings.ConeAngle * kRadians);
  _parameters->MaxRadiusSquare = settings.DetectionType == Cylinder ? settings.CylinderRadius * settings.CylinderRadius
                                                                    : std::numeric_limits<float>::max();
  _parameters->TurnSpeed = settings.TurnSpeed;
  _parameters->InputMagnitudeSquare = input * input;
  return *_parameters;
}

void AimAssistController::ApplyAssistInput(engine::Vec2& look, Entity character, const engine::Pose& camera,
                                           float seconds, int32_t aimAssistType) {
  const CalculatedAimAssistParameters& parameters = SetupAimAssistSettings(aimAssistType);
  // Both sides are squared. With a limit of 0.5, a look of (0.3, 0.3) gives 0.18 against 0.25 and
  // is assisted, while (0.6, 0) gives 0.36 and is left to the player.
  if (parameters.Disabled || LengthSquared(look) > parameters.InputMagnitudeSquare) return;
  const Enemy enemy = FindNearestEnemy(character, camera, aimAssistType);
  // Overwrites the player's input instead of adding to it: a speed of 20 over 0.05 seconds turns
  // by 1 degree. On target, Input is 0 and the view stands still. Without a target, look stays as
  // it was.
  if (enemy.Entity) look = enemy.Input * parameters.TurnSpeed * seconds;
}

AimAssistController::Enemy AimAssistController::FindNearestEnemy(Entity character, const engine::Pose& camera,
                                                                 int32_t aimAssistType) {
  const CalculatedAimAssistParameters& parameters = SetupAimAssistSettings(aimAssistType);
  Enemy best;
  const auto* aiming = _world.Get<AimingState>(character);
  if (!aiming || std::abs(aiming->OffsetYaw) > kEpsilon || std::abs(aiming->OffsetPitch) > kEpsilon) return best;
  // Also ends the search for disabled types, whose radius stays 0, when this method is called
  // directly.
  if (parameters.MaxRadiusSquare < kEpsilon) return best;
  const Vec3 forward = ForwardOf(camera.rotation);
  // The camera moves around the character with each turn. A target that is nearer to the character than the camera
  // would escape from the middle of the view, which would end at the ground.
  const float nearest = DistanceSquared(aiming->EyePosition, camera.position);
  Each(_characters, [&](Entity candidate) {
    const Vec3 position = _world.Get<engine::Position>(candidate)->value;
    if (candidate == character || LengthSquared(position - camera.position) > parameters.MaxDistanceSquare) return;
    const std::optional<Vec3> chest = FindChest(candidate);
    if (!chest) return;
    if (DistanceSquared(aiming->EyePosition, *chest) < nearest) return;
    const Vec3 way = *chest - camera.position, direction = engine::Normalize(way);
    const float cosine = Dot(direction, forward);
    // The test against 0 matters for cylinders: the distance from the axis below is the same for a
    // target behind the camera as for one in front.
    if (cosine < parameters.MaxAngleCos || cosine < 0) return;
    // The squared distance of the chest from the view's axis. At 10 units and a cosine of 0.995 it
    // is 100 * (1 - 0.990), so about 1 unit off the axis.
    if (LengthSquared(way) * (1 - cosine * cosine) > parameters.MaxRadiusSquare) return;
    // A larger cosine is nearer to the middle. Placed before IsVisible, so that only candidates
    // that would win cost a physics query.
    if (best.Entity && cosine <= best.AngleCos) return;
    if (!IsVisible(character, candidate, *chest)) return;

    best = {candidate, {}, cosine};
    constexpr float kOnTarget = 0.0001f;  // the squared sine of the angle
    const Vec3 axis = Cross(forward, direction);
    // The limit is a sine of 0.01, about 0.6 degrees. It also keeps Normalize away from a vector
    // of almost no length.
    if (LengthSquared(axis) < kOnTarget) return;
    const Vec3 turn = engine::Normalize(axis);
    // The axis is perpendicular to the view, so its shares along up and right keep the full length
    // of 1. A turn about up moves the view to the right; one about right moves it down, hence the
    // minus.
    best.Input = {Dot(turn, UpOf(camera.rotation)), -Dot(turn, RightOf(camera.rotation))};
  });
  return best;
}

std::optional<Vec3> AimAssistController::FindChest(Entity character) const {
  const auto* members = _world.Get<engine::LinkedEntities>(character);
  if (!members) return {};
  for (const engine::LinkedEntity& member : *members) {
    const auto* part = _world.Get<BodyPartLink>(member.value);
    const auto* collider = _world.Get<engine::Collider>(member.value);
    if (!part || part->Id != 0 || !collider) continue;
    return TransformPoint(PoseOf(_world, member.value), collider->LocalBounds().Center());
  }
  return {};
}

// Tests the line from the barrel, not from the camera, so a target that is seen but that the
// weapon cannot reach is refused. Hitting nothing counts as visible. The character must have an
// AimingState, which FindNearestEnemy has checked.
bool AimAssistController::IsVisible(Entity character, Entity target, Vec3 point) const {
  ClosestHitCollectorIgnoreCasterAndTransparentSurfacesWithOwnerChecks collector(_world, character, 0);
  HitColliderQuery::HitResult hit;
  return !HitColliderQuery::Query(
             _world, _world.Physics().Collisions(), _world.Get<AimingState>(character)->BarrelPoint, point,
             {.belongsTo = CollisionCategory::kQueries, .collidesWith = kShotsCollideWith}, collector, hit) ||
         hit.Entity == target;
}

}  // namespace battle
