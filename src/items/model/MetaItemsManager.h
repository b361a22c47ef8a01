#pragma once

#include <unordered_map>
#include <unordered_set>

#include "items/model/IItemsManager.h"
#include "items/model/ItemTemplatesRepository.h"

namespace items {

// An items manager for one piece of work on the meta side, such as putting a reward together: make it, use it, drop it.
// It is authoritative. An unknown template or an id that is taken are errors of the program here: these throw.
class MetaItemsManager final : public IItemsManager {
 public:
  explicit MetaItemsManager(const IItemTemplatesRepository& itemTemplatesRepository)
      : _itemTemplatesRepository(itemTemplatesRepository) {}

  bool IsAuthoritative() const override { return true; }
  engine::Event<Item&>& ItemAdded() override { return _itemAdded; }
  engine::Event<Item&>& ItemRemoved() override { return _itemRemoved; }

  ItemPtr Create(const core::UniqueId& templateId) override;
  ItemPtr Create(const core::UniqueId& id, const core::UniqueId& templateId) override;
  ItemPtr Create(const ItemDto& dto) override;
  ItemPtr CreateWithoutRegistration(const core::UniqueId& templateId) override;
  ItemPtr CreateWithoutRegistration(const ItemDto& dto) override;
  ItemPtr CreateOrUpdate(const ItemDto& dto) override;
  bool TryUpdate(const ItemDto& dto) override;

  Item* Find(const core::UniqueId& id) const override;
  void Remove(const core::UniqueId& id) override;
  void Erase(const core::UniqueId& id) override;
  bool AddPreviouslyRemovedItem(Item& item) override;

  const Item* TryGetTemplate(const core::UniqueId& templateId) const override;
  const Item& FindTemplate(const core::UniqueId& templateId) const override;

 private:
  ItemPtr Register(ItemPtr item);

  const IItemTemplatesRepository& _itemTemplatesRepository;
  engine::Event<Item&> _itemAdded;
  engine::Event<Item&> _itemRemoved;
  std::unordered_map<core::UniqueId, ItemPtr> _items;
  std::unordered_set<core::UniqueId> _removedItemIds;
};

}  // namespace items
