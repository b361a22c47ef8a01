#pragma once

#include "engine/math/Color.h"
#include "engine/math/Types.h"

namespace engine {

// Shows a thin line for that many seconds; 0: for one frame. Does nothing in programs without graphics.
void DrawDebugLine(Vec3 from, Vec3 to, const Color& color = {}, float seconds = 0);
// The circle is horizontal.
void DrawDebugCircle(Vec3 center, float radius, const Color& color = {}, float seconds = 0);
// Draws three circles, which are yellow by default.
void DrawDebugSphere(Vec3 center, float radius, const Color& color = {1, 0.92156863f, 0.015686275f, 1},
                     float seconds = 0);

}  // namespace engine
