/*
 * Creates, registers and removes items under unique ids. Create passes the new item to Register,
 * which refuses a taken id before the base class gets the item. Failures to create or register
 * throw, while removing an unknown id only logs an error. Erase first removes the item and then
 * makes the base class forget it.
 */
#include "items/model/MetaItemsManager.h"

#include "engine/base/Error.h"
#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "items/dto/ItemFactory.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("MetaItemsManager");
// Shared by all managers of this class, as each constructor passes the same object to the base
// class.
static IdProvider _newIds;

MetaItemsManager::MetaItemsManager(const IItemTemplatesRepository& itemTemplatesRepository)
    : BaseItemsManager(itemTemplatesRepository, _newIds, kLog) {}

ItemPtr MetaItemsManager::Create(const core::UniqueId& id, const core::UniqueId& templateId) {
  ItemPtr item = ItemFactory::CreateInstance(_itemTemplatesRepository, id, templateId);
  if (!item) throw engine::Error(engine::Format("Can't create item from template {0}", templateId.ToString()));
  return Register(std::move(item));
}

ItemPtr MetaItemsManager::Register(ItemPtr item) {
  // Has to come before the move below, after which `item` can no longer be used for the check or
  // the message.
  if (Has(item->Id()))
    throw engine::InvalidOperation(engine::Format("Item already exist! (itemId={0},itemTemplateId={1})",
                                                  item->Id().ToString(), item->TemplateId().ToString()));
  return BaseItemsManager::Register(std::move(item));
}

void MetaItemsManager::Remove(const core::UniqueId& id) {
  if (!TryRemove(id)) _log.Error("Can't remove item with id: {ItemId} - it doesn't exist", id);
}

void MetaItemsManager::Erase(const core::UniqueId& id) {
  const core::UniqueId erased = id;  // the reference may belong to the item, which ends here
  Remove(erased);
  ForgetRemoved(erased);
}

void MetaItemsManager::LogAdded(const Item& item) const {
  _log.Debug("Add item {ItemId} with data {TemplateId}", item.Id(), item.TemplateId());
}

void MetaItemsManager::LogRemoved(const core::UniqueId& id) const {
  _log.Trace("Removed item with id {ItemId}", id);
}

}  // namespace items
