#pragma once

#include "engine/physics/BoundsTree.h"
#include "engine/physics/Collider.h"

namespace engine {

struct MeshData {
  std::vector<Vec3> vertices;
  std::vector<uint32_t> indices;
  BoundsTree tree;  // the tree of the triangles
};

struct CompoundData {
  std::vector<Collider::Part> parts;
  Aabb bounds;
};

// A collider's shape as the collision world and its history store it: plain bytes, so that storing a tick only copies
// memory. Changes of the collider don't affect it. The data of meshes and compounds never changes; keep the collider as
// long as its shape.
//
// Every solid shape consists of a core (point, line, box) and a skin of `radius` around it.
struct ColliderShape {
  ColliderKind kind = ColliderKind::None;
  float radius = 0;
  Vec3 center;    // for a capsule: one end
  Vec3 halfSize;  // for a box: of the core, without the skin; for a capsule: the other end
  Quat rotation;  // only for boxes
  const MeshData* mesh = nullptr;
  const CompoundData* compound = nullptr;

  Aabb LocalBounds() const;
  // The bounds of the shape with that pose. For meshes and compounds, the bounds of their rotated box.
  Aabb BoundsAt(const Pose& pose) const;

  friend bool operator==(const ColliderShape&, const ColliderShape&) = default;
};

}  // namespace engine
