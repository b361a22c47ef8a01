/*
 * Searches with backtracking for an arrangement that has a place for each item. The constructor
 * puts the boxes into a fixed order and makes the whole grid the root node; PackBoxes then places
 * box after box and steps back to an earlier one when a box fits nowhere. Nodes refer to each
 * other by index in one growing list, so boxes must be taken out in the reverse order of placing.
 */
#include "items/sorting/BinaryTreeSorting.h"

#include <algorithm>
#include <tuple>

#include "items/components/DescriptiveComponents.h"

namespace items {

ItemsContainerBinaryTreeSorting::ItemsContainerBinaryTreeSorting(const IItemsContainer& container) {
  for (Item& item : container.GetItems(false)) {
    Box box{.item = &item, .size = item.Size()};
    if (const auto* category = item.GetComponent<CategoryComponent>()) {
      box.category = category->CategoryId();
      box.subCategory = category->SubCategoryId();
    }
    _boxes.push_back(box);
  }
  // The minus sign puts the largest area first. The item's id comes last to settle ties, because
  // this sort doesn't keep the order of equal elements.
  std::ranges::sort(_boxes, {}, [](const Box& box) {
    return std::tuple(-box.size.Width * box.size.Height, box.category, box.subCategory, box.item->TemplateId(),
                      box.item->Id());
  });
  // The root has index 0 and is no node's child, which is why 0 in `children` can mean a free
  // node.
  _nodes.push_back({.size = {container.Width(), container.Height()}});
}

std::optional<std::vector<ItemInContainerInfo>> ItemsContainerBinaryTreeSorting::TrySortContainer(
    const IItemsContainer& container) {
  ItemsContainerBinaryTreeSorting sorting(container);
  if (!sorting.PackBoxes()) return std::nullopt;
  std::vector<ItemInContainerInfo> items;
  for (const Box& box : sorting._boxes) items.push_back({box.item, sorting._nodes[box.node].position, box.IsRotated()});
  return items;
}

bool ItemsContainerBinaryTreeSorting::PackBoxes() {
  int32_t attempts = 0;
  // Say A is placed and B fits in neither orientation: B's turns go back to 0, A is taken out and
  // tried rotated, then B starts afresh. When the first box has no orientation left, the search
  // has failed.
  for (size_t i = 0; i < _boxes.size();) {
    Box& box = _boxes[i];
    if (box.isPlaced) TakeOut(box);  // the boxes after this one found no room
    const bool isSquare = box.size.Width == box.size.Height;
    if (box.turns == (isSquare ? 1 : 2)) {
      box.turns = 0;
      if (i == 0) return false;
      --i;
      continue;
    }
    if (++attempts > kMaxAttempts) return false;
    // `turns` goes up whether or not the box fits, so a placed box has 1 when upright and 2 when
    // rotated, which IsRotated relies on.
    if (TryPlace(box, box.turns++ == 0 ? box.size : box.size.Swapped())) ++i;
  }
  return true;
}

bool ItemsContainerBinaryTreeSorting::TryPlace(Box& box, ItemSize size) {
  const std::optional<size_t> found = FindNode(0, size);
  if (!found) return false;
  // A copy, because push_back may move the nodes and leave a reference dangling.
  const Node node = _nodes[*found];
  _nodes[*found].children = _nodes.size();
  // A 2x3 item in a 10x6 node leaves 8x3 to its right and 10x3 below.
  _nodes.push_back(
      {.position = node.position + Cell{size.Width, 0}, .size = {node.size.Width - size.Width, size.Height}});
  _nodes.push_back(
      {.position = node.position + Cell{0, size.Height}, .size = {node.size.Width, node.size.Height - size.Height}});
  box.node = *found;
  box.isPlaced = true;
  return true;
}

// Removes the box that was placed last: only then are its node's children the last nodes.
void ItemsContainerBinaryTreeSorting::TakeOut(Box& box) {
  _nodes[box.node].children = 0;
  _nodes.resize(_nodes.size() - 2);
  box.isPlaced = false;
}

std::optional<size_t> ItemsContainerBinaryTreeSorting::FindNode(size_t node, ItemSize size) const {
  // A node that is too small has no larger part.
  while (size.Width <= _nodes[node].size.Width && size.Height <= _nodes[node].size.Height) {
    if (!_nodes[node].children) return node;
    // Searches the strip to the right with all its parts before moving on to the space below,
    // which is stored right after it.
    if (const auto found = FindNode(_nodes[node].children, size)) return found;
    node = _nodes[node].children + 1;
  }
  return std::nullopt;
}

}  // namespace items
