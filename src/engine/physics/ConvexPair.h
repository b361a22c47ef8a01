#pragma once

#include "engine/math/Types.h"
#include "engine/physics/ConvexSolid.h"
#include "engine/physics/ShapeContact.h"

// Distances and sweeps between two solids of any kind, for which there is no closed formula of the way.
namespace engine {

// The distance of `asker` from `solid`, negative when they overlap.
ShapeContact Nearest(const ConvexSolid& solid, const ConvexSolid& asker);

// The asker moves along `way`, which isn't zero, until it is `gap` away from the solid. False when it gets that near
// nowhere up to `max`. Who is nearer already is stopped at 0, but only if it goes on approaching; who would come nearer
// by less than `slack` passes: it glides along the solid. Without a gap a start inside always counts, as it does for
// rays: a contact at 0 with the normal against the way.
bool CastConvex(const ConvexSolid& solid, const ConvexSolid& asker, Vec3 way, float gap, float slack, float max,
                ShapeContact& contact);

}  // namespace engine
