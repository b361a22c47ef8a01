#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"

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
  battle::ControlModeType ControlModeType = ControlModeType::None;
  core::UniqueId ActiveEquipmentId;  // the item in its hands
};

// What a character shows of an operation on items that takes its time. Not replicated: each side has its own.
struct ContinuousOperationState {
  int32_t OperationId = -1;  // -1 before the first one
  bool IsActive = false;
};

}  // namespace battle
