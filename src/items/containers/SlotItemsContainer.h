#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "items/containers/ItemSlot.h"
#include "items/model/IItemsContainer.h"

namespace items {

// A row of slots, each for one kind of item, such as the modules of a weapon. Slot i is the cell (i, 0). Items in slots
// aren't rotated, and may enlarge the owner.
class SlotItemsContainer final : public IItemsContainer {
 public:
  // Makes empty slots with the rules of `slotsConfiguration`.
  SlotItemsContainer(Item* owner, std::span<const ItemSlot> slotsConfiguration);
  ~SlotItemsContainer() override;

  std::span<const ItemSlot> Slots() const { return _itemSlots; }
  int32_t GetSlotTypeByIndex(int32_t index) const;  // -1 for an index out of range
  Item* GetItemBySlotIndex(int32_t index) const;
  // These functions use the first slot of that type.
  const ItemSlot* FindSlot(int32_t slotType) const;
  Item* GetItemInSlot(int32_t slotType) const;
  Cell GetPositionForSlotType(int32_t slotType) const;
  // Whether a slot of that type accepts the item, also while it is occupied.
  bool AddItemFilterCheck(const Item& item, int32_t slotType) const;
  const ItemSlot* FindSlotWithItemId(const core::UniqueId& itemId) const;
  // Whether the slot at that cell is free and accepts the item. Throws for a cell without a slot.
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
  // Assigns each item the first free slot that accepts it, in the order of the list. Appends the ids of all items that
  // get a slot, also when everything fits. True for an empty list.
  bool CanAddItems(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds,
                   bool canRotate) const override;
  bool CanAddAllItems(std::span<Item* const> items) const;

  using IItemsContainer::RemoveItem;
  ItemPtr RemoveItem(const core::UniqueId& itemId) override;
  void RemoveAllItems() override;

  // Items in slots can't be resized: both functions throw.
  std::optional<Cell> ResizeItemCheck(const Item& item, ItemSize newItemSize) const override;
  void UpdateItemAreaOnGrid(const Item& item, ItemSize newItemSize, Cell newPosition) override;

  Item* GetItem(const core::UniqueId& itemId) const override;
  Item* GetItemAt(Cell position) const override;
  Item* GetItemAtIndex(int32_t index) const override;  // in the order of adding
  // For an item that isn't in the container, returns the slot that it would get.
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

// The slots of an item that has slots instead of a grid, such as a weapon for its modules. Null for other items.
SlotItemsContainer* GetSlots(const Item& item);

}  // namespace items
