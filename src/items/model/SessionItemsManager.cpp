/*
 * Creates, registers and removes items by id for one session, on top of the bookkeeping in
 * BaseItemsManager. Create refuses an id that is in use before it builds anything, and registers
 * only what the factory could make. Remove and Erase both go through TryRemove, but Erase also
 * drops what is kept about the removed item and doesn't report an unknown id.
 */
#include "items/model/SessionItemsManager.h"

#include "engine/log/Log.h"
#include "items/dto/ItemFactory.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("SessionItemsManager");

SessionItemsManager::SessionItemsManager(const IItemTemplatesRepository& itemTemplatesRepository,
                                         IIdProvider& idProvider, bool isAuthoritative)
    : BaseItemsManager(itemTemplatesRepository, idProvider, kLog), _isAuthoritative(isAuthoritative) {}

ItemPtr SessionItemsManager::Create(const core::UniqueId& id, const core::UniqueId& templateId) {
  if (Has(id)) {
    _log.Error("You've already created item with id {ItemId}", id);
    return nullptr;
  }
  ItemPtr item = ItemFactory::CreateInstance(_itemTemplatesRepository, id, templateId);
  // The factory's null goes straight to the caller, so Register never sees a null item.
  return item ? Register(std::move(item)) : nullptr;
}

void SessionItemsManager::Remove(const core::UniqueId& id) {
  if (!TryRemove(id)) _log.Error("Item with id: {ItemId} doesn't exist", id);
}

void SessionItemsManager::Erase(const core::UniqueId& id) {
  const core::UniqueId erased = id;  // the reference may belong to the item, which ends here
  TryRemove(erased);
  ForgetRemoved(erased);
}

void SessionItemsManager::LogAdded(const Item& item) const {
  _log.Debug("Added item {ItemId} with template {TemplateId}", item.Id(), item.TemplateId());
}

void SessionItemsManager::LogRemoved(const core::UniqueId& id) const {
  _log.Debug("Removed item with id {ItemId}", id);
}

}  // namespace items
