#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "items/damage/DamageData.h"

// What others read of characters. All of these are components of the character's entity.
namespace battle {

struct CharacterBase {
  enum class Action : int32_t {
    None = 0,
    RemoveEquipment = 1,
    TakeEquipment = 2,
    PerformingInteraction = 3,
    ThrowTake = 4,
    ThrowAttack = 5,
    ThrowEndAttack = 6,
    ClimbLadder = 7,
    StunPerforming = 8,
    BeforeContinuousOperation = 9,
    PerformingContinuousOperation = 10,
    AfterContinuousOperation = 11
  };
};

// From the moment of its death; the body stays.
struct IsDeadState {};

// A character that no person plays.
struct CharacterBotOwner {
  engine::Entity Value;  // who thinks for it
};

enum class ControlModeType : int32_t {
  None = 0,
  ThirdPerson = 1,
  FirstPerson = 2,
  AimDownSight = 3,
  Sprint = 4,
  ThirdPersonAimDownSight = 5
};

struct CharacterState {
  CharacterBase::Action Action = CharacterBase::Action::None;
  uint32_t ActionStartTick = 0;
  float ActionDuration = 0;  // seconds
  battle::ControlModeType ControlModeType = ControlModeType::None;
  core::UniqueId ActiveEquipmentId;      // the item in its hands
  core::UniqueId NextActiveEquipmentId;  // the one that takes its place
  int32_t InteractionAnimationType = -1;
  int32_t InteractionAnimationParam1 = -1;

  void SetAction(CharacterBase::Action action, uint32_t tick, float duration) {
    Action = action;
    ActionStartTick = tick;
    ActionDuration = duration;
  }
  void ResetInteractionState() { InteractionAnimationType = InteractionAnimationParam1 = -1; }
};

// What only the player's own client plays ahead.
struct CharacterPredictedState {
  items::CharacterAbilities BlockedAbilities = items::CharacterAbilities::None;
  bool IsRotationAllowed = true;
};

// Where it looks, in degrees.
struct AimingState {
  float ViewYaw = 0;
};

}  // namespace battle
