/*
 * Works out how many rows a list of items needs at a fixed number of columns. Each item takes the
 * first free place from the top, and rows are appended when there is none. The grid is one vector,
 * row by row, so appending rows moves no cells, while a new width needs the fresh start of
 * InitializeFrom, which has to come before the first item.
 */
#include "items/containers/ItemsContainerSizeCalculator.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "items/model/Item.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ItemsContainerSizeCalculator");

static ItemSize FootprintOf(const Item& item, bool withRotation) {
  return withRotation ? item.SizeWithRotation() : item.Size();
}

void ItemsContainerSizeCalculator::InitializeFrom(int32_t width) {
  _width = width;
  _height = 0;
  _itemIds.clear();
  AddRows(kMinReservedHeight);
}

void ItemsContainerSizeCalculator::AddRows(int32_t count) {
  _height += count;
  _itemIds.resize(static_cast<size_t>(std::max(_width, 0)) * static_cast<size_t>(_height));
}

Cell ItemsContainerSizeCalculator::AddItem(const Item& item, bool withRotation) {
  const ItemSize size = FootprintOf(item, withRotation);
  if (size.Width > _width) {
    kLog.Error("Item width {Width} is larger then container setup {ContainerWidth}", size.Width, _width);
    return Cell::None;
  }
  Cell cell = FindCellToFit(size);
  if (cell == Cell::None) {
    // The new rows are empty and at least as many as the item is high, so the second search finds
    // a place. An item of height 12 after 10 full rows adds 12 and lands in row 10.
    AddRows(std::max(size.Height, kMinReservedHeight));
    cell = FindCellToFit(size);
  }
  if (cell == Cell::None) {
    kLog.Error("Can't fit item {Size} Container: {Width} {Height}", size, _width, _height);
  } else {
    Fill(cell, size, item.Id());
  }
  return cell;
}

void ItemsContainerSizeCalculator::RemoveItem(Cell itemCell, ItemSize size) {
  // Clears the cells without asking whose they are, so a wrong size would free those of a
  // neighbour.
  if (itemCell != Cell::None) Fill(itemCell, size, core::UniqueId::Empty);
}

Cell ItemsContainerSizeCalculator::FindItemCell(const core::UniqueId& itemId) const {
  const auto found = std::ranges::find(_itemIds, itemId);
  if (found == _itemIds.end()) return Cell::None;
  // The first hit in row order is the item's top left cell: index 23 at a width of 10 is column 3,
  // row 2.
  const auto index = static_cast<int32_t>(found - _itemIds.begin());
  return {index % _width, index / _width};
}

ItemSize ItemsContainerSizeCalculator::FindMinimalContainerDimensions() const {
  // Only a removal can leave an empty row above an item, since adding takes the topmost place.
  // Items below such a row aren't counted.
  int32_t rows = 0;
  while (_width > 0 && rows < _height && !CanFit({0, rows}, {_width, 1})) ++rows;
  return {_width, rows};
}

Cell ItemsContainerSizeCalculator::FindCellToFit(ItemSize size) const {
  for (Cell cell; cell.J <= _height - size.Height; ++cell.J)
    for (cell.I = 0; cell.I <= _width - size.Width; ++cell.I)
      if (CanFit(cell, size)) return cell;
  return Cell::None;
}

bool ItemsContainerSizeCalculator::CanFit(Cell position, ItemSize size) const {
  if (position.I < 0 || position.J < 0 || position.I + size.Width > _width || position.J + size.Height > _height)
    return false;
  for (int32_t row = 0; row < size.Height; ++row) {
    const auto first = _itemIds.begin() + static_cast<ptrdiff_t>(IndexOf(position + Cell{0, row}));
    if (std::any_of(first, first + size.Width, [](const core::UniqueId& id) { return !id.IsEmpty(); })) return false;
  }
  return true;
}

void ItemsContainerSizeCalculator::Fill(Cell position, ItemSize size, const core::UniqueId& itemId) {
  for (int32_t row = 0; row < size.Height; ++row)
    std::fill_n(_itemIds.begin() + static_cast<ptrdiff_t>(IndexOf(position + Cell{0, row})), size.Width, itemId);
}

size_t ItemsContainerSizeCalculator::IndexOf(Cell cell) const {
  return static_cast<size_t>(cell.J) * static_cast<size_t>(_width) + static_cast<size_t>(cell.I);
}

}  // namespace items
