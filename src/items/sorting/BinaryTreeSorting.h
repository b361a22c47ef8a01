#pragma once

#include <optional>
#include <vector>

#include "items/sorting/ItemsContainerSorter.h"

namespace items {

// Packs the items of a container, largest first, into a tree of free rectangles: each item goes into the upper left
// corner of one, which leaves a strip to its right and the space below. When one doesn't fit, the items before it are
// turned, the last one first.
//
// That can take for ever in a tight container, so it gives up after a number of attempts, the same everywhere. There
// are also arrangements that it can't find.
class ItemsContainerBinaryTreeSorting {
 public:
  // Nothing when not all of them find a place.
  static std::optional<std::vector<ItemInContainerInfo>> TrySortContainer(const IItemsContainer& container);

 private:
  static constexpr int32_t kMaxAttempts = 5'000;

  struct Node {
    Cell position;
    ItemSize size;
    size_t children = 0;  // the place of the strip to the right; the space below follows it. 0 while it is free
  };

  struct Box {
    items::Item* item = nullptr;
    ItemSize size;
    int32_t category = -1;
    int32_t subCategory = -1;
    size_t node = 0;
    bool isPlaced = false;
    int32_t turns = 0;  // orientations that were tried in the present attempt

    bool IsRotated() const { return turns == 2; }
  };

  explicit ItemsContainerBinaryTreeSorting(const IItemsContainer& container);
  bool PackBoxes();
  bool TryPlace(Box& box, ItemSize size);
  void TakeOut(Box& box);
  std::optional<size_t> FindNode(size_t node, ItemSize size) const;

  std::vector<Box> _boxes;
  std::vector<Node> _nodes;  // the root first
};

}  // namespace items
