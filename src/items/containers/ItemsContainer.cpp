/*
 * Keeps items on a grid of cells and finds room for new ones. Three stores describe the same
 * contents: the grid has the id of the covering item in each cell, a map leads from an id to
 * position and list place, and the list holds the shared pointers. Adding and removing must update
 * all three together. Checks use the same cell search as automatic placement, but pass it
 * rectangles to avoid or an item to ignore. The search remembers a starting row for each size;
 * even const methods write this cache, so concurrent calls need a lock outside.
 */
#include "items/containers/ItemsContainer.h"

#include <algorithm>

#include "core/utils/ObjectPool.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "items/model/ItemUtils.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ItemsContainer");

bool ItemsContainer::RectInContainer::Intersects(Cell position, ItemSize size) const {
  return Position.I < position.I + size.Width && position.I < Position.I + Size.Width &&
         Position.J < position.J + size.Height && position.J < Position.J + Size.Height;
}

ItemsContainer::ItemsContainer(Item* owner, int32_t width, int32_t height, ItemsFilterPtr itemsFilter)
    : _owner(owner),
      _width(std::max(width, 0)),
      _height(std::max(height, 0)),
      _itemsFilter(std::move(itemsFilter)),
      _itemsGrid(static_cast<size_t>(_width) * static_cast<size_t>(_height)) {}

// Items are shared and can outlive the container, so their link to the owner is cut here. Gaps in
// the list are null.
ItemsContainer::~ItemsContainer() {
  for (const ItemPtr& item : _itemsAsList)
    if (item) item->SetParent(nullptr);
}

// --- Adding

bool ItemsContainer::AddItem(Item& item, bool disableTriggers) {
  const bool wasRotated = item.IsRotated();
  bool isRotated = wasRotated;
  Cell cell = FindCellToFit(item.GetSize(isRotated));
  if (cell == Cell::None) {
    isRotated = !isRotated;
    cell = FindCellToFit(item.GetSize(isRotated));
  }
  if (cell == Cell::None) return false;
  // The rotation must be set before placing, because PlaceItem reads the size from the item. If
  // placing fails, for example on the filter, the old rotation is restored.
  item.SetRotated(isRotated);
  if (AddItem(item, cell, disableTriggers)) return true;
  item.SetRotated(wasRotated);
  return false;
}

bool ItemsContainer::AddItem(Item& item, Cell position, bool disableTriggers) {
  if (!PlaceItem(item, position)) return false;
  if (!disableTriggers) ItemUtils::UpdateCompositeStatuses(_owner);
  return true;
}

bool ItemsContainer::PlaceItem(Item& item, Cell position) {
  if (!IsInside(position, {1, 1})) {
    kLog.Error("Position {Position} must be inside bounds (0,0):({Width},{Height})", position, _width, _height);
    return false;
  }
  if (item.HasParent()) {
    kLog.Error("Item {ItemId} already has a parent", item.Id());
    return false;
  }
  const ItemSize size = item.SizeWithRotation();
  if (ItemUtils::IsSameOrInside(_owner, item) || ContainsItem(item)) return false;
  if (!AddItemFilterCheck(item) || !CanFit(position, size)) return false;
  // The last step that can refuse, so map, list and grid are still untouched when it does.
  if (!item.SetParent(_owner)) return false;
  // Bounds the number of gaps: with 2 items left in a list of 5 places, 5 > 4 closes them. This
  // must come before the next line, which takes the list's size as the new place.
  if (_itemsAsList.size() > 2 * _items.size()) CloseGaps();
  _items[item.Id()] = {position, _itemsAsList.size()};
  _itemsAsList.push_back(item.shared_from_this());
  FillArea(position, size, item.Id());
  return true;
}

