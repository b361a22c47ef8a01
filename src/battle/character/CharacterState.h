#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"

// What others read of characters. All of these are components of the character's entity.
namespace battle {

struct CharacterBase {};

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
  battle::ControlModeType ControlModeType = ControlModeType::None;
  core::UniqueId ActiveEquipmentId;  // the item in its hands
};

}  // namespace battle
