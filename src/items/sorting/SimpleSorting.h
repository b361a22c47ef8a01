#pragma once

#include <compare>
#include <optional>
#include <vector>

#include "items/sorting/ItemsContainerSorter.h"

namespace items {

// Puts each item of a container into the first free place, in the order that the player has chosen.
class ItemsContainerSimpleSorting {
 public:
  // False at the first item without a place. `itemsInContainer` has the items before it.
  static bool TrySortContainer(const IItemsContainer& container, const SortingData& sortingData,
                               std::vector<ItemInContainerInfo>& itemsInContainer);

 private:
  explicit ItemsContainerSimpleSorting(ItemSize size)
      : _size(size), _isTaken(static_cast<size_t>(size.Width) * static_cast<size_t>(size.Height)) {}

  std::optional<ItemPlacement> TryFindPositionForItem(const Item& item) const;
  std::optional<Cell> FindCellToFit(ItemSize size) const;
  bool CanFit(Cell cell, ItemSize size) const;
  void WriteToGrid(Cell cell, ItemSize size);
  size_t IndexOf(int32_t column, int32_t row) const { return static_cast<size_t>(column + row * _size.Width); }

  const ItemSize _size;
  std::vector<bool> _isTaken;  // row by row
};

}  // namespace items
