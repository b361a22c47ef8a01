#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "items/containers/ItemsContainer.h"

namespace items {

// One of the grids of a SplittedItemsContainer, as design data has it.
struct SplittedContainerData {
  ENGINE_RECORD(SplittedContainerData)
  ItemSize Size{1, 1};
  Cell Position;                    // of its first cell, in the whole
  float HorizontalCellPadding = 0;  // how far apart its cells are drawn
  ItemsFilterPtr ItemsFilter;
};

// Several grids side by side, such as the pockets of a vest. Cells are those of the whole; an item always lies within
// one grid. Between the grids there may be gaps, which hold nothing.
class SplittedItemsContainer final : public IItemsContainer {
 public:
  struct Container {
    std::unique_ptr<ItemsContainer> Grid;
    Cell Position;
    float HorizontalCellPadding = 0;

    bool Contains(Cell globalPosition) const;
    Cell TransformGlobalToLocal(Cell globalPosition) const { return globalPosition - Position; }
    Cell TransformLocalToGlobal(Cell localPosition) const { return localPosition + Position; }
  };

  SplittedItemsContainer(Item* owner, std::span<const SplittedContainerData> data);

  // Items are offered to the first one first.
  std::span<const Container> Containers() const { return _containers; }
  // Null in a gap and outside.
  const Container* GetContainerAtPosition(Cell globalPosition) const;

  Item* Owner() const override { return _owner; }
  int32_t Width() const override { return _size.Width; }
  int32_t Height() const override { return _size.Height; }
  int32_t ItemsCount() const override;
  int32_t CellsCount() const override { return _cellsCount; }  // without gaps

  // Throw when they are to leave the statuses to the caller.
  using IItemsContainer::AddItem;
  bool AddItem(Item& item, bool disableTriggers) override;
  bool AddItem(Item& item, Cell position, bool disableTriggers) override;
  // Checked without rotating, then added with it: in rare cases an item is left over, which gives false while the
  // others stay.
  bool AddAllItems(std::span<Item* const> items) override;
  bool AddItemFilterCheck(const Item& item) const override;
  std::optional<ItemPlacement> AddItemCheck(const Item& item, const Item* replacedItem = nullptr) const override;
  // The list is emptied when everything fits.
  bool CanAddItems(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds,
                   bool canRotate) const override;
  bool CanAddAllItems(std::span<Item* const> items) const;

  using IItemsContainer::RemoveItem;
  ItemPtr RemoveItem(const core::UniqueId& itemId) override;
  void RemoveAllItems() override;
  std::optional<Cell> ResizeItemCheck(const Item& item, ItemSize newItemSize) const override;
  void UpdateItemAreaOnGrid(const Item& item, ItemSize newItemSize, Cell newPosition) override;

  Item* GetItem(const core::UniqueId& itemId) const override;
  Item* GetItemAt(Cell position) const override;
  Item* GetItemAtIndex(int32_t index) const override;     // grid by grid
  Cell GetItemPosition(const Item& item) const override;  // None for an item that isn't in here
  bool CanFit(Cell position, ItemSize size, const core::UniqueId& selfItemId = core::UniqueId::Empty) const override;

 private:
  const Container* FindContainerOf(const core::UniqueId& itemId) const;

  Item* const _owner;
  std::vector<Container> _containers;
  ItemSize _size{1, 1};
  int32_t _cellsCount = 0;
};

}  // namespace items
