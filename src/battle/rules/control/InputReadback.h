#pragma once

#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/WeaponState.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/data/GameplayConstantsData.h"
#include "items/events/ContinuousOperationEvents.h"

namespace battle {

class IInteractionDataRepository;

// The results of the last prediction that the player's next input depends on. The character has an
// engine::CommandRing of these beside the ring of its commands.
struct InputReadback {
  enum class CustomYawOperation : uint8_t {
    None = 0,               // the player looks around freely
    Override = 1,           // the character is turned to CustomYaw
    ClampToCustomAngle = 2  // the view stays within YawClampingAngle of CustomYaw
  };

  float OffsetPitch = 0;  // degrees, by which recoil has moved the view
  float OffsetYaw = 0;
  bool ObstacleWarning = false;
  ControlModeType CurrentControlModeType{};
  Weapon::Action WeaponAction = Weapon::Action::Idle;
  int32_t AmmoInClip = -1;  // -1 for weapons without ammunition
  bool IsFiring = false;
  bool WeaponGlowAllowsShooting = false;
  bool WeaponGlowOutsideHipLimitedDistance = false;
  float WeaponMagnification = 0;  // 0 before the first tick
  CustomYawOperation YawOperation{};
  float CustomYaw = 0;  // degrees
  float YawClampingAngle = 0;
};

// For clients: writes the InputReadback after each prediction.
class ReadbackDataForInputSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ReadbackDataForInputSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void RestrictYaw(InputReadback& readback, float yaw, items::InteractionId interactionId, bool isStart) const;

  engine::EntityQuery _characters;
  const items::GameplayConstantsData* _gameplayConstants = nullptr;
  const IInteractionDataRepository* _interactions = nullptr;
};

}  // namespace battle
