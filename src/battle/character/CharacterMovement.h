#pragma once

#include "engine/math/Types.h"

// How a character moves in one tick. Both are components of it.
namespace battle {

struct MovementRequest {
  engine::Vec3 StartPosition;
};

struct MoveResult {
  engine::Vec3 Position;
};

}  // namespace battle
