#pragma once

#include "engine/math/Types.h"
#include "engine/physics/ConvexSolid.h"
#include "engine/physics/ShapeContact.h"

// Distances and sweeps between any two convex solids. They are calculated step by step, because there is no formula.
namespace engine {

// The distance between the solids, negative when they overlap. The normal points to `asker`.
ShapeContact Nearest(const ConvexSolid& solid, const ConvexSolid& asker);

// Moves `asker` along `way`, which mustn't be zero, until its distance to the solid is `gap`. False when that doesn't
// happen before `max`. If it is nearer already, it is stopped at 0, but only when it approaches the solid; it may come
// nearer by up to `slack`, which lets it glide along the solid. Without a gap, a start inside is always a contact at 0,
// with the normal against the way, as for rays.
bool CastConvex(const ConvexSolid& solid, const ConvexSolid& asker, Vec3 way, float gap, float slack, float max,
                ShapeContact& contact);

}  // namespace engine
