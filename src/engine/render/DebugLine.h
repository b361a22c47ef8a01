#pragma once

#include "engine/math/Color.h"
#include "engine/math/Types.h"

namespace engine {

// Shows a thin line for so many seconds, 0: one frame. Nothing happens without a picture.
void DrawDebugLine(Vec3 from, Vec3 to, const Color& color = {}, float seconds = 0);

}  // namespace engine
