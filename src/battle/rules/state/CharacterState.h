#pragma once

#include <cstdint>

#include "battle/rules/state/UserCommands.h"
#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "items/model/DamageData.h"

// The state of characters that other subsystems read. All structs here are components of the character's entity.
namespace battle {

struct CharacterBase {
  core::UniqueId TemplateId;  // of the character's item
  core::UniqueId ItemId;      // the character's item; empty until the server has made it
  // The figure that the player sees from inside. Only on the player's own client; null everywhere else. Not sent.
  engine::Entity FirstPersonVisual;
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

// The character is complete: it has its item, its settings and its capsule.
struct IsCharacterTag {};

// On characters that have died; the dead body keeps it. Server and clients each make their own.
struct IsDeadState {
  enum class AnimationSide : int32_t { Undefined = 0, FromFront = 1, FromBack = 2, FromLeft = 3, FromRight = 4 };
  enum class AnimationType : int32_t { Impact = 1, Blast = 2 };  // value 0: no animation

  AnimationSide ImpactSide = AnimationSide::Undefined;  // from where the deadly hit came
  AnimationType DeathType{};
  engine::Vec3 DeathPosition;
  int32_t DeathRandomizer = 0;          // chooses among the animations
  bool RagdollEnabled = false;          // physics takes the body over, after its death animation
  bool RagdollSpawned = false;          // the ragdoll can take the body over now
  bool EnableRagdollInstantly = false;  // without an animation
  bool IsSpawnedDead = false;           // this side has never seen the character alive
  uint32_t Tick = 0;
};
// The server has confirmed the death. A client adds IsDeadState without this tag when it predicts a death.
struct IsDeadTag {};

// On characters that the AI controls.
struct CharacterBotOwner {
  engine::Entity Value;  // the entity of the AI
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
  core::UniqueId ActiveEquipmentId;      // the item in the character's hands
  core::UniqueId NextActiveEquipmentId;  // the item that the character takes into its hands next
  core::UniqueId ActiveThrowableId;
  core::UniqueId ActiveItemTemplateId;  // the item that the character shows in its hands during an action
  int32_t InteractionAnimationType = -1;
  int32_t InteractionAnimationParam1 = -1;
  bool IsAiming = false;
  bool FireBlocked = false;  // an obstacle is right in front of the weapon
  float LockedYaw = 0;       // the yaw while the character can't turn; not sent

  void SetAction(CharacterBase::Action action, uint32_t tick, float duration) {
    Action = action;
    ActionStartTick = tick;
    ActionDuration = duration;
  }
  void ResetInteractionState() { InteractionAnimationType = InteractionAnimationParam1 = -1; }
};

// Sent only to the client of the character's player, which predicts the character.
struct CharacterPredictedState {
  core::UniqueId InteractableId;  // the item that the character searches, takes apart or uses
  items::CharacterAbilities BlockedAbilities = items::CharacterAbilities::None;
  bool IsRotationAllowed = true;
};

// --- Not sent: each world has its own values

struct CharacterCommands {
  UserCommands CurrentCommands;  // of this tick
  UserCommands PrevCommands;     // of the tick before

  bool IsButton(Buttons::Keys button) const { return CurrentCommands.Buttons.IsPressed(button); }
  // Whether the button was pressed in this tick, and not in the tick before.
  bool IsButtonDown(Buttons::Keys button) const { return IsButton(button) && !PrevCommands.Buttons.IsPressed(button); }
};

struct CharacterAbilitiesState {
  uint32_t RestrictedTick = 0;  // when the player last wanted an ability that was blocked
  items::CharacterAbilities Want = items::CharacterAbilities::None;
  items::CharacterAbilities Can = items::CharacterAbilities::None;

  void Reset() { Want = Can = items::CharacterAbilities::None; }
  // Whether the character wants one of the abilities, and all of them are blocked.
  bool IsRestrictedFor(items::CharacterAbilities abilities) const {
    return HasAny(Want, abilities) && !HasAny(Can, abilities);
  }
};

}  // namespace battle
