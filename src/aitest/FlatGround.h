/*
 * Bakes a flat test mesh from two triangles for one default agent; the static local does this at
 * the first call, and later callers share the same mesh.
 */
#pragma once

#include <memory>

#include "engine/nav/NavBuilder.h"

namespace ai {

// A walkable square of 80 m around the origin.
inline std::shared_ptr<engine::NavMesh> FlatGround() {
  static const std::shared_ptr<engine::NavMesh> mesh = [] {
    const engine::NavSource source{.vertices = {{-40, 0, -40}, {-40, 0, 40}, {40, 0, 40}, {40, 0, -40}},
                                   .indices = {0, 1, 2, 0, 2, 3},
                                   .areas = {}};
    const engine::NavAgent agents[] = {{}};
    return engine::NavMesh::Load(engine::BuildNavMesh(source, agents).bytes);
  }();
  return mesh;
}

}  // namespace ai
