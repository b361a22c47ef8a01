#pragma once

#include "items/containers/IItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/model/AbstractItemComponent.h"

namespace items {

// An equipment as a container, for code that searches, shows or empties containers: one row with a cell for each slot.
// Slot s is the cell (0, s), other than in grids and in slot containers.
//
// It never puts anything into a slot. Its adding operations only tell whether the equipment could take the item, so
// don't trust them with one that you have taken out elsewhere: Equipment::EquipItem and TryAddItem place items.
class EquipmentContainerAdapter final : public IItemsContainer {
 public:
  // Both have to outlive it.
  EquipmentContainerAdapter(Item* owner, items::Equipment& equipment) : _owner(owner), _equipment(equipment) {}

  items::Equipment& Equipment() const { return _equipment; }

  Item* Owner() const override { return _owner; }
  int32_t Width() const override { return _equipment.SlotsCount(); }
  int32_t Height() const override { return 1; }
  int32_t ItemsCount() const override { return _equipment.SlotsCount(); }  // also the empty ones
  int32_t CellsCount() const override { return _equipment.SlotsCount(); }
  // What the first container says that has to be searched at all; setting it reaches all of them.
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
  // Only from slots.
  ItemPtr RemoveItem(const core::UniqueId& itemId) override;
  // As somebody else who loots it: not from slots of the body, nor from those closed to others.
  bool CanRemoveItem(const Item& item) const override;
  void RemoveAllItems() override;

  std::optional<Cell> ResizeItemCheck(const Item& item, ItemSize newItemSize) const override;
  void UpdateItemAreaOnGrid(const Item& item, ItemSize newItemSize, Cell newPosition) override;

  // Also in equipped containers.
  Item* GetItem(const core::UniqueId& itemId) const override { return _equipment.FindItem(itemId); }
  Item* GetItemAt(Cell position) const override { return _equipment.GetItemFromSlot(position.J); }
  Item* GetItemAtIndex(int32_t index) const override;
  Cell GetItemPosition(const Item& item) const override { return {0, _equipment.GetSlotIndexForItem(item.Id())}; }
  bool CanFit(Cell position, ItemSize size, const core::UniqueId& selfItemId = core::UniqueId::Empty) const override;

 private:
  Item* const _owner;
  items::Equipment& _equipment;
};

// Makes an item show an equipment as its container. Belongs to no template and is never stored. The equipment has to
// outlive the item; a clone shows the same one.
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

// An item of its own that shows the equipment, with the equipment's id.
ItemPtr CreateEquipmentItem(Equipment& equipment);
// The same for an item that exists, a character's for instance. Nothing happens if it shows one already.
void InitializeEquipmentItemsContainer(Item& equipmentItem, Equipment& equipment);

}  // namespace EquipmentUtils
}  // namespace items
