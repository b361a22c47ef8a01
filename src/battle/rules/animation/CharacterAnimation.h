#pragma once

#include "battle/rules/state/CharacterState.h"
#include "battle/stage/animation/AnimatorParameterIds.h"
#include "engine/entity/System.h"
#include "engine/entity/SystemGroup.h"
#include "engine/scope/EntryPoints.h"

namespace battle {

struct CharacterAnimationSettingsData;

// Writes the parameters of characters' animators, after all that characters do in a tick.
class CharacterAnimationUpdateSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(CharacterAnimationUpdateSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Turns the speed of characters into the playback speed of their move animations: 1 is the speed that these were made
// for. Server and clients each do so for the characters that they simulate; clients receive it for other characters.
class CharacterMovementAnimationUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterMovementAnimationUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
};

// Passes the state of each character to the animator of its figure, in each update. An action that is seen in several
// updates sets its trigger once.
class CharacterAnimationUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterAnimationUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  // On each character that has an animator: what this has been told.
  struct State {
    uint32_t LastDeathTick = 0;
    uint32_t LastActionTick = 0;  // start of the last action, of character or weapon, that has set a trigger
    uint32_t LastLocomotionPhaseTick = 0;
    engine::Quat LastRotation;
    float TurnMagnitude = 0;
    float ArmsAimingAngle = 0;     // degrees; follows the aim a little late
    int32_t WeaponHandleType = 0;  // of the last weapon in hand, as is WeaponRemoveType
    int32_t WeaponRemoveType = 0;
    bool IsInteracting = false;
  };

 private:
  struct Character;  // the one that is being animated

  void OnCreate() override;
  void OnUpdate() override;
  void Animate(engine::Entity entity);
  void WriteDeath(Character& character, const IsDeadState& death) const;
  void WriteInteraction(Character& character) const;
  void WriteThrowable(Character& character) const;
  void WriteWeapon(Character& character) const;
  void WriteEmptyHands(Character& character) const;

  engine::EntityQuery _characters;
  const CharacterAnimationSettingsData* _settings = nullptr;
  AnimatorParameterIds _ids;
};

}  // namespace battle
