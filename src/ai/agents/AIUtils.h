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

// What all that bots do has in common. Yaw and pitch are degrees, a positive pitch looks down.
class AIUtils {
 public:
  // What one bot can see. The angles, in radians, are those of the whole cone.
  struct FieldOfView {
    engine::Vec3 Position;  // of its feet
    engine::Vec3 EyePosition;
    engine::Quat LookRotation;
    float DistanceSq = 0;
    float VerticalAngle = 0;
    float HorizontalAngle = 0;
  };

  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Switches for tests and tuning.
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

  // Of a direction of length 1.
  static float GetYaw(engine::Vec3 direction);
  static float GetYaw(const engine::Quat& rotation);
  static float GetPitch(engine::Vec3 direction);

  // The distance isn't looked at. What is as high as the bot itself is never too high or too low.
  static bool InFieldOfView(const FieldOfView& fieldOfView, engine::Vec3 targetPosition);
  // Either point will do.
  static bool InFieldOfView(const FieldOfView& fieldOfView, engine::Vec3 bottomPoint, engine::Vec3 upperPoint);

  // Whether something stops the line before it reaches the target; what the shot would pierce and see through doesn't.
  // A line that hits nothing misses the target, too. Without a target only hits count.
  static bool HasObstaclesOnTheWay(const engine::World& world, const engine::CollisionWorld& collisionWorld,
                                   engine::Entity casterEntity, engine::Entity targetEntity, engine::Vec3 start,
                                   engine::Vec3 end, float piercingPower);
  // The same for one part of the target's body.
  static bool HasObstaclesOnTheWay(const engine::World& world, const engine::CollisionWorld& collisionWorld,
                                   engine::Entity casterEntity, engine::Entity targetEntity, engine::Vec3 start,
                                   engine::Vec3 end, int32_t bodyPartId);
  // Whether a shot would reach the target, and as many others that start on a ring around the barrel.
  static bool AtGunPoint(const engine::World& world, const engine::CollisionWorld& collisionWorld,
                         engine::Entity casterEntity, engine::Entity targetEntity, engine::Vec3 barrelPoint,
                         engine::Vec3 targetPoint, float piercingPower, float maxDistance, int32_t pointsCount,
                         float pointsRadius);

  // Accounts of bots can be told by their first characters.
  static core::UniqueId GetCharacterAccountId();
  // Throws when the text is no id any more.
  static core::UniqueId InjectPlayerTypeToId(const core::UniqueId& id, std::string_view idPrefix);

  static bool IsShootingMissRequired(float accuracy, engine::Xorshift32 random) {
    return accuracy < random.NextFloat();
  }

  // Of exactly that type; null: none.
  static const AiWeaponHandlingSettings* GetWeaponHandlingSettings(const AIAgent& aiAgent, int32_t weaponType);
  // Of that type, else those for any. False: none.
  static bool TryGetWeaponHandlingSettings(const AIAgent& aiAgent, int32_t weaponType,
                                           const AiWeaponHandlingSettings*& settings);
};

}  // namespace ai
