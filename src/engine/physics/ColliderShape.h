#pragma once

#include "engine/physics/BoundsTree.h"
#include "engine/physics/Collider.h"

namespace engine {

struct MeshData {
  std::vector<Vec3> vertices;
  std::vector<uint32_t> indices;
  BoundsTree tree;  // of the triangles
};

struct CompoundData {
  std::vector<Collider::Part> parts;
  Aabb bounds;
};

// A collider's shape as the collision world and the past keep it: plain bytes, so that storing a tick is a copy of
// memory, and a change of the collider leaves them alone. The data of meshes and compounds never changes; whoever keeps
// such a shape keeps the collider as well.
//
// Every solid shape is a core (point, line, box) with a skin of `radius` around it.
struct ColliderShape {
  ColliderKind kind = ColliderKind::None;
  float radius = 0;
  Vec3 center;    // capsule: one end
  Vec3 halfSize;  // box: of the core, without the skin; capsule: the other end
  Quat rotation;  // box
  const MeshData* mesh = nullptr;
  const CompoundData* compound = nullptr;

  Aabb LocalBounds() const;
  // Around the shape in its place. Exact for all but meshes and compounds, whose own box is turned.
  Aabb BoundsAt(const Pose& pose) const;

  friend bool operator==(const ColliderShape&, const ColliderShape&) = default;
};

}  // namespace engine
