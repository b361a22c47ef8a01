/*
 * Presents several separate grids as one container. The grids hold the items; this class finds the
 * right grid, by cell, by item id or by trying them in order, and passes the call on. Cells are
 * turned into the grid's own on the way in and back into cells of the whole container on the way
 * out. All grids get the same owner. The list of grids is filled only in the constructor, so
 * pointers to its entries stay valid afterwards.
 */
#include "items/containers/SplittedItemsContainer.h"

#include <algorithm>

#include "core/utils/ObjectPool.h"
#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"
#include "items/model/ItemUtils.h"

namespace items {

// The names are given apart from the members, so renaming a member leaves its registered name as
// it was.
void SplittedContainerData::Describe(engine::TypeBuilder<SplittedContainerData>& t) {
  t.Field("Size", &SplittedContainerData::Size);
  t.Field("Position", &SplittedContainerData::Position);
  t.Field("HorizontalCellPadding", &SplittedContainerData::HorizontalCellPadding);
  t.Field("ItemsFilter", &SplittedContainerData::ItemsFilter);
}

bool SplittedItemsContainer::Container::Contains(Cell globalPosition) const {
  // Without this test, cells left of or above the grid would pass the comparison below: for a grid
  // at column 3, column 1 becomes -2, which is less than any width.
  if (globalPosition.I < Position.I || globalPosition.J < Position.J) return false;  // clients send any number
  const Cell local = TransformGlobalToLocal(globalPosition);
  // A grid at column 3 that is 2 wide holds columns 3 and 4: column 4 becomes 1 and passes, column
  // 5 becomes 2 and doesn't.
  return local.I < Grid->Width() && local.J < Grid->Height();
}

SplittedItemsContainer::SplittedItemsContainer(Item* owner, std::span<const SplittedContainerData> data)
    : _owner(owner) {
  for (const SplittedContainerData& part : data) {
    auto grid = std::make_unique<ItemsContainer>(owner, part.Size.Width, part.Size.Height, part.ItemsFilter);
    grid->SetInspected(true);  // players search all grids at once
    _cellsCount += grid->CellsCount();
    // The size reaches to the farthest edge of any grid, gaps included: a grid 2 wide at column 0
    // and one 1 wide at column 3 give max(2, 3 + 1) = 4.
    _size.Width = std::max(_size.Width, part.Position.I + part.Size.Width);
    _size.Height = std::max(_size.Height, part.Position.J + part.Size.Height);
    // The grid is moved away here, so whatever reads it must come before this line.
    _containers.push_back({std::move(grid), part.Position, part.HorizontalCellPadding});
  }
}

const SplittedItemsContainer::Container* SplittedItemsContainer::GetContainerAtPosition(Cell globalPosition) const {
  // Should grids overlap, the first in the list gets the cell.
  const auto found = std::ranges::find_if(_containers, [&](const Container& c) { return c.Contains(globalPosition); });
  return found == _containers.end() ? nullptr : &*found;
}

const SplittedItemsContainer::Container* SplittedItemsContainer::FindContainerOf(const core::UniqueId& itemId) const {
  const auto found =
      std::ranges::find_if(_containers, [&](const Container& c) { return c.Grid->ContainsItem(itemId); });
  return found == _containers.end() ? nullptr : &*found;
}

int32_t SplittedItemsContainer::ItemsCount() const {
  int32_t count = 0;
  for (const Container& container : _containers) count += container.Grid->ItemsCount();
  return count;
}

// --- Adding

static void CheckTriggers(bool disableTriggers) {
  // Callers run this before they touch a grid, so the exception leaves the contents unchanged.
  if (disableTriggers) throw engine::NotImplemented("A splitted container always brings the statuses up to date");
}

bool SplittedItemsContainer::AddItem(Item& item, bool disableTriggers) {
  CheckTriggers(disableTriggers);
  // The search stops at the first grid that takes the item, so later grids aren't offered it.
  return std::ranges::any_of(_containers, [&](const Container& c) { return c.Grid->AddItem(item); });
}

bool SplittedItemsContainer::AddItem(Item& item, Cell position, bool disableTriggers) {
  CheckTriggers(disableTriggers);
  const Container* container = GetContainerAtPosition(position);
  return container && container->Grid->AddItem(item, container->TransformGlobalToLocal(position));
}

bool SplittedItemsContainer::AddAllItems(std::span<Item* const> items) {
  if (!CanAddAllItems(items)) return false;
  std::vector<Item*> remaining(items.begin(), items.end());
  // The condition itself does the adding: an item that a grid takes leaves the list, and the next
  // grid is offered only the rest.
  for (const Container& container : _containers)
    std::erase_if(remaining, [&](Item* item) { return container.Grid->AddItem(*item, true); });
  // The grids added the items with triggers disabled, so the statuses are updated once here, also
  // when some items are left over.
  ItemUtils::UpdateCompositeStatuses(_owner);
  return remaining.empty();
}

// --- Checks

bool SplittedItemsContainer::AddItemFilterCheck(const Item& item) const {
  return std::ranges::any_of(_containers, [&](const Container& c) { return c.Grid->AddItemFilterCheck(item); });
}

std::optional<ItemPlacement> SplittedItemsContainer::AddItemCheck(const Item& item, const Item* replacedItem) const {
  for (const Container& container : _containers)
    if (const std::optional<ItemPlacement> placement = container.Grid->AddItemCheck(item, replacedItem))
      return ItemPlacement{container.TransformLocalToGlobal(placement->Position), placement->IsRotated};
  return std::nullopt;
}

// Offers the items to one grid after the other. Each takes what fits of the items that are left.
bool SplittedItemsContainer::CanAddItems(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds,
                                         bool canRotate) const {
  // A copy, because the list shrinks from grid to grid while the caller's items must stay as they
  // are.
  const auto remaining = core::ObjectPool<std::vector<Item*>>::Get();
  remaining->assign(items.begin(), items.end());
  for (const Container& container : _containers) {
    // For items A, B and C, a first grid with room for A and C adds their ids, and only B is
    // offered to the second. If B fits there, the result is true and the ids are cleared; if no
    // grid takes it, the result is false and the ids of A and C remain.
    if (container.Grid->CanAddItems(*remaining, addedItemIds, canRotate)) {
      addedItemIds.clear();
      return true;
    }
    // Any id in the list counts as placed, including ids that were there before the call, so
    // callers should pass an empty list.
    std::erase_if(*remaining,
                  [&](const Item* item) { return std::ranges::find(addedItemIds, item->Id()) != addedItemIds.end(); });
  }
  return false;
}

bool SplittedItemsContainer::CanAddAllItems(std::span<Item* const> items) const {
  // Only the answer matters here, so the ids go into a pooled list that is dropped after the call.
  return CanAddItems(items, *core::ObjectPool<std::vector<core::UniqueId>>::Get(), false);
}

bool SplittedItemsContainer::CanFit(Cell position, ItemSize size, const core::UniqueId& selfItemId) const {
  const Container* container = GetContainerAtPosition(position);
  // The whole area is checked within the grid of its first cell, so an item can't stretch across
  // two grids.
  return container && container->Grid->CanFit(container->TransformGlobalToLocal(position), size, selfItemId);
}

// --- Removing

ItemPtr SplittedItemsContainer::RemoveItem(const core::UniqueId& itemId) {
  const Container* container = FindContainerOf(itemId);
  return container ? container->Grid->RemoveItem(itemId) : nullptr;
}

void SplittedItemsContainer::RemoveAllItems() {
  for (const Container& container : _containers) container.Grid->RemoveAllItems();
}

// --- Changing sizes

std::optional<Cell> SplittedItemsContainer::ResizeItemCheck(const Item& item, ItemSize newItemSize) const {
  const Container* container = FindContainerOf(item.Id());
  // Only the grid that holds the item is asked, so a resize never proposes a cell in another grid.
  const std::optional<Cell> cell = container ? container->Grid->ResizeItemCheck(item, newItemSize) : std::nullopt;
  // A cell can only come from a grid that was found, so `container` isn't null where it is used.
  return cell ? std::optional(container->TransformLocalToGlobal(*cell)) : std::nullopt;
}

void SplittedItemsContainer::UpdateItemAreaOnGrid(const Item& item, ItemSize newItemSize, Cell newPosition) {
  // The grid is found by the new cell, not by the item, so the cell must lie in the grid that
  // holds the item, as one from ResizeItemCheck does. A cell in a gap changes nothing.
  if (const Container* container = GetContainerAtPosition(newPosition))
    container->Grid->UpdateItemAreaOnGrid(item, newItemSize, container->TransformGlobalToLocal(newPosition));
}

// --- Finding items

Item* SplittedItemsContainer::GetItem(const core::UniqueId& itemId) const {
  const Container* container = FindContainerOf(itemId);
  return container ? container->Grid->GetItem(itemId) : nullptr;
}

Item* SplittedItemsContainer::GetItemAt(Cell position) const {
  const Container* container = GetContainerAtPosition(position);
  return container ? container->Grid->GetItemAt(container->TransformGlobalToLocal(position)) : nullptr;
}

Item* SplittedItemsContainer::GetItemAtIndex(int32_t index) const {
  for (const Container& container : _containers) {
    const int32_t count = container.Grid->ItemsCount();
    if (index < count) return container.Grid->GetItemAtIndex(index);
    // With 3 items in the first grid and 2 in the second, index 4 becomes 1, the second item of
    // the second grid. Index 5 becomes 2, then 0, and ends in null.
    index -= count;
  }
  return nullptr;
}

Cell SplittedItemsContainer::GetItemPosition(const Item& item) const {
  const Container* container = FindContainerOf(item.Id());
  return container ? container->TransformLocalToGlobal(container->Grid->GetItemPosition(item)) : Cell::None;
}

}  // namespace items
