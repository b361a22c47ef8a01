/*
 * Forwards container calls to an equipment, with a cell's J as the slot index. The adapter keeps
 * no item state of its own, so adapters for one equipment show the same slots. CreateEquipmentItem
 * attaches a provider to a new item, and the provider builds an adapter with that item as owner.
 * Removal changes the equipment directly, slot by slot.
 */
#include "items/equipment/EquipmentContainerAdapter.h"

#include "engine/types/TypeBuilder.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/model/BaseComponent.h"

namespace items {

bool EquipmentContainerAdapter::IsInspected() const {
  // The loop ends at the first inspectable item. Without one there is nothing to search, so the
  // equipment counts as inspected.
  for (const Item& item : GetItems(false))
    if (item.IsInspectable()) return item.Container()->IsInspected();
  return true;
}

void EquipmentContainerAdapter::SetInspected(bool value) {
  for (const Item& item : GetItems(false))
    if (item.IsInspectable()) item.Container()->SetInspected(value);
}

bool EquipmentContainerAdapter::AddItem(Item&, Cell) {
  return false;
}

bool EquipmentContainerAdapter::AddItem(Item& item, bool) {
  return _equipment.CanAddItem(item, true);
}

bool EquipmentContainerAdapter::AddItem(Item& item, Cell position, bool) {
  return _equipment.CanAddItem(item, position.J, true);
}

bool EquipmentContainerAdapter::AddAllItems(std::span<Item* const> items) {
  bool isAllAdded = true;
  // A failure doesn't end the loop: if the second of three items finds no place, the third is
  // still tried and the result is false. An empty span gives true.
  for (Item* item : items) isAllAdded &= ItemsContainerUtils::AddItemInNestedContainer(*this, *item).has_value();
  return isAllAdded;
}

bool EquipmentContainerAdapter::AddItemFilterCheck(const Item& item) const {
  // Looks only at the slots themselves, so this can be false while AddItem returns true because an
  // equipped container has room.
  return _equipment.CanEquipItem(item).has_value();
}

std::optional<ItemPlacement> EquipmentContainerAdapter::AddItemCheck(const Item&, const Item*) const {
  return std::nullopt;
}

bool EquipmentContainerAdapter::CanAddItems(std::span<Item* const> items, std::vector<core::UniqueId>& addedItemIds,
                                            bool) const {
  return ItemsContainerUtils::CanAddItemsInNestedContainer(*this, items, addedItemIds, true);
}

ItemPtr EquipmentContainerAdapter::RemoveItem(const core::UniqueId& itemId) {
  const int32_t slotIndex = _equipment.GetSlotIndexForItem(itemId);
  return slotIndex == -1 ? nullptr : _equipment.RemoveItemFromSlot(slotIndex);
}

bool EquipmentContainerAdapter::CanRemoveItem(const Item& item) const {
  const int32_t slotIndex = _equipment.GetSlotIndexForItem(item.Id());
  // An item inside an equipped backpack has no slot index, so the slot rules below don't apply to
  // it. Items found nowhere in the equipment give false.
  if (slotIndex == -1) return _equipment.ContainsItem(item.Id());
  return _equipment.IsSlotPickable(slotIndex, ItemSlotAccess::ForOthers) && !_equipment.IsBodyPartSlot(slotIndex);
}

void EquipmentContainerAdapter::RemoveAllItems() {
  // Skips the checks of CanRemoveItem, so body parts go too. Each call counts as a change, even
  // for an empty slot.
  for (int32_t slotIndex = 0; slotIndex < _equipment.SlotsCount(); ++slotIndex)
    _equipment.RemoveItemFromSlot(slotIndex);
}

std::optional<Cell> EquipmentContainerAdapter::ResizeItemCheck(const Item& item, ItemSize) const {
  // A slot holds one item of whatever size, so a resized item keeps its cell.
  return GetItemPosition(item);
}

void EquipmentContainerAdapter::UpdateItemAreaOnGrid(const Item&, ItemSize, Cell) {}

Item* EquipmentContainerAdapter::GetItemAtIndex(int32_t index) const {
  return _equipment.IsValidSlotIndex(index) ? _equipment.GetItemFromSlot(index) : nullptr;
}

bool EquipmentContainerAdapter::CanFit(Cell position, ItemSize, const core::UniqueId& selfItemId) const {
  // The cell has to be an existing slot, because unlike GetItemAtIndex this lookup has no range
  // check before it.
  const Item* item = GetItemAt(position);
  return !item || item->Id() == selfItemId;
}

std::unique_ptr<IItemsContainer> EquipmentContainerProvider::InitializeContainer(Item& owner) {
  return std::make_unique<EquipmentContainerAdapter>(&owner, _equipment);
}

std::unique_ptr<AbstractItemComponent> EquipmentContainerProvider::Clone() const {
  return std::make_unique<EquipmentContainerProvider>(_equipment);
}

void EquipmentContainerProvider::Describe(engine::TypeBuilder<EquipmentContainerProvider>& t) {
  t.Base<AbstractItemComponent>().Implements<IContainerProvider>();
}

ItemPtr EquipmentUtils::CreateEquipmentItem(Equipment& equipment) {
  ItemPtr item = Item::CreateDefault(equipment.Id(), nullptr);
  InitializeEquipmentItemsContainer(*item, equipment);
  return item;
}

void EquipmentUtils::InitializeEquipmentItemsContainer(Item& equipmentItem, Equipment& equipment) {
  // An item that lies in the equipment must not get it as its container, or it would contain
  // itself.
  if (equipmentItem.HasComponent<EquipmentContainerProvider>() || equipment.ContainsItem(equipmentItem.Id())) return;
  equipmentItem.AddComponent(std::make_unique<EquipmentContainerProvider>(equipment));
}

}  // namespace items
