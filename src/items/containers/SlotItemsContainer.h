#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "items/containers/IItemsContainer.h"
#include "items/containers/ItemSlot.h"

namespace items {

// A row of slots, each for one item of its kind: the modules of a weapon, say. Slot i is the cell (i, 0). What is in a
// slot isn't rotated, and may make the owner grow.
class SlotItemsContainer final : public IItemsContainer {
 public:
  // Gets empty slots with the rules of these.
  SlotItemsContainer(Item* owner, std::span<const ItemSlot> slotsConfiguration);
  ~SlotItemsContainer() override;

  std::span<const ItemSlot> Slots() const { return _itemSlots; }
  int32_t GetSlotTypeByIndex(int32_t index) const;  // -1 for an index out of range
  Item* GetItemBySlotIndex(int32_t index) const;
  // These take the first slot of that type.
  const ItemSlot* FindSlot(int32_t slotType) const;
  Item* GetItemInSlot(int32_t slotType) const;
  Cell GetPositionForSlotType(int32_t slotType) const;
  // Whether a slot of that type takes such items, free or not.
  bool AddItemFilterCheck(const Item& item, int32_t slotType) const;
  const ItemSlot* FindSlotWithItemId(const core::UniqueId& itemId) const;
  // Whether that slot is free and takes the item. Throws for a cell that is no slot.
  bool CanFit(Cell position, const Item& item) const;
  bool IsValidPosition(Cell position) const;

  Item* Owner() const override { return _owner; }
  int32_t Width() const override { return static_cast<int32_t>(_itemSlots.size()); }
  int32_t Height() const override { return 1; }
  int32_t ItemsCount() const override { return static_cast<int32_t>(_itemsAsList.size()); }
  int32_t CellsCount() const override { return Width(); }

  using IItemsContainer::AddItem;
  bool AddItem(Item& item, bool disableTriggers) override;
  bool AddItem(Item& item, Cell position, bool disableTriggers) override;
  bool AddAllItems(std::span<Item* const> items) override;
  bool AddItemFilterCheck(const Item& item) const override { return FindSlotIndexForItem(item, nullptr) != -1; }
  std::optional<ItemPlacement> AddItemCheck(const Item& item, const Item* replacedItem = nullptr) const override;
  // Each item takes the first free slot that accepts it, in the order of the list; all that find one are listed, also
  // when everything fits. An empty list fits.
  bool CanAddItems(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds,
                   bool canRotate) const override;
  bool CanAddAllItems(std::span<Item* const> items) const;

  using IItemsContainer::RemoveItem;
  ItemPtr RemoveItem(const core::UniqueId& itemId) override;
  void RemoveAllItems() override;

  // Nothing grows in a slot: these throw.
  std::optional<Cell> ResizeItemCheck(const Item& item, ItemSize newItemSize) const override;
  void UpdateItemAreaOnGrid(const Item& item, ItemSize newItemSize, Cell newPosition) override;

  Item* GetItem(const core::UniqueId& itemId) const override;
  Item* GetItemAt(Cell position) const override;
  Item* GetItemAtIndex(int32_t index) const override;  // in the order of adding
  // For an item that isn't in here, the slot that it would be offered.
  Cell GetItemPosition(const Item& item) const override;
  bool CanFit(Cell position, ItemSize size, const core::UniqueId& selfItemId = core::UniqueId::Empty) const override;

 private:
  int32_t FindSlotIndexForItem(const Item& item, const Item* replacedItem) const;
  bool CanAddItemsInternal(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds,
                           bool earlyExit) const;
  const ItemSlot& SlotAt(Cell position) const;
  void UpdateOwner(bool withStatuses);

  Item* const _owner;
  std::vector<ItemSlot> _itemSlots;
  std::vector<Item*> _itemsAsList;  // what is in the slots, in the order of adding
};

// The slots of an item that has some instead of a grid, such as a weapon for its modules. Null for others.
SlotItemsContainer* GetSlots(const Item& item);

}  // namespace items
