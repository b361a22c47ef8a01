#pragma once

#include <cstdint>
#include <optional>

#include "engine/entity/World.h"
#include "engine/math/Types.h"
#include "items/data/GameplayConstantsData.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// Turns the view towards the chest of the living character nearest to its centre, while the player steers little or not
// at all. The weapon decides how strongly, and how far away the target may be.
class AimAssistController {
 public:
  AimAssistController(const items::GameplayConstantsData& constants, engine::World& world);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  static bool AimAssistConfigEnabled();  // with false, players have no such option

  // `look` is the movement of the view in this update, in degrees: to the right, and up.
  void ApplyAssistInput(engine::Vec2& look, engine::Entity character, const engine::Pose& camera, float seconds,
                        int32_t aimAssistType);

  struct Enemy {
    engine::Entity Entity;  // null when there is none
    engine::Vec2 Input;     // the way to turn: 1 long, or 0 when the view is on the target
    float AngleCos = 0;     // between the view and the way to the target
  };
  Enemy FindNearestEnemy(engine::Entity character, const engine::Pose& camera, int32_t aimAssistType);

 private:
  struct CalculatedAimAssistParameters {
    int32_t Type = 0;
    bool Disabled = false;
    float MaxDistanceSquare = 0;
    float MaxAngleCos = -1;
    float MaxRadiusSquare = 0;
    float TurnSpeed = 0;  // degrees a second
    float InputMagnitudeSquare = 0;
  };

  const CalculatedAimAssistParameters& SetupAimAssistSettings(int32_t aimAssistType);
  // The chest's middle; none without a hit box for it.
  std::optional<engine::Vec3> FindChest(engine::Entity character) const;
  bool IsVisible(engine::Entity character, engine::Entity target, engine::Vec3 point) const;

  const items::GameplayConstantsData& _constants;
  engine::World& _world;
  engine::EntityQuery _characters;
  std::optional<CalculatedAimAssistParameters> _parameters;  // of the last weapon type
};

}  // namespace battle
