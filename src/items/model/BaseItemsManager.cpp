/*
 * Keeps the registered items by id and raises an event when one is added or removed. ItemFactory
 * builds and updates the items; Register and TryRemove change the register. Ids of removed items
 * are remembered, and only such an item can come back through AddPreviouslyRemovedItem, until
 * ForgetRemoved drops its id.
 */
#include "items/model/BaseItemsManager.h"

#include "engine/log/Log.h"
#include "items/dto/ItemFactory.h"
#include "items/model/IItemsContainer.h"

namespace items {

ItemPtr BaseItemsManager::Create(const ItemDto& dto) {
  ItemPtr item = CreateWithoutRegistration(dto);
  return item ? Register(std::move(item)) : nullptr;
}

ItemPtr BaseItemsManager::CreateWithoutRegistration(const core::UniqueId& templateId) {
  return ItemFactory::CreateInstance(_itemTemplatesRepository, _idProvider.GetNextId(), templateId);
}

ItemPtr BaseItemsManager::CreateWithoutRegistration(const ItemDto& dto) {
  return ItemFactory::CreateInstance(_itemTemplatesRepository, *this, dto);
}

// An item that is already registered under its id is returned without a second ItemAdded event.
ItemPtr BaseItemsManager::CreateOrUpdate(const ItemDto& dto) {
  ItemPtr item = ItemFactory::CreateOrUpdateInstance(_itemTemplatesRepository, *this, dto);
  return item && !Has(item->Id()) ? Register(std::move(item)) : item;
}

bool BaseItemsManager::TryUpdate(const ItemDto& dto) {
  Item* item = Find(dto.Id);
  return item && ItemFactory::ApplyDto(*this, *item, dto);
}

Item* BaseItemsManager::Find(const core::UniqueId& id) const {
  const auto found = _items.find(id);
  return found == _items.end() ? nullptr : found->second.get();
}

ItemPtr BaseItemsManager::Register(ItemPtr item) {
  // Stored before the event, so a listener can already find the item by its id.
  _items.insert_or_assign(item->Id(), item);
  _itemAdded.Raise(*item);
  LogAdded(*item);
  return item;
}

bool BaseItemsManager::TryRemove(const core::UniqueId& id) {
  // The extracted node keeps the item alive until the method returns, while Find no longer gives
  // it to the listeners of the event.
  const auto node = _items.extract(id);
  if (node.empty()) return false;
  const ItemPtr& item = node.mapped();
  _removedItemIds.insert(item->Id());
  _itemRemoved.Raise(*item);
  LogRemoved(item->Id());
  if (item->IsContainer())
    for (const Item& inside : item->Container()->GetItems(false)) TryRemove(inside.Id());
  return true;
}

bool BaseItemsManager::AddPreviouslyRemovedItem(Item& item) {
  if (!_removedItemIds.contains(item.Id())) {
    _log.Error("Can't add item with not used id {ItemId}", item.Id());
    return false;
  }
  // An item that is already there isn't replaced. The id is erased from the removed ones only
  // after this succeeds.
  if (!_items.try_emplace(item.Id(), item.shared_from_this()).second) {
    _log.Error("Item with id {ItemId} already exist", item.Id());
    return false;
  }
  // No ItemAdded event is raised on this way back.
  _removedItemIds.erase(item.Id());
  if (item.IsContainer())
    for (Item& inside : item.Container()->GetItems(false)) AddPreviouslyRemovedItem(inside);
  return true;
}

const Item* BaseItemsManager::TryGetTemplate(const core::UniqueId& templateId) const {
  return _itemTemplatesRepository.TryGetData(templateId);
}

const Item& BaseItemsManager::FindTemplate(const core::UniqueId& templateId) const {
  return _itemTemplatesRepository.GetData(templateId);
}

}  // namespace items
