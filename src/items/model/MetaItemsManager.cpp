#include "items/model/MetaItemsManager.h"

#include <utility>

#include "engine/base/Error.h"
#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "items/containers/IItemsContainer.h"
#include "items/dto/ItemFactory.h"

namespace items {

static const engine::Logger _log = engine::Logger::Get("MetaItemsManager");

ItemPtr MetaItemsManager::Create(const core::UniqueId& templateId) {
  return Create(core::UniqueId::New(), templateId);
}

ItemPtr MetaItemsManager::Create(const core::UniqueId& id, const core::UniqueId& templateId) {
  ItemPtr item = ItemFactory::CreateInstance(_itemTemplatesRepository, id, templateId);
  if (!item) throw engine::Error(engine::Format("Can't create item from template {0}", templateId.ToString()));
  return Register(std::move(item));
}

ItemPtr MetaItemsManager::Create(const ItemDto& dto) {
  ItemPtr item = CreateWithoutRegistration(dto);
  return item ? Register(std::move(item)) : nullptr;
}

ItemPtr MetaItemsManager::CreateWithoutRegistration(const core::UniqueId& templateId) {
  return ItemFactory::CreateInstance(_itemTemplatesRepository, core::UniqueId::New(), templateId);
}

ItemPtr MetaItemsManager::CreateWithoutRegistration(const ItemDto& dto) {
  return ItemFactory::CreateInstance(_itemTemplatesRepository, *this, dto);
}

ItemPtr MetaItemsManager::CreateOrUpdate(const ItemDto& dto) {
  ItemPtr item = ItemFactory::CreateOrUpdateInstance(_itemTemplatesRepository, *this, dto);
  return item && !Has(item->Id()) ? Register(std::move(item)) : item;
}

bool MetaItemsManager::TryUpdate(const ItemDto& dto) {
  Item* item = Find(dto.Id);
  return item && ItemFactory::ApplyDto(*this, *item, dto);
}

ItemPtr MetaItemsManager::Register(ItemPtr item) {
  const core::UniqueId& id = item->Id();
  if (!_items.try_emplace(id, item).second)
    throw engine::InvalidOperation(engine::Format("Item already exist! (itemId={0},itemTemplateId={1})", id.ToString(),
                                                  item->TemplateId().ToString()));
  _itemAdded.Raise(*item);
  _log.Debug("Add item {ItemId} with data {TemplateId}", id, item->TemplateId());
  return item;
}

Item* MetaItemsManager::Find(const core::UniqueId& id) const {
  const auto found = _items.find(id);
  return found == _items.end() ? nullptr : found->second.get();
}

void MetaItemsManager::Remove(const core::UniqueId& id) {
  const auto node = _items.extract(id);
  if (node.empty()) {
    _log.Error("Can't remove item with id: {ItemId} - it doesn't exist", id);
    return;
  }
  const ItemPtr& item = node.mapped();
  _removedItemIds.insert(item->Id());
  _itemRemoved.Raise(*item);
  _log.Trace("Removed item with id {ItemId}", item->Id());
  if (item->IsContainer())
    for (const Item& inside : item->Container()->GetItems(false))
      if (Has(inside.Id())) Remove(inside.Id());
}

void MetaItemsManager::Erase(const core::UniqueId& id) {
  const core::UniqueId erased = id;  // may be the item's own
  Remove(erased);
  _removedItemIds.erase(erased);
}

bool MetaItemsManager::AddPreviouslyRemovedItem(Item& item) {
  if (!_removedItemIds.contains(item.Id())) {
    _log.Error("Can't add item with not used id {ItemId}", item.Id());
    return false;
  }
  if (!_items.try_emplace(item.Id(), item.shared_from_this()).second) {
    _log.Error("Item with id {ItemId} already exist", item.Id());
    return false;
  }
  _removedItemIds.erase(item.Id());
  if (item.IsContainer())
    for (Item& inside : item.Container()->GetItems(false)) AddPreviouslyRemovedItem(inside);
  return true;
}

const Item* MetaItemsManager::TryGetTemplate(const core::UniqueId& templateId) const {
  return _itemTemplatesRepository.TryGetData(templateId);
}

const Item& MetaItemsManager::FindTemplate(const core::UniqueId& templateId) const {
  return _itemTemplatesRepository.GetData(templateId);
}

}  // namespace items
