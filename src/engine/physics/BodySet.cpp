#include "engine/physics/BodySet.h"

#include <cmath>
#include <type_traits>

#include "engine/math/Rotation.h"

namespace engine {

static_assert(std::is_trivially_copyable_v<CollisionBody>, "the past copies bodies as plain memory");

namespace {
constexpr uint32_t kBodiesPerLeaf = 1;
}

void BodySet::Begin() {
  _bodies.clear();
  _kept.clear();
}

void BodySet::Add(Entity entity, const Collider& collider, const Pose& pose, const Velocity& velocity,
                  const Mass& mass) {
  const ColliderShape& shape = collider.Shape();
  const Pose placed{pose.position, Normalize(pose.rotation)};
  CollisionBody& body = _bodies.emplace_back(CollisionBody{entity, placed, collider.Filter(), velocity, mass,
                                                           collider.Material(), shape.BoundsAt(placed), shape});
  if (shape.mesh || shape.compound) _kept.push_back(collider);

  const Vec3 sum = body.bounds.min + body.bounds.max;
  if (std::isfinite(sum.x + sum.y + sum.z)) return;
  // A body without finite bounds keeps its place in the list, but meets nobody: in the tree it would hide all others.
  body.bounds = {};
  body.filter = {0, 0};
  body.mass = {};
}

void BodySet::Finish() {
  _boxes.clear();
  for (const CollisionBody& body : _bodies) _boxes.push_back(body.bounds);
  _tree.Update(_boxes, kBodiesPerLeaf);
  _boxes.clear();  // keeps the set small: past ticks store copies of it
}

std::shared_ptr<const BodySet> BodySet::Empty() {
  static const auto empty = std::make_shared<const BodySet>();
  return empty;
}

}  // namespace engine
