#pragma once

#include "engine/math/Types.h"

namespace engine {

// The value that other peers get when this one is sent with Factor(factor).
float RoundAsSent(float value, float factor);
Vec3 RoundAsSent(Vec3 value, float factor);

}  // namespace engine
