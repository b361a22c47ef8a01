/*
 * Arranges boxes in a binary tree so that searches can skip whole groups of them. Build sorts item
 * indices top down: Fill writes a node, Split reorders its range of indices into two parts, and
 * Fill goes on with each part. Update keeps this structure and only recomputes the bounds, until
 * their summed area shows that a new Build is worth its cost.
 */
#include "engine/physics/BoundsTree.h"

#include <algorithm>
#include <limits>
#include <numeric>

#include "engine/math/Vector.h"

namespace engine {
namespace {

constexpr float kInfinity = std::numeric_limits<float>::infinity();
// Inside out, so that Around() with any box returns just that box.
constexpr Aabb kNothing{{kInfinity, kInfinity, kInfinity}, {-kInfinity, -kInfinity, -kInfinity}};

Aabb Around(const Aabb& a, const Aabb& b) {
  return {Min(a.min, b.min), Max(a.max, b.max)};
}

// Half is enough, as areas are only compared: a box of 1 x 2 x 3 gives 2 + 6 + 3 = 11.
float HalfArea(Vec3 size) {
  return size.x * size.y + size.y * size.z + size.z * size.x;
}

float Along(Vec3 v, int axis) {
  return axis == 0 ? v.x : axis == 1 ? v.y : v.z;
}

// Builds the tree. Splits items where the areas of both halves, weighted by their numbers of items, have the smallest
// sum.
class Builder {
 public:
  Builder(std::span<const Aabb> boxes, std::vector<BoundsTree::Pair>& pairs, std::vector<uint32_t>& items,
          uint32_t perLeaf)
      : _boxes(boxes), _pairs(pairs), _items(items), _perLeaf(perLeaf) {}

  // Fills one node of a pair, and all nodes below it.
  void Fill(uint32_t pair, int side, uint32_t first, uint32_t count, int depth) {
    Aabb bounds = kNothing;
    Aabb centers = kNothing;
    for (uint32_t i = first; i < first + count; ++i) {
      const Aabb& box = _boxes[_items[i]];
      const Vec3 center = box.Center();
      bounds = Around(bounds, box);
      centers = Around(centers, {center, center});
    }
    // Written as a leaf first. With more than `perLeaf` items, `first` and `count` are replaced
    // below. `perLeaf` has to be at least 1, since a single item can't be split further.
    _pairs[pair].nodes[side] = {bounds.min, first, bounds.max, count};
    if (count <= _perLeaf) return;

    const uint32_t left = Split(centers, first, count, depth);
    // The new pair goes to the end, which keeps parents before their children; Update relies on
    // that order.
    const uint32_t children = static_cast<uint32_t>(_pairs.size());
    _pairs[pair].nodes[side].first = children;
    _pairs[pair].nodes[side].count = 0;
    _pairs.emplace_back();
    Fill(children, 0, first, left, depth + 1);
    Fill(children, 1, first + left, count - left, depth + 1);
  }

 private:
  static constexpr int kBins = 12;

