#pragma once

#include <unordered_map>
#include <unordered_set>

#include "items/model/IItemsManager.h"
#include "items/model/IdProvider.h"
#include "items/model/ItemTemplatesRepository.h"

namespace engine {
class Logger;
}

namespace items {

// The register of an items manager. Derived classes decide how new items are added.
class BaseItemsManager : public IItemsManager {
 public:
  engine::Event<Item&>& ItemAdded() final { return _itemAdded; }
  engine::Event<Item&>& ItemRemoved() final { return _itemRemoved; }

  using IItemsManager::Create;
  ItemPtr Create(const core::UniqueId& templateId) final { return Create(_idProvider.GetNextId(), templateId); }
  ItemPtr Create(const ItemDto& dto) final;
  ItemPtr CreateWithoutRegistration(const core::UniqueId& templateId) final;
  ItemPtr CreateWithoutRegistration(const ItemDto& dto) final;
  ItemPtr CreateOrUpdate(const ItemDto& dto) final;
  bool TryUpdate(const ItemDto& dto) final;

  Item* Find(const core::UniqueId& id) const final;
  bool AddPreviouslyRemovedItem(Item& item) final;

  const Item* TryGetTemplate(const core::UniqueId& templateId) const final;
  const Item& FindTemplate(const core::UniqueId& templateId) const final;

 protected:
  // All arguments have to outlive the manager.
  BaseItemsManager(const IItemTemplatesRepository& itemTemplatesRepository, IIdProvider& idProvider,
                   const engine::Logger& log)
      : _itemTemplatesRepository(itemTemplatesRepository), _log(log), _idProvider(idProvider) {}

  virtual ItemPtr Register(ItemPtr item);  // replaces an item with the same id
  // Also removes the item's content. False when there is no such item.
  bool TryRemove(const core::UniqueId& id);
  void ForgetRemoved(const core::UniqueId& id) { _removedItemIds.erase(id); }

  const IItemTemplatesRepository& _itemTemplatesRepository;
  const engine::Logger& _log;  // the logger of the derived class

 private:
  virtual void LogAdded(const Item& item) const = 0;
  virtual void LogRemoved(const core::UniqueId& id) const = 0;

  IIdProvider& _idProvider;
  engine::Event<Item&> _itemAdded;
  engine::Event<Item&> _itemRemoved;
  std::unordered_map<core::UniqueId, ItemPtr> _items;
  std::unordered_set<core::UniqueId> _removedItemIds;
};

}  // namespace items
