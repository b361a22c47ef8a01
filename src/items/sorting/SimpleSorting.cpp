/*
 * Packs items greedily, without ever moving one that has its place. SortItems puts them in the
 * order of the chosen criteria, then each item looks for the first free cell, upright and rotated,
 * and marks its cells in a grid of flags before the next one searches. The first item without a
 * place ends the run, and the placements before it stay in the caller's list.
 */
#include "items/sorting/SimpleSorting.h"

#include "engine/log/Log.h"
#include "items/components/DescriptiveComponents.h"
#include "items/containers/ItemsContainerUtils.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ItemsContainerSorter");

// Returns less when x goes first: large values go before small ones. Not a strict order: items without category are
// equal to all others by category, so three items can form a circle.
static std::strong_ordering ItemComparison(const Item& x, const Item& y, const SortingData& sortingData) {
  if (sortingData.SortBySize) {
    const auto area = [](const Item& item) { return item.Size().Width * item.Size().Height; };
    // Comparing y with x reverses the order: a 3x2 item with area 6 goes before a 1x4 item with
    // area 4.
    if (const auto order = area(y) <=> area(x); order != 0) return order;
  }
  if (sortingData.SortByCategory) {
    const auto* categoryX = x.GetComponent<CategoryComponent>();
    const auto* categoryY = y.GetComponent<CategoryComponent>();
    // If either item lacks a category, this criterion is skipped and the ids decide, if they are
    // turned on.
    if (categoryX && categoryY) {
      if (const auto order = categoryY->CategoryId() <=> categoryX->CategoryId(); order != 0) return order;
      if (const auto order = categoryY->SubCategoryId() <=> categoryX->SubCategoryId(); order != 0) return order;
    }
  }
  // Equal items keep the order in which they were read from the container, thanks to the insertion
  // in SortItems.
  if (!sortingData.SortById) return std::strong_ordering::equal;
  if (const auto order = y.TemplateId() <=> x.TemplateId(); order != 0) return order;
  return y.Id() <=> x.Id();
}

// Sorts by binary insertion, which gives the same result on each machine even for a comparison with circles.
static std::vector<Item*> SortItems(const IItemsContainer& container, const SortingData& sortingData) {
  std::vector<Item*> sorted;
  for (Item* item : ItemsContainerUtils::GetItemsRowByRow(container)) {
    size_t first = 0;
    size_t last = sorted.size();
    while (first < last) {
      const size_t middle = (first + last) / 2;
      // Only a strictly smaller item moves to the left, so an equal one lands behind those already
      // there. With areas 6 and 4 sorted, another 4 is compared with the second entry, then
      // `first` becomes 2 and it goes to the end.
      if (ItemComparison(*item, *sorted[middle], sortingData) < 0) {
        last = middle;
      } else {
        first = middle + 1;
      }
    }
    sorted.insert(sorted.begin() + static_cast<ptrdiff_t>(first), item);
  }
  return sorted;
}

bool ItemsContainerSimpleSorting::TrySortContainer(const IItemsContainer& container, const SortingData& sortingData,
                                                   std::vector<ItemInContainerInfo>& itemsInContainer) {
  // Drops whatever the caller's list held, so that it ends up with placements of this run only.
  itemsInContainer.clear();
  ItemsContainerSimpleSorting sorting({container.Width(), container.Height()});
  for (Item* item : SortItems(container, sortingData)) {
    const std::optional<ItemPlacement> place = sorting.TryFindPositionForItem(*item);
    if (!place) {
      kLog.Info("Can't find position for sorting item {ItemId} with size {Width}x{Height}", item->Id(),
                item->Size().Width, item->Size().Height);
      return false;
    }
    // Has to happen before the next search, and with the size as rotated, or later items would
    // overlap this one.
    sorting.WriteToGrid(place->Position, item->GetSize(place->IsRotated));
    itemsInContainer.push_back({item, place->Position, place->IsRotated});
  }
  return true;
}

std::optional<ItemPlacement> ItemsContainerSimpleSorting::TryFindPositionForItem(const Item& item) const {
  const std::optional<Cell> upright = FindCellToFit(item.GetSize(false));
  const std::optional<Cell> rotated = FindCellToFit(item.GetSize(true));
  // Rotates only to get into a higher row or when the item doesn't fit upright. With upright in
  // row 2 and rotated in row 1, it rotates; in the same row it stays upright, even if the rotated
  // place is further left.
  if (rotated && (!upright || rotated->J < upright->J)) return ItemPlacement{*rotated, true};
  if (upright) return ItemPlacement{*upright, false};
  return std::nullopt;
}

std::optional<Cell> ItemsContainerSimpleSorting::FindCellToFit(ItemSize size) const {
  // The limits keep the item inside the grid: an item 2 wide in a grid 5 wide tries columns 0 to
  // 3. If it is larger than the grid, the limit is negative and no cell is tried.
  for (Cell cell; cell.J <= _size.Height - size.Height; ++cell.J)
    for (cell.I = 0; cell.I <= _size.Width - size.Width; ++cell.I)
      if (CanFit(cell, size)) return cell;
  return std::nullopt;
}

// Checks no borders itself; the cell must come from the limits in FindCellToFit, or the index
// would leave the grid or run into the next row.
bool ItemsContainerSimpleSorting::CanFit(Cell cell, ItemSize size) const {
  for (int32_t row = cell.J; row < cell.J + size.Height; ++row)
    for (int32_t column = cell.I; column < cell.I + size.Width; ++column)
      if (_isTaken[IndexOf(column, row)]) return false;
  return true;
}

// Expects a cell and size that FindCellToFit has accepted, as it overwrites the flags without
// looking at them.
void ItemsContainerSimpleSorting::WriteToGrid(Cell cell, ItemSize size) {
  for (int32_t row = cell.J; row < cell.J + size.Height; ++row)
    for (int32_t column = cell.I; column < cell.I + size.Width; ++column) _isTaken[IndexOf(column, row)] = true;
}

}  // namespace items
