/*
 * Finds an account's items and reads or sets the statuses kept on the items themselves. Status
 * calls resolve an id through the items manager, while item lookups ask the equipment first and
 * fall back to the inventory.
 */
#include "items/equipment/MetaAccountItemsProvider.h"

#include "engine/log/Log.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/model/StatusesComponent.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("MetaAccountItemStatusProvider");

// A null manager ends like an unknown id: the error is logged and null returned, so callers have
// to check the result.
Item* MetaAccountItemStatusProvider::FindItem(const core::UniqueId& itemId) const {
  Item* item = _itemsManager ? _itemsManager->Find(itemId) : nullptr;
  if (!item) kLog.Error("Can't find item with (ItemId={ItemId})", itemId);
  return item;
}

// Changes nothing when the id isn't found or the item is no container.
void MetaAccountItemStatusProvider::SetIsInspected(const core::UniqueId& itemId, bool value) {
  const Item* item = FindItem(itemId);
  if (item && item->IsContainer()) item->Container()->SetInspected(value);
}

bool MetaAccountItemStatusProvider::IsInspected(const core::UniqueId& itemId) const {
  const Item* item = FindItem(itemId);
  return item && item->IsContainer() && item->Container()->IsInspected();
}

// An item without a StatusesComponent gives None, the same as a missing item.
ItemStatusId MetaAccountItemStatusProvider::GetItemStatusId(const core::UniqueId& itemId) const {
  const Item* item = FindItem(itemId);
  const auto* statuses = item ? item->GetComponent<StatusesComponent>() : nullptr;
  return statuses ? statuses->SelfStatuses() : ItemStatusId::None;
}

// The flag for used items has no effect here, and `recursively` reaches the inventory lookup
// alone.
Item* MetaAccountItemsProvider::FindItem(const core::UniqueId& itemId, bool, bool recursively) const {
  Item* item = FindItemInEquipment(itemId);
  return item ? item : FindItemInInventory(itemId, recursively);
}

Item* MetaAccountItemsProvider::FindItemInEquipment(const core::UniqueId& itemId) const {
  return _equipment ? _equipment->FindItem(itemId) : nullptr;
}

Item* MetaAccountItemsProvider::FindItemInInventory(const core::UniqueId& itemId, bool recursively) const {
  return _inventory ? _inventory->FindItem(itemId, recursively) : nullptr;
}

// The inventory's items are appended after the equipment's; the vector isn't cleared first.
void MetaAccountItemsProvider::GatherItems(std::vector<Item*>& items, bool recursively) const {
  if (_equipment) _equipment->GatherItems(items, recursively);
  for (Item& item : ItemsEnumerable(_inventory, recursively)) items.push_back(&item);
}

}  // namespace items
