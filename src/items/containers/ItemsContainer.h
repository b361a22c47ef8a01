#pragma once

#include <cstdint>
#include <span>
#include <unordered_map>
#include <utility>
#include <vector>

#include "items/model/IItemsContainer.h"
#include "items/model/IItemsFilter.h"

namespace items {

// A grid of cells, in which an item covers a rectangle. New items get the topmost free place, and there the leftmost.
class ItemsContainer final : public IItemsContainer {
 public:
  // A rectangle that a check treats as occupied.
  struct RectInContainer {
    Cell Position;
    ItemSize Size;
    core::UniqueId ItemId;  // empty when it belongs to no item

    bool Intersects(Cell position, ItemSize size) const;
  };

  ItemsContainer(Item* owner, int32_t width, int32_t height, ItemsFilterPtr itemsFilter = nullptr);
  ~ItemsContainer() override;

  Item* Owner() const override { return _owner; }
  int32_t Width() const override { return _width; }
  int32_t Height() const override { return _height; }
  int32_t ItemsCount() const override { return static_cast<int32_t>(_items.size()); }
  int32_t CellsCount() const override { return _width * _height; }

  using IItemsContainer::AddItem;
  bool AddItem(Item& item, bool disableTriggers) override;
  bool AddItem(Item& item, Cell position, bool disableTriggers) override;
  // Doesn't rotate the items.
  bool AddAllItems(std::span<Item* const> items) override;
  bool AddItemFilterCheck(const Item& item) const override { return IsNullOrCompatible(_itemsFilter, item); }
  std::optional<ItemPlacement> AddItemCheck(const Item& item, const Item* replacedItem = nullptr) const override;
  // False for an empty list.
  bool CanAddItems(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds,
                   bool canRotate) const override;
  // The same, but keeps the cells of `reservedSpace` free.
  bool CanAddItems(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds, bool canRotate,
                   std::span<const std::pair<Cell, ItemSize>> reservedSpace) const;

  using IItemsContainer::RemoveItem;
  ItemPtr RemoveItem(const core::UniqueId& itemId) override;
  void RemoveAllItems() override;

  // The nearest free place to the left, then above, where the item still covers its current first cell.
  std::optional<Cell> ResizeItemCheck(const Item& item, ItemSize newItemSize) const override;
  void UpdateItemAreaOnGrid(const Item& item, ItemSize newItemSize, Cell newPosition) override;
  // Adds columns at the right and rows at the bottom. False when both numbers are 0.
  bool Expand(int32_t addWidth, int32_t addHeight);

  Item* GetItem(const core::UniqueId& itemId) const override;
  Item* GetItemAt(Cell position) const override;
  Item* GetItemAtIndex(int32_t index) const override;  // in the order of adding
  // Throws for an item that isn't in here.
  Cell GetItemPosition(const Item& item) const override;
  bool CanFit(Cell position, ItemSize size, const core::UniqueId& selfItemId = core::UniqueId::Empty) const override;

 private:
  struct ItemInfo {
    Cell position;
    size_t place = 0;  // in _itemsAsList
  };
  // Items of that size don't fit above that row.
  struct SearchStart {
    ItemSize size;
    int32_t row;
  };
  struct Search {
    std::span<const RectInContainer> reservedSpace = {};
    const Item* selfItem = nullptr;  // the cells of this item count as free
    Cell ignoreCell = Cell::None;
  };

  Cell FindCellToFit(ItemSize itemSize, const Search& search) const;
  Cell FindCellToFit(ItemSize itemSize) const { return FindCellToFit(itemSize, Search()); }
  // These two functions don't update the statuses of the items above.
  bool PlaceItem(Item& item, Cell position);
  ItemPtr TakeOut(const core::UniqueId& itemId);
  bool CanAddItemsInternal(std::span<Item* const> items, std::vector<RectInContainer>& rects, bool canRotate,
                           bool earlyExit) const;
  void FillArea(Cell position, ItemSize size, const core::UniqueId& itemId);
  bool IsInside(Cell position, ItemSize size) const;
  size_t IndexOf(Cell position) const;
  SearchStart& SearchStartFor(ItemSize size) const;
  void CloseGaps() const;

  Item* const _owner;
  mutable std::vector<ItemPtr> _itemsAsList;  // removed items leave a gap until the next walk
  mutable std::unordered_map<core::UniqueId, ItemInfo> _items;
  int32_t _width;
  int32_t _height;
  const ItemsFilterPtr _itemsFilter;
  std::vector<core::UniqueId> _itemsGrid;  // row by row
  mutable std::vector<SearchStart> _searchStarts;
};

}  // namespace items
