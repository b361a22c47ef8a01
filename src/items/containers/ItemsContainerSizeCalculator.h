#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/model/Cell.h"

namespace items {

class Item;

// Places a list of items in a grid with as many columns as a screen has, and tells how many rows they need. Adds rows
// as needed.
class ItemsContainerSizeCalculator {
 public:
  // Removes all items and sets the number of columns.
  void InitializeFrom(int32_t width);

  int32_t Width() const { return _width; }
  int32_t Height() const { return _height; }  // rows reserved, used or not

  // Returns the item's cell, or None for an item that is too wide. `withRotation` respects the item's current rotation.
  Cell AddItem(const Item& item, bool withRotation);
  // `size` is the one that the item had when it was added.
  void RemoveItem(Cell itemCell, ItemSize size);
  Cell FindItemCell(const core::UniqueId& itemId) const;
  // The size with all columns, and the rows up to the first empty one.
  ItemSize FindMinimalContainerDimensions() const;
  bool CanFit(Cell position, ItemSize size) const;

 private:
  static constexpr int32_t kMinReservedHeight = 10;

  void AddRows(int32_t count);
  Cell FindCellToFit(ItemSize size) const;
  void Fill(Cell position, ItemSize size, const core::UniqueId& itemId);
  size_t IndexOf(Cell cell) const;

  int32_t _width = 0;
  int32_t _height = 0;
  std::vector<core::UniqueId> _itemIds;  // row by row, empty for a free cell
};

}  // namespace items
