#pragma once

#include <cstdint>

#include "battle/rules/locomotion/LocomotionState.h"
#include "engine/math/Types.h"
#include "engine/physics/CollisionFilter.h"

// How a character moves in one tick. All of these are components of it.
namespace battle {

// What locomotion wants.
struct MovementRequest {
  engine::Vec3 Velocity;  // gravity included
  engine::Vec3 StartPosition;
  engine::Quat Rotation;
  bool CheckSupport = true;      // follows the ground
  bool IgnoreCollision = false;  // an animation moves the character
};

// What came of it.
struct MoveResult {
  engine::Vec3 Velocity;  // against the ground, which may move itself
  engine::Vec3 Position;
  engine::Quat Rotation;
  battle::SupportGroundState SupportGroundState{};
};

struct MovablePhysicalBody {
  engine::Vec3 Gravity;
  float Mass = 0;
  float GroundDescentFactor = 0;  // for the speed of ground that goes down
  float SkinWidth = 0;            // from everything else
  float ContactTolerance = 0;
  float MaxSlope = 0;  // radians
  float MaxMovementSpeed = 0;
  int32_t MaxIterations = 0;
  bool AffectPhysicsBodies = false;  // pushes what it runs into
  engine::CollisionFilter CollisionFilter;
};

}  // namespace battle
