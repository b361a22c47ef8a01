#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/math/Types.h"

namespace engine {

// A tree of bounding boxes for fast searches. BoundsWalk.h has the functions for searching.
class BoundsTree {
 public:
  // A leaf has `count` entries of Items(), starting at `first`. The children of an inner node are the pair `first`.
  struct Node {
    Vec3 min;
    uint32_t first = 0;
    Vec3 max;
    uint32_t count = 0;
  };
  // Both nodes are read together, so they share a cache line.
  struct alignas(64) Pair {
    Node nodes[2];
  };
  static constexpr int kMaxDepth = 64;

  // Items are identified by their index. A leaf has at most `perLeaf` items.
  void Build(std::span<const Aabb> items, uint32_t perLeaf);
  // For the same items after a movement: keeps the tree's structure, which is much faster, until it is too inefficient.
  void Update(std::span<const Aabb> items, uint32_t perLeaf);

  bool IsEmpty() const { return _pairs.empty(); }
  const Node& Root() const { return _pairs[0].nodes[0]; }
  std::span<const Pair> Pairs() const { return _pairs; }
  std::span<const uint32_t> Items() const { return _items; }

 private:
  void Refit(Node& node, std::span<const Aabb> items) const;
  float SummedArea() const;

  std::vector<Pair> _pairs;  // parents before children; the first pair only has the root
  std::vector<uint32_t> _items;
  float _builtArea = 0;
};

}  // namespace engine
