#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/physics/Bodies.h"
#include "engine/physics/BoundsTree.h"
#include "engine/physics/ColliderShape.h"

namespace engine {

// A body as the collision world keeps it: plain bytes.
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

// Bodies in their places, found through a tree of their bounds.
class BodySet {
 public:
  // Starts anew; the memory is kept. Add the bodies in order of creation, then Finish.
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
  std::vector<Collider> _kept;  // those whose shapes point to their data
  std::vector<Aabb> _boxes;
  BoundsTree _tree;
};

}  // namespace engine