// All or nothing: plans a place for each item, then places them there. The planning ignores
// filters and parents, so PlaceItem can still refuse, for instance an item listed twice; those
// already placed are then taken out again. Statuses are updated once, at the end.
bool ItemsContainer::AddAllItems(std::span<Item* const> items) {
  const auto rects = core::ObjectPool<std::vector<RectInContainer>>::Get();
  if (!CanAddItemsInternal(items, *rects, false, true)) return false;
  size_t placed = 0;
  while (placed < items.size() && PlaceItem(*items[placed], (*rects)[placed].Position)) ++placed;
  const bool isComplete = placed == items.size();
  if (!isComplete)
    for (Item* item : items.first(placed)) TakeOut(item->Id());
  ItemUtils::UpdateCompositeStatuses(_owner);
  return isComplete;
}

// --- Checks

std::optional<ItemPlacement> ItemsContainer::AddItemCheck(const Item& item, const Item* replacedItem) const {
  if (ItemUtils::IsSameOrInside(_owner, item) || !AddItemFilterCheck(item)) return std::nullopt;
  Search search{.selfItem = replacedItem ? replacedItem : &item};
  // An item that is already in here is offered another cell than its own. In a 3x1 grid with a 2x1
  // item at (0,0) and no replaced item, column 0 is skipped and column 1 fits, since the item's
  // own cells count as free.
  if (const auto held = _items.find(item.Id()); held != _items.end()) search.ignoreCell = held->second.position;
  for (const bool isRotated : {item.IsRotated(), !item.IsRotated()}) {
    const Cell cell = FindCellToFit(item.GetSize(isRotated), search);
    if (cell != Cell::None) return ItemPlacement{cell, isRotated};
  }
  return std::nullopt;
}

bool ItemsContainer::CanAddItems(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds,
                                 bool canRotate) const {
  return CanAddItems(items, addedItemIds, canRotate, {});
}

bool ItemsContainer::CanAddItems(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds,
                                 bool canRotate, std::span<const std::pair<Cell, ItemSize>> reservedSpace) const {
  const auto rects = core::ObjectPool<std::vector<RectInContainer>>::Get();
  // Reserved rectangles go first, so that the search avoids them and the subspan below can cut
  // them off by their count. Ids are appended only on failure; on success the caller's list stays
  // as it was.
  for (const auto& [cell, size] : reservedSpace) rects->push_back({cell, size, core::UniqueId::Empty});
  if (CanAddItemsInternal(items, *rects, canRotate, false)) return true;
  for (const RectInContainer& rect : std::span(*rects).subspan(reservedSpace.size()))
    addedItemIds.push_back(rect.ItemId);
  return false;
}

// Finds a free place for each item in turn, and appends the places found to the rectangles.
bool ItemsContainer::CanAddItemsInternal(std::span<Item* const> items, std::vector<RectInContainer>& rects,
                                         bool canRotate, bool earlyExit) const {
  bool fits = !items.empty();
  for (const Item* item : items) {
    bool isRotated = item->IsRotated();
    Cell cell = FindCellToFit(item->GetSize(isRotated), {.reservedSpace = rects});
    if (cell == Cell::None && canRotate) {
      isRotated = !isRotated;
      cell = FindCellToFit(item->GetSize(isRotated), {.reservedSpace = rects});
    }
    if (cell != Cell::None) {
      rects.push_back({cell, item->GetSize(isRotated), item->Id()});
    } else {
      fits = false;
      if (earlyExit) return false;
    }
  }
  return fits;
}

bool ItemsContainer::IsInside(Cell position, ItemSize size) const {
  return position.I >= 0 && position.J >= 0 && int64_t{position.I} + size.Width <= _width &&
         int64_t{position.J} + size.Height <= _height;
}

bool ItemsContainer::CanFit(Cell position, ItemSize size, const core::UniqueId& selfItemId) const {
  if (!IsInside(position, size)) return false;
  for (int32_t j = 0; j < size.Height; ++j)
    for (int32_t i = 0; i < size.Width; ++i) {
      const core::UniqueId& taken = _itemsGrid[IndexOf(position + Cell{i, j})];
      if (!taken.IsEmpty() && taken != selfItemId) return false;
    }
  return true;
}

