#pragma once

#include <cstdint>
#include <string_view>

#include "core/values/UniqueId.h"
#include "engine/base/Random.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"

namespace core {
class ConfigVar;
class ConfigVarManager;
}  // namespace core
namespace engine {
class CollisionWorld;
class World;
}  // namespace engine

namespace ai {

class AIAgent;
struct AiWeaponHandlingSettings;

// Functions for all bots. Yaw and pitch are in degrees; a positive pitch points down.
class AIUtils {
 public:
  // The field of view of a bot. The angles are those of the whole cone, in radians.
  struct FieldOfView {
    engine::Vec3 Position;  // the bot's feet
    engine::Vec3 EyePosition;
    engine::Quat LookRotation;
    float DistanceSq = 0;
    float VerticalAngle = 0;
    float HorizontalAngle = 0;
  };

  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Config variables for tests and tuning.
  static core::ConfigVar* ObstaclesDebugEnable;
  static core::ConfigVar* OnlyDefaultSettingsEnabled;
  static core::ConfigVar* FriendlyFireEnabled;
  static core::ConfigVar* GunPointsAmount;
  static core::ConfigVar* GunPointsRange;
  static core::ConfigVar* VisionDisabled;
  static core::ConfigVar* HearingDisabled;
  static core::ConfigVar* ImpactDisabled;
  static core::ConfigVar* PathFindingEnabled;
  static core::ConfigVar* PermanentSprintEnabled;

  // `direction` needs a length of 1.
  static float GetYaw(engine::Vec3 direction);
  static float GetYaw(const engine::Quat& rotation);
  static float GetPitch(engine::Vec3 direction);

  // Ignores the distance. Targets at the bot's own height are always within the vertical angle.
  static bool InFieldOfView(const FieldOfView& fieldOfView, engine::Vec3 targetPosition);
  // Whether at least one of the two points is in the field of view.
  static bool InFieldOfView(const FieldOfView& fieldOfView, engine::Vec3 bottomPoint, engine::Vec3 upperPoint);

  // Whether anything stops a shot before the target. Ignores objects that the shot pierces and that are transparent.
  // Also true when the line hits nothing at all. Without a target, only obstacles count.
  static bool HasObstaclesOnTheWay(const engine::World& world, const engine::CollisionWorld& collisionWorld,
                                   engine::Entity casterEntity, engine::Entity targetEntity, engine::Vec3 start,
                                   engine::Vec3 end, float piercingPower);
  // The same for one body part of the target.
  static bool HasObstaclesOnTheWay(const engine::World& world, const engine::CollisionWorld& collisionWorld,
                                   engine::Entity casterEntity, engine::Entity targetEntity, engine::Vec3 start,
                                   engine::Vec3 end, int32_t bodyPartId);
  // Whether a shot would reach the target, and also `pointsCount` shots from a ring around the barrel.
  static bool AtGunPoint(const engine::World& world, const engine::CollisionWorld& collisionWorld,
                         engine::Entity casterEntity, engine::Entity targetEntity, engine::Vec3 barrelPoint,
                         engine::Vec3 targetPoint, float piercingPower, float maxDistance, int32_t pointsCount,
                         float pointsRadius);

  // Account ids of bots have a prefix for the type of player.
  static core::UniqueId GetCharacterAccountId();
  // Throws when the result is no valid id.
  static core::UniqueId InjectPlayerTypeToId(const core::UniqueId& id, std::string_view idPrefix);

  static bool IsShootingMissRequired(float accuracy, engine::Xorshift32 random) {
    return accuracy < random.NextFloat();
  }

  // The settings for exactly that weapon type; null when there are none.
  static const AiWeaponHandlingSettings* GetWeaponHandlingSettings(const AIAgent& aiAgent, int32_t weaponType);
  // The settings for that weapon type, otherwise the settings for any type. False when there are none.
  static bool TryGetWeaponHandlingSettings(const AIAgent& aiAgent, int32_t weaponType,
                                           const AiWeaponHandlingSettings*& settings);
};

}  // namespace ai
