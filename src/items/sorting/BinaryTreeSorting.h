#pragma once

#include <optional>
#include <vector>

#include "items/sorting/ItemsContainerSorter.h"

namespace items {

// Packs the items of a container, the largest first, into a tree of free rectangles: each item goes into the upper left
// corner of a rectangle, which leaves a strip to its right and the space below. When an item doesn't fit, rotates the
// previous items, the last one first.
//
// In a tight container this could take forever, so the algorithm stops after a fixed number of attempts, the same on
// all machines. It doesn't find every possible arrangement.
class ItemsContainerBinaryTreeSorting {
 public:
  // Nothing when some items find no place.
  static std::optional<std::vector<ItemInContainerInfo>> TrySortContainer(const IItemsContainer& container);

 private:
  static constexpr int32_t kMaxAttempts = 5'000;

  struct Node {
    Cell position;
    ItemSize size;
    size_t children = 0;  // the index of the strip to the right, followed by the space below. 0 for a free node
  };

  struct Box {
    items::Item* item = nullptr;
    ItemSize size;
    int32_t category = -1;
    int32_t subCategory = -1;
    size_t node = 0;
    bool isPlaced = false;
    int32_t turns = 0;  // the number of orientations tried in the current attempt

    bool IsRotated() const { return turns == 2; }
  };

  explicit ItemsContainerBinaryTreeSorting(const IItemsContainer& container);
  bool PackBoxes();
  bool TryPlace(Box& box, ItemSize size);
  void TakeOut(Box& box);
  std::optional<size_t> FindNode(size_t node, ItemSize size) const;

  std::vector<Box> _boxes;
  std::vector<Node> _nodes;  // starts with the root
};

}  // namespace items