Cell ItemsContainer::FindCellToFit(ItemSize itemSize, const Search& search) const {
  SearchStart& start = SearchStartFor(itemSize);
  int32_t row = start.row;
  core::UniqueId selfItemId;
  if (search.selfItem)
    if (const auto self = _items.find(search.selfItem->Id()); self != _items.end()) {
      selfItemId = self->first;
      // The item's own cells count as free, so a place can lie above the remembered row. With the
      // item in row 5 and a height of 2, the search starts no later than row 4, the first that
      // reaches row 5.
      row = std::min(row, std::max(0, self->second.position.J - itemSize.Height + 1));
    }
  Cell found = Cell::None;
  for (; found == Cell::None && row <= _height - itemSize.Height; ++row)
    for (int32_t column = 0; column <= _width - itemSize.Width; ++column) {
      const Cell cell{column, row};
      if (cell == search.ignoreCell || !CanFit(cell, itemSize, selfItemId)) continue;
      if (std::ranges::any_of(search.reservedSpace, [&](const auto& r) { return r.Intersects(cell, itemSize); }))
        continue;
      found = cell;
      break;
    }
  // Reserved rectangles make free rows look full, so a search with them must not move the start.
  // On success the loop has already moved `row` one further, hence found.J. Without a find, `row`
  // lies past the last possible one, and the next plain search for that size ends at once.
  if (search.reservedSpace.empty() && selfItemId.IsEmpty()) start.row = found == Cell::None ? row : found.J;
  return found;
}

ItemsContainer::SearchStart& ItemsContainer::SearchStartFor(ItemSize size) const {
  const auto known = std::ranges::find(_searchStarts, size, &SearchStart::size);
  return known != _searchStarts.end() ? *known : _searchStarts.emplace_back(SearchStart{size, 0});
}

// --- Removing

ItemPtr ItemsContainer::TakeOut(const core::UniqueId& itemId) {
  const auto held = _items.find(itemId);
  if (held == _items.end()) return nullptr;
  const auto [position, place] = held->second;
  // Moving the pointer out leaves a null gap, so the places that the map has for later items stay
  // right.
  ItemPtr item = std::move(_itemsAsList[place]);
  _items.erase(held);
  if (place + 1 == _itemsAsList.size()) _itemsAsList.pop_back();
  // Relies on the item still having the size and rotation under which its cells were filled; a
  // change in between must go through UpdateItemAreaOnGrid.
  FillArea(position, item->SizeWithRotation(), core::UniqueId::Empty);
  item->SetParent(nullptr);
  return item;
}

ItemPtr ItemsContainer::RemoveItem(const core::UniqueId& itemId) {
  ItemPtr item = TakeOut(itemId);
  if (item) ItemUtils::UpdateCompositeStatuses(_owner);
  return item;
}

void ItemsContainer::RemoveAllItems() {
  // Removed items are destroyed at the end of this function if nothing else holds them.
  const std::vector<ItemPtr> removed = std::exchange(_itemsAsList, {});
  for (const ItemPtr& item : removed)
    if (item) item->SetParent(nullptr);
  _items.clear();
  std::ranges::fill(_itemsGrid, core::UniqueId::Empty);
  _searchStarts.clear();
  ItemUtils::UpdateCompositeStatuses(_owner);
}

// --- Changing sizes

std::optional<Cell> ItemsContainer::ResizeItemCheck(const Item& item, ItemSize newItemSize) const {
  const Cell position = GetItemPosition(item);
  for (int32_t dy = 0; dy < newItemSize.Height; ++dy)
    for (int32_t dx = 0; dx < newItemSize.Width; ++dx)
      if (const Cell cell = position - Cell{dx, dy}; CanFit(cell, newItemSize, item.Id())) return cell;
  return std::nullopt;
}

