#pragma once

#include <cmath>

#include "engine/math/Vector.h"
#include "engine/physics/BoundsTree.h"

// Functions that search a bounds tree. Only for the source files of the physics layer.
namespace engine {

// Calls `visit` for each item whose box may overlap the given one.
template <class F>
void EachNear(const BoundsTree& tree, const Aabb& box, F&& visit) {
  if (tree.IsEmpty() || !box.Overlaps({tree.Root().min, tree.Root().max})) return;
  const auto pairs = tree.Pairs();
  const auto items = tree.Items();
  const BoundsTree::Node* waiting[BoundsTree::kMaxDepth + 2] = {&tree.Root()};
  for (int count = 1; count > 0;) {
    const BoundsTree::Node& node = *waiting[--count];
    for (uint32_t i = 0; i < node.count; ++i) visit(items[node.first + i]);
    if (node.count > 0) continue;
    const auto& [left, right] = pairs[node.first].nodes;
    if (box.Overlaps({right.min, right.max})) waiting[count++] = &right;
    if (box.Overlaps({left.min, left.max})) waiting[count++] = &left;
  }
}

// A box that moves along a line.
class MovingBox {
 public:
  MovingBox(Vec3 center, Vec3 half, Vec3 way)
      : _low(center - half - Vec3::One() * kSlack),
        _high(center + half + Vec3::One() * kSlack),
        _inverse{1 / way.x, 1 / way.y, 1 / way.z} {}

  // The fraction of the way at which this box reaches another one; infinity when it doesn't before `max`.
  float Reaches(Vec3 min, Vec3 max, float maxFraction) const {
    float entry = 0;
    float exit = maxFraction;
    Slab((min.x - _high.x) * _inverse.x, (max.x - _low.x) * _inverse.x, entry, exit);
    Slab((min.y - _high.y) * _inverse.y, (max.y - _low.y) * _inverse.y, entry, exit);
    Slab((min.z - _high.z) * _inverse.z, (max.z - _low.z) * _inverse.z, entry, exit);
    return entry <= exit ? entry : INFINITY;
  }

 private:
  static constexpr float kSlack = 1e-4f;  // compensates for rounding errors

  // Without movement along the axis both limits are infinite, with opposite signs when the boxes overlap there.
  static void Slab(float a, float b, float& entry, float& exit) {
    const float in = a < b ? a : b;
    const float out = a < b ? b : a;
    entry = in > entry ? in : entry;
    exit = out < exit ? out : exit;
  }

  Vec3 _low, _high, _inverse;
};

// Calls `visit` for each item that the moving box may reach before `maxFraction`, which `visit` may reduce. Nearer
// boxes come first.
template <class F>
void EachOnWay(const BoundsTree& tree, const MovingBox& box, const float& maxFraction, F&& visit) {
  struct Entry {
    uint32_t first, count;
    float fraction;
  };
  if (tree.IsEmpty()) return;
  const auto pairs = tree.Pairs();
  const auto items = tree.Items();
  const auto enter = [&](const BoundsTree::Node& node) {
    return Entry{node.first, node.count, box.Reaches(node.min, node.max, maxFraction)};
  };
  Entry waiting[BoundsTree::kMaxDepth + 2] = {enter(tree.Root())};
  for (int count = 1; count > 0;) {
    const Entry entry = waiting[--count];
    if (!(entry.fraction <= maxFraction)) continue;
    for (uint32_t i = 0; i < entry.count; ++i) visit(items[entry.first + i]);
    if (entry.count > 0) continue;
    const Entry left = enter(pairs[entry.first].nodes[0]);
    const Entry right = enter(pairs[entry.first].nodes[1]);
    const bool leftFirst = left.fraction <= right.fraction;
    const Entry& near = leftFirst ? left : right;
    const Entry& far = leftFirst ? right : left;
    if (far.fraction < INFINITY) waiting[count++] = far;
    if (near.fraction < INFINITY) waiting[count++] = near;
  }
}

}  // namespace engine
