#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/math/Types.h"

namespace engine {

// Finds boxes by place among many. Walks are in BoundsWalk.h.
class BoundsTree {
 public:
  // A leaf has `count` entries of Items(), from `first` on. An inner node's children are the pair `first`.
  struct Node {
    Vec3 min;
    uint32_t first = 0;
    Vec3 max;
    uint32_t count = 0;
  };
  // Read together, so they share a cache line.
  struct alignas(64) Pair {
    Node nodes[2];
  };
  static constexpr int kMaxDepth = 64;

  // An item is named by its place in the list. At most `perLeaf` share a leaf.
  void Build(std::span<const Aabb> items, uint32_t perLeaf);
  // For the same items after they moved: keeps the tree's shape, which is much faster, until it has become too loose.
  void Update(std::span<const Aabb> items, uint32_t perLeaf);

  bool IsEmpty() const { return _pairs.empty(); }
  const Node& Root() const { return _pairs[0].nodes[0]; }
  std::span<const Pair> Pairs() const { return _pairs; }
  std::span<const uint32_t> Items() const { return _items; }

 private:
  void Refit(Node& node, std::span<const Aabb> items) const;
  float SummedArea() const;

  std::vector<Pair> _pairs;  // parents before children; the root is alone in the first one
  std::vector<uint32_t> _items;
  float _builtArea = 0;
};

}  // namespace engine
