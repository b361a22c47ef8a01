#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "items/containers/ItemsContainer.h"

namespace items {

// One grid of a SplittedItemsContainer, as design data describes it.
struct SplittedContainerData {
  ENGINE_RECORD(SplittedContainerData)
  ItemSize Size{1, 1};
  Cell Position;                    // the position of the grid's first cell in the whole container
  float HorizontalCellPadding = 0;  // the distance between the grid's cells on the screen
  ItemsFilterPtr ItemsFilter;
};

// A container of several grids side by side, such as the pockets of a vest. Cells are counted over all grids; an item
// always lies within one grid. Gaps between the grids hold no items.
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

  // The grids, in the order in which they are tried for new items.
  std::span<const Container> Containers() const { return _containers; }
  // Null for a cell in a gap or outside.
  const Container* GetContainerAtPosition(Cell globalPosition) const;

  Item* Owner() const override { return _owner; }
  int32_t Width() const override { return _size.Width; }
  int32_t Height() const override { return _size.Height; }
  int32_t ItemsCount() const override;
  int32_t CellsCount() const override { return _cellsCount; }  // without gaps

  // With `disableTriggers`, both functions throw.
  using IItemsContainer::AddItem;
  bool AddItem(Item& item, bool disableTriggers) override;
  bool AddItem(Item& item, Cell position, bool disableTriggers) override;
  // Checks the room without rotating, then adds with rotating: in rare cases one item doesn't fit, which returns false
  // although the others were added.
  bool AddAllItems(std::span<Item* const> items) override;
  bool AddItemFilterCheck(const Item& item) const override;
  std::optional<ItemPlacement> AddItemCheck(const Item& item, const Item* replacedItem = nullptr) const override;
  // Empties `addedItemIds` when everything fits.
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