void ItemsContainer::UpdateItemAreaOnGrid(const Item& item, ItemSize newItemSize, Cell newPosition) {
  const auto held = _items.find(item.Id());
  if (held == _items.end()) throw engine::KeyNotFound(item.Id().ToString());
  // Clears the old area by the item's present size, so call this before the item itself is resized
  // or rotated. Clearing first lets the two areas overlap. Whether the new area is free isn't
  // checked.
  FillArea(held->second.position, item.SizeWithRotation(), core::UniqueId::Empty);
  FillArea(newPosition, newItemSize, item.Id());
  held->second.position = newPosition;
}

bool ItemsContainer::Expand(int32_t addWidth, int32_t addHeight) {
  addWidth = std::max(addWidth, 0);
  addHeight = std::max(addHeight, 0);
  if (addWidth == 0 && addHeight == 0) return false;
  const int32_t width = _width + addWidth;
  const int32_t height = _height + addHeight;
  std::vector<core::UniqueId> grid(static_cast<size_t>(width) * static_cast<size_t>(height));
  // A cell's index depends on the width: (1,2) is 9 at a width of 4 and 13 at a width of 6. So the
  // rows are copied one by one.
  for (int32_t row = 0; row < _height; ++row)
    std::copy_n(_itemsGrid.begin() + ptrdiff_t{row} * _width, _width, grid.begin() + ptrdiff_t{row} * width);
  _itemsGrid = std::move(grid);
  _width = width;
  _height = height;
  // New columns can open places in rows that were too full before.
  _searchStarts.clear();
  return true;
}

void ItemsContainer::FillArea(Cell position, ItemSize size, const core::UniqueId& itemId) {
  if (!IsInside(position, {1, 1})) throw engine::Argument("Invalid position");
  if (!IsInside(position, size)) throw engine::Argument("Out of grid bounds");
  for (int32_t row = position.J; row < position.J + size.Height; ++row)
    std::fill_n(_itemsGrid.begin() + static_cast<ptrdiff_t>(IndexOf({position.I, row})), size.Width, itemId);
  // Freed cells can make room higher up. If row 6 is freed, an item of height 3 may now fit from
  // row 4 on, as it covers rows 4 to 6. Filling needs no such step, since it only takes room away.
  if (itemId.IsEmpty())
    for (SearchStart& start : _searchStarts)
      start.row = std::min(start.row, std::max(0, position.J - start.size.Height + 1));
}

size_t ItemsContainer::IndexOf(Cell position) const {
  return static_cast<size_t>(position.J) * static_cast<size_t>(_width) + static_cast<size_t>(position.I);
}

// --- Finding items

Item* ItemsContainer::GetItem(const core::UniqueId& itemId) const {
  const auto held = _items.find(itemId);
  return held == _items.end() ? nullptr : _itemsAsList[held->second.place].get();
}

Item* ItemsContainer::GetItemAt(Cell position) const {
  return IsInside(position, {1, 1}) ? GetItem(_itemsGrid[IndexOf(position)]) : nullptr;
}

Item* ItemsContainer::GetItemAtIndex(int32_t index) const {
  if (index < 0 || index >= ItemsCount()) return nullptr;
  CloseGaps();
  return _itemsAsList[static_cast<size_t>(index)].get();
}

// Const, yet it shifts the list and rewrites places in the map, so it must not run during a walk
// over the list. Equal sizes mean no gaps, as each map entry has one pointer.
void ItemsContainer::CloseGaps() const {
  if (_itemsAsList.size() == _items.size()) return;
  std::erase(_itemsAsList, nullptr);
  for (size_t place = 0; place < _itemsAsList.size(); ++place) _items.at(_itemsAsList[place]->Id()).place = place;
}

Cell ItemsContainer::GetItemPosition(const Item& item) const {
  const auto held = _items.find(item.Id());
  if (held == _items.end()) throw engine::KeyNotFound(item.Id().ToString());
  return held->second.position;
}

}  // namespace items