  // Reorders the range so that the items of the left half come first, and returns their number.
  // Neither half is ever empty.
  uint32_t Split(const Aabb& centers, uint32_t first, uint32_t count, int depth) {
    const Vec3 size = centers.Size();
    const int axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
    const float start = Along(centers.min, axis);
    const float scale = kBins / Along(size, axis);
    const auto begin = _items.begin() + first;
    const auto binOf = [&](uint32_t item) {
      // With centers from 2 to 8 the scale is 2: a center at 5 falls into bin 6, and the one at 8
      // would get 12, so it is limited to 11.
      return std::min(static_cast<int>((Along(_boxes[item].Center(), axis) - start) * scale), kBins - 1);
    };

    // Splits into equal halves when the centers lie together or the tree is deep already, which keeps its depth
    // bounded.
    if (!(scale < 1e30f) || depth >= BoundsTree::kMaxDepth / 2) {
      const uint32_t half = count / 2;
      std::nth_element(begin, begin + half, begin + count, [&](uint32_t a, uint32_t b) {
        const float left = Along(_boxes[a].Center(), axis);
        const float right = Along(_boxes[b].Center(), axis);
        // The index decides between equal centers, so the halves don't depend on the order of the
        // items.
        return left != right ? left < right : a < b;
      });
      return half;
    }

    Aabb bins[kBins];
    uint32_t counts[kBins] = {};
    std::fill(std::begin(bins), std::end(bins), kNothing);
    for (uint32_t i = first; i < first + count; ++i) {
      const int bin = binOf(_items[i]);
      bins[bin] = Around(bins[bin], _boxes[_items[i]]);
      ++counts[bin];
    }
    float costs[kBins];
    Aabb right = kNothing;
    uint32_t rightCount = 0;
    // Backwards, costs[bin] becomes the cost of a right half that starts at this bin. The loop
    // after it adds the left half.
    for (int bin = kBins - 1; bin > 0; --bin) {
      right = Around(right, bins[bin]);
      rightCount += counts[bin];
      // Without items the area is infinite, and infinity times 0 would be NaN.
      costs[bin] = rightCount ? HalfArea(right.Size()) * static_cast<float>(rightCount) : kInfinity;
    }
    Aabb left = kNothing;
    uint32_t leftCount = 0;
    float least = kInfinity;
    int border = 1;
    for (int bin = 1; bin < kBins; ++bin) {
      left = Around(left, bins[bin - 1]);
      leftCount += counts[bin - 1];
      const float cost = costs[bin] + HalfArea(left.Size()) * static_cast<float>(leftCount);
      if (leftCount && cost < least) {
        least = cost;
        border = bin;
      }
    }
    // The smallest center is in bin 0 and the largest in the last bin, so each border from 1 to 11
    // leaves items on both sides.
    const auto middle = std::partition(begin, begin + count, [&](uint32_t item) { return binOf(item) < border; });
    return static_cast<uint32_t>(middle - begin);
  }

  std::span<const Aabb> _boxes;
  std::vector<BoundsTree::Pair>& _pairs;
  std::vector<uint32_t>& _items;
  uint32_t _perLeaf;
};

}  // namespace

void BoundsTree::Build(std::span<const Aabb> items, uint32_t perLeaf) {
  _pairs.clear();
  _items.resize(items.size());
  std::iota(_items.begin(), _items.end(), 0);
  if (!items.empty()) {
    // Enough for the whole tree: n items give at most n - 1 inner nodes, each with one pair, plus
    // the pair of the root.
    _pairs.reserve(items.size());
    _pairs.emplace_back();
    Builder(items, _pairs, _items, perLeaf).Fill(0, 0, 0, static_cast<uint32_t>(items.size()), 0);
  }
  _builtArea = SummedArea();
}

void BoundsTree::Update(std::span<const Aabb> items, uint32_t perLeaf) {
  if (items.size() != _items.size()) return Build(items, perLeaf);
  // Backwards, so that children have their new bounds before their parents read them. The first
  // pair is left out because its second node is unused and would be taken for an inner node.
  for (size_t i = _pairs.size(); i-- > 1;)
    for (Node& node : _pairs[i].nodes) Refit(node, items);
  if (!IsEmpty()) Refit(_pairs[0].nodes[0], items);
  // Rebuilds when the area has more than doubled, or is NaN.
  if (!(SummedArea() <= 2 * _builtArea)) Build(items, perLeaf);
}

void BoundsTree::Refit(Node& node, std::span<const Aabb> items) const {
  Aabb bounds = kNothing;
  // A count of 0 marks an inner node.
  if (node.count == 0) {
    const auto& [a, b] = _pairs[node.first].nodes;
    bounds = {Min(a.min, b.min), Max(a.max, b.max)};
  } else {
    for (uint32_t item = node.first; item < node.first + node.count; ++item)
      bounds = Around(bounds, items[_items[item]]);
  }
  node.min = bounds.min;
  node.max = bounds.max;
}

float BoundsTree::SummedArea() const {
  float area = 0;
  for (const Pair& pair : _pairs)
    for (const Node& node : pair.nodes) area += HalfArea(node.max - node.min);
  return area;
}

}  // namespace engine
