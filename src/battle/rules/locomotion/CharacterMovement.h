#pragma once

#include <cstdint>

#include "battle/rules/state/LocomotionState.h"
#include "engine/math/Types.h"
#include "engine/physics/CollisionFilter.h"

// How a character moves in one tick. All structs here are components of the character.
namespace battle {

// The movement that locomotion asks for.
struct MovementRequest {
  engine::Vec3 Velocity;  // gravity included
  engine::Vec3 StartPosition;
  engine::Quat Rotation;
  bool CheckSupport = true;      // follows the ground
  bool IgnoreCollision = false;  // an animation moves the character through everything
};

// The movement that was possible.
struct MoveResult {
  engine::Vec3 Velocity;  // relative to the ground, which may move itself
  engine::Vec3 Position;
  engine::Quat Rotation;
  battle::SupportGroundState SupportGroundState{};
};

struct MovablePhysicalBody {
  engine::Vec3 Gravity;
  float Mass = 0;
  float GroundDescentFactor = 0;  // factor for the speed of ground that moves down
  float SkinWidth = 0;            // distance kept from all other bodies
  float ContactTolerance = 0;
  float MaxSlope = 0;  // radians
  float MaxMovementSpeed = 0;
  int32_t MaxIterations = 0;
  bool AffectPhysicsBodies = false;  // pushes bodies that it runs into
  engine::CollisionFilter CollisionFilter;
};

}  // namespace battle
