#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/physics/Bodies.h"
#include "engine/physics/BoundsTree.h"
#include "engine/physics/ColliderShape.h"

namespace engine {

// The data of a body in the collision world: plain bytes.
struct CollisionBody {
  Entity entity;
  Pose pose;
  CollisionFilter filter;
  Velocity velocity;
  Mass mass;
  PhysicsMaterial material;
  Aabb bounds;
  ColliderShape shape;

  bool IsDynamic() const { return mass.inverseMass > 0; }
};

// Bodies with their poses, in a tree of their bounds for fast searches.
class BodySet {
 public:
  // Removes all bodies; the memory is kept. Then add the bodies in the order of creation, and call Finish.
  void Begin();
  void Add(Entity entity, const Collider& collider, const Pose& pose, const Velocity& velocity = {},
           const Mass& mass = {});
  void Finish();

  int Count() const { return static_cast<int>(_bodies.size()); }
  std::span<const CollisionBody> Bodies() const { return _bodies; }
  const BoundsTree& Tree() const { return _tree; }

  static std::shared_ptr<const BodySet> Empty();

 private:
  std::vector<CollisionBody> _bodies;
  std::vector<Collider> _kept;  // colliders whose data the shapes refer to
  std::vector<Aabb> _boxes;
  BoundsTree _tree;
};

}  // namespace engine
