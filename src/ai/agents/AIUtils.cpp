/*
 * Helpers that bots share: angles and field-of-view checks, ray tests for lines of fire, bot
 * account ids and the lookup of weapon settings. The static config variables are the only state,
 * and RegisterConfigVars has to run before anything reads them. AtGunPoint casts several parallel
 * rays through the first HasObstaclesOnTheWay; the second overload tests a single body part.
 * TryGetWeaponHandlingSettings adds a fallback to GetWeaponHandlingSettings.
 */
#include "ai/agents/AIUtils.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "ai/agents/AIAgent.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/world/HitCollectors.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "core/config/ConfigVarManager.h"
#include "core/values/MathUtils.h"
#include "engine/base/DetMath.h"
#include "engine/base/Error.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"

namespace ai {

using battle::HitColliderQuery::HitResult;
using engine::Vec3;

namespace {

constexpr std::string_view kBotAccountPrefix = "bbbbbbbb-";
constexpr float kDegrees = 57.29578f;

// Rays against the map and whole characters, and against the map and the hit boxes of body parts.
constexpr engine::CollisionFilter kAnybody{
    .belongsTo = battle::CollisionCategory::kQueries,
    .collidesWith = battle::CollisionCategory::kMap | battle::CollisionCategory::kCharacters};
constexpr engine::CollisionFilter kBodyParts{
    .belongsTo = battle::CollisionCategory::kQueries,
    .collidesWith = battle::CollisionCategory::kMap | battle::CollisionCategory::kHitBoxes};

// Drops the height and scales the rest to length 1, so that the dot product of two results is the
// cosine of the horizontal angle alone.
Vec3 Level(Vec3 v) {
  return engine::Normalize(Vec3{v.x, 0, v.z});
}

// Returns the direction relative to the heading.
Vec3 SeenFrom(Vec3 heading, Vec3 direction) {
  // The inverse rotation turns the heading onto the forward axis. Directions seen from their own
  // headings then differ only in pitch, which InFieldOfView needs for its vertical check.
  return engine::Rotate(engine::Inverse(engine::Quat::LookRotation(heading)), direction);
}

}  // namespace

core::ConfigVar* AIUtils::ObstaclesDebugEnable;
core::ConfigVar* AIUtils::OnlyDefaultSettingsEnabled;
core::ConfigVar* AIUtils::FriendlyFireEnabled;
core::ConfigVar* AIUtils::GunPointsAmount;
core::ConfigVar* AIUtils::GunPointsRange;
core::ConfigVar* AIUtils::VisionDisabled;
core::ConfigVar* AIUtils::HearingDisabled;
core::ConfigVar* AIUtils::ImpactDisabled;
core::ConfigVar* AIUtils::PathFindingEnabled;
core::ConfigVar* AIUtils::PermanentSprintEnabled;

void AIUtils::RegisterConfigVars(core::ConfigVarManager& vars) {
  constexpr auto kToServer = core::ConfigVar::Flag::SendToServer;
  vars.RegisterConfigVar(ObstaclesDebugEnable,
                         {"ai.debug_obstacles_enable", "false", "Enables obstacles raycast debugging"});
  vars.RegisterConfigVar(OnlyDefaultSettingsEnabled, {"ai.only_default_settings_enable", "false",
                                                      "Enables only default settings preset for all bots"});
  vars.RegisterConfigVar(FriendlyFireEnabled,
                         {"ai.friendly_fire_enable", "false", "Force enables friendly fire for AI"});
  vars.RegisterConfigVar(GunPointsAmount, {"ai.gun_points_amount", "3",
                                           "Amount of points around barrel to check obstacles on the projectile way"});
  vars.RegisterConfigVar(GunPointsRange, {"ai.gun_points_radius", "0.04",
                                          "Radius of points around barrel to check obstacles on the projectile way"});
  vars.RegisterConfigVar(VisionDisabled,
                         {"ai.detecting_from_sight_disable", "false", "Disables vision for all ai players", kToServer});
  vars.RegisterConfigVar(HearingDisabled, {"ai.detecting_from_sound_disable", "false",
                                           "Disables detecting of sounds for all ai players", kToServer});
  vars.RegisterConfigVar(ImpactDisabled, {"ai.detecting_from_impact_disable", "false",
                                          "Disables detecting of impacts for all ai players", kToServer});
  vars.RegisterConfigVar(PathFindingEnabled, {"ai.path_finding_enable", "true", "Enables AI path finding", kToServer});
  vars.RegisterConfigVar(PermanentSprintEnabled,
                         {"ai.permanent_sprint_enable", "false", "Enables AI permanent sprint", kToServer});
}

// --- Directions

float AIUtils::GetYaw(Vec3 direction) {
  // 0 is along +Z and 90 along +X: (1, 0, 0) gives atan2(1, 0), a quarter turn. The result lies
  // between -180 and 180.
  return engine::det::Atan2(direction.x, direction.z) * kDegrees;
}

float AIUtils::GetYaw(const engine::Quat& rotation) {
  return GetYaw(engine::ForwardOf(rotation));
}

float AIUtils::GetPitch(Vec3 direction) {
  // Rounding can leave y slightly above 1 or below -1, where asin has no result, hence the clamp.
  // The minus makes down positive: y = -0.5 gives 30 degrees.
  return -engine::det::Asin(std::clamp(direction.y, -1.0f, 1.0f)) * kDegrees;
}

bool AIUtils::InFieldOfView(const FieldOfView& fieldOfView, Vec3 targetPosition) {
  const Vec3 way = targetPosition - fieldOfView.Position;
  const Vec3 heading = Level(way);
  const Vec3 look = engine::ForwardOf(fieldOfView.LookRotation);
  const Vec3 lookHeading = Level(look);
  // A larger cosine means a smaller angle. Half of the cone lies on each side of the look: 90
  // degrees allow 45 to the left and 45 to the right.
  if (engine::Dot(heading, lookHeading) < engine::det::Cos(fieldOfView.HorizontalAngle / 2)) return false;

  // Zero while the target is between feet and eyes, otherwise the signed distance to the nearer of
  // the two. With feet at 0 and eyes at 1.7, a target at 1 gives 0, one at 2.7 gives 1 and one at
  // -1 gives -1.
  const float height =
      targetPosition.y - core::MathUtils::Clamp(targetPosition.y, fieldOfView.Position.y, fieldOfView.EyePosition.y);
  const Vec3 direction = engine::Normalize(Vec3{way.x, height, way.z});
  // Each direction is turned by its own heading, so only the pitch counts: a look 20 degrees down
  // and a target 10 degrees up make 30 degrees, whatever their headings.
  const float cosine = engine::Dot(SeenFrom(lookHeading, look), SeenFrom(heading, direction));
  const float limit = engine::det::Cos(fieldOfView.VerticalAngle / 2);
  // The tolerance keeps a target on the very edge of the cone inside despite rounding.
  return cosine > limit || std::abs(cosine - limit) <= 0.0001f;
}

bool AIUtils::InFieldOfView(const FieldOfView& fieldOfView, Vec3 bottomPoint, Vec3 upperPoint) {
  return InFieldOfView(fieldOfView, bottomPoint) || InFieldOfView(fieldOfView, upperPoint);
}

// --- Lines of fire

bool AIUtils::HasObstaclesOnTheWay(const engine::World& world, const engine::CollisionWorld& collisionWorld,
                                   engine::Entity casterEntity, engine::Entity targetEntity, Vec3 start, Vec3 end,
                                   float piercingPower) {
  battle::ClosestHitCollectorIgnoreCasterAndTransparentSurfaces collector(world, casterEntity, piercingPower);
  HitResult hit;
  if (battle::HitColliderQuery::Query(world, collisionWorld, start, end, kAnybody, collector, hit))
    return hit.Entity != targetEntity;
  // The ray hit nothing: with a target, the shot misses it and counts as blocked; without one, the
  // way is free.
  return static_cast<bool>(targetEntity);
}

bool AIUtils::HasObstaclesOnTheWay(const engine::World& world, const engine::CollisionWorld& collisionWorld,
                                   engine::Entity casterEntity, engine::Entity targetEntity, Vec3 start, Vec3 end,
                                   int32_t bodyPartId) {
  battle::BodyPartHitCollector collector(world, casterEntity, targetEntity, bodyPartId);
  HitResult hit;
  // Here a ray that hits nothing counts as blocked even without a target, unlike in the overload
  // above.
  return !battle::HitColliderQuery::Query(world, collisionWorld, start, end, kBodyParts, collector, hit) ||
         hit.Entity != targetEntity;
}

bool AIUtils::AtGunPoint(const engine::World& world, const engine::CollisionWorld& collisionWorld,
                         engine::Entity casterEntity, engine::Entity targetEntity, Vec3 barrelPoint, Vec3 targetPoint,
                         float piercingPower, float maxDistance, int32_t pointsCount, float pointsRadius) {
  const Vec3 direction = engine::Normalize(targetPoint - barrelPoint);
  // Each ray runs maxDistance along the same direction and doesn't end at targetPoint, so a target
  // beyond that distance counts as not reached.
  const auto isFree = [&](Vec3 start) {
    return !HasObstaclesOnTheWay(world, collisionWorld, casterEntity, targetEntity, start,
                                 start + direction * maxDistance, piercingPower);
  };
  if (!isFree(barrelPoint)) return false;
  const engine::Quat rotation = engine::Quat::LookRotation(direction);
  for (int32_t i = 0; i < pointsCount; ++i) {
    constexpr float kPi = std::numbers::pi_v<float>;
    // Spreads the points evenly, starting at the top: 3 points lie at 90, 210 and 330 degrees.
    // With a count of 0 the loop is skipped and the barrel's own ray decides.
    const float angle = kPi / 2 + static_cast<float>(i) * 2 * kPi / static_cast<float>(pointsCount);
    const Vec3 offset = engine::Rotate(rotation, {engine::det::Cos(angle), engine::det::Sin(angle), 0});
    if (!isFree(barrelPoint + offset * pointsRadius)) return false;
  }
  return true;
}

// --- Account ids and weapon settings

core::UniqueId AIUtils::GetCharacterAccountId() {
  return InjectPlayerTypeToId(core::UniqueId::New(), kBotAccountPrefix);
}

core::UniqueId AIUtils::InjectPlayerTypeToId(const core::UniqueId& id, std::string_view idPrefix) {
  std::string text = id.ToString();
  // Overwrites as many characters as the prefix has, so the length stays the same and the rest
  // still tells the ids apart: 12345678-9abc... becomes bbbbbbbb-9abc... with the bots' prefix.
  text.replace(0, idPrefix.size(), idPrefix);
  const auto marked = core::UniqueId::Parse(text);
  if (!marked) throw engine::Argument("No id can begin with " + std::string(idPrefix));
  return *marked;
}

const AiWeaponHandlingSettings* AIUtils::GetWeaponHandlingSettings(const AIAgent& aiAgent, int32_t weaponType) {
  const auto& all = aiAgent.WeaponsSettings.AiWeaponsHandlingSettings;
  const auto found = std::ranges::find(all, weaponType, &AiWeaponHandlingSettings::WeaponType);
  return found == all.end() ? nullptr : &*found;
}

bool AIUtils::TryGetWeaponHandlingSettings(const AIAgent& aiAgent, int32_t weaponType,
                                           const AiWeaponHandlingSettings*& settings) {
  settings = GetWeaponHandlingSettings(aiAgent, weaponType);
  // Type 0 holds the settings for any weapon. If there are none either, settings ends up null and
  // the result is false.
  if (!settings) settings = GetWeaponHandlingSettings(aiAgent, 0);
  return settings != nullptr;
}

}  // namespace ai
