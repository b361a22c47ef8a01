#pragma once

#include "items/equipment/Equipment.h"
#include "items/model/AbstractItemComponent.h"
#include "items/model/IItemsContainer.h"

namespace items {

// Makes an equipment usable as a container, for code that searches, shows or empties containers. It is one column with
// a cell for each slot: slot s is the cell (0, s), unlike the cells of slot containers.
//
// The adapter never puts an item into a slot: its functions for adding only tell whether the equipment could take the
// item. Use Equipment::EquipItem or TryAddItem to place items.
class EquipmentContainerAdapter final : public IItemsContainer {
 public:
  // Owner and equipment have to outlive the adapter.
  EquipmentContainerAdapter(Item* owner, items::Equipment& equipment) : _owner(owner), _equipment(equipment) {}

  items::Equipment& Equipment() const { return _equipment; }

  Item* Owner() const override { return _owner; }
  int32_t Width() const override { return _equipment.SlotsCount(); }
  int32_t Height() const override { return 1; }
  int32_t ItemsCount() const override { return _equipment.SlotsCount(); }  // also counts empty slots
  int32_t CellsCount() const override { return _equipment.SlotsCount(); }
  // The state of the first container that has to be searched at all; SetInspected changes all containers.
  bool IsInspected() const override;
  void SetInspected(bool value) override;

  using IItemsContainer::AddItem;
  bool AddItem(Item& item, Cell position) override;  // always false
  bool AddItem(Item& item, bool disableTriggers) override;
  bool AddItem(Item& item, Cell position, bool disableTriggers) override;
  bool AddAllItems(std::span<Item* const> items) override;
  bool AddItemFilterCheck(const Item& item) const override;
  std::optional<ItemPlacement> AddItemCheck(const Item& item, const Item* replacedItem = nullptr) const override;
  bool CanAddItems(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds,
                   bool canRotate) const override;

  using IItemsContainer::RemoveItem;
  // Removes only items in slots.
  ItemPtr RemoveItem(const core::UniqueId& itemId) override;
  // True for items that another player may loot: not in slots for body parts, nor in slots that are closed for others.
  bool CanRemoveItem(const Item& item) const override;
  void RemoveAllItems() override;

  std::optional<Cell> ResizeItemCheck(const Item& item, ItemSize newItemSize) const override;
  void UpdateItemAreaOnGrid(const Item& item, ItemSize newItemSize, Cell newPosition) override;

  // Also finds items in equipped containers.
  Item* GetItem(const core::UniqueId& itemId) const override { return _equipment.FindItem(itemId); }
  Item* GetItemAt(Cell position) const override { return _equipment.GetItemFromSlot(position.J); }
  Item* GetItemAtIndex(int32_t index) const override;
  Cell GetItemPosition(const Item& item) const override { return {0, _equipment.GetSlotIndexForItem(item.Id())}; }
  bool CanFit(Cell position, ItemSize size, const core::UniqueId& selfItemId = core::UniqueId::Empty) const override;

 private:
  Item* const _owner;
  items::Equipment& _equipment;
};

// Makes an item have an equipment as its container. Belongs to no template and is never stored. The equipment has to
// outlive the item; clones of the item have the same equipment.
class EquipmentContainerProvider final : public AbstractItemComponent, public IContainerProvider {
 public:
  ENGINE_TYPE(EquipmentContainerProvider)
  explicit EquipmentContainerProvider(items::Equipment& equipment) : _equipment(equipment) {}

  items::Equipment& Equipment() const { return _equipment; }
  std::unique_ptr<IItemsContainer> InitializeContainer(Item& owner) override;
  std::unique_ptr<AbstractItemComponent> Clone() const override;

 private:
  items::Equipment& _equipment;
};

namespace EquipmentUtils {

// Makes a new item that has the equipment as its container, and the equipment's id.
ItemPtr CreateEquipmentItem(Equipment& equipment);
// Does the same for an existing item, such as a character's. Does nothing if the item already has an equipment, or
// lies in this one.
void InitializeEquipmentItemsContainer(Item& equipmentItem, Equipment& equipment);

}  // namespace EquipmentUtils
}  // namespace items
