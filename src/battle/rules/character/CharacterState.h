#pragma once

#include <cstdint>

#include "battle/rules/input/UserCommands.h"
#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "items/damage/DamageData.h"

// What others read of characters. All of these are components of the character's entity.
namespace battle {

struct CharacterBase {
  core::UniqueId TemplateId;  // of its item
  core::UniqueId ItemId;      // empty until the server has made it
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

// Its item, settings and capsule are there.
struct IsCharacterTag {};

// From the moment of its death; the body stays. Each side makes its own.
struct IsDeadState {
  enum class AnimationSide : int32_t { Undefined = 0, FromFront = 1, FromBack = 2, FromLeft = 3, FromRight = 4 };
  enum class AnimationType : int32_t { Impact = 1, Blast = 2 };  // 0: none

  AnimationSide ImpactSide = AnimationSide::Undefined;  // where the deadly hit came from
  AnimationType DeathType{};
  engine::Vec3 DeathPosition;
  int32_t DeathRandomizer = 0;          // chooses among the animations
  bool RagdollEnabled = false;          // physics takes the body over, after its death animation
  bool RagdollSpawned = false;          // and can do so now
  bool EnableRagdollInstantly = false;  // without an animation
  bool IsSpawnedDead = false;           // nobody here has seen it alive
  uint32_t Tick = 0;
};
// The server says so. Without it a client only foresees the death.
struct IsDeadTag {};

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
  core::UniqueId ActiveThrowableId;
  core::UniqueId ActiveItemTemplateId;  // shown in its hands while it does something with it
  int32_t InteractionAnimationType = -1;
  int32_t InteractionAnimationParam1 = -1;
  bool IsAiming = false;
  bool FireBlocked = false;  // there is something right before the weapon
  float LockedYaw = 0;       // while it can't turn; not sent

  void SetAction(CharacterBase::Action action, uint32_t tick, float duration) {
    Action = action;
    ActionStartTick = tick;
    ActionDuration = duration;
  }
  void ResetInteractionState() { InteractionAnimationType = InteractionAnimationParam1 = -1; }
};

// Sent only to the player's own client, which plays it ahead.
struct CharacterPredictedState {
  core::UniqueId InteractableId;  // the item that it searches, takes apart or uses
  items::CharacterAbilities BlockedAbilities = items::CharacterAbilities::None;
  bool IsRotationAllowed = true;
};

// --- Not sent: each world has its own

struct CharacterCommands {
  UserCommands CurrentCommands;  // of this tick
  UserCommands PrevCommands;     // of the one before

  bool IsButton(Buttons::Keys button) const { return CurrentCommands.Buttons.IsPressed(button); }
  // It was pressed in this tick.
  bool IsButtonDown(Buttons::Keys button) const { return IsButton(button) && !PrevCommands.Buttons.IsPressed(button); }
};

struct CharacterAbilitiesState {
  uint32_t RestrictedTick = 0;  // when the player last wanted what wasn't allowed
  items::CharacterAbilities Want = items::CharacterAbilities::None;
  items::CharacterAbilities Can = items::CharacterAbilities::None;

  void Reset() { Want = Can = items::CharacterAbilities::None; }
  // Wants one of them and is allowed none.
  bool IsRestrictedFor(items::CharacterAbilities abilities) const {
    return items::HasAbility(Want, abilities) && !items::HasAbility(Can, abilities);
  }
};

}  // namespace battle
