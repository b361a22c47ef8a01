/*
 * Answers lookups for an account's items in two ways. The null provider stands in where there is
 * no account: it logs most accesses as errors and gives null or leaves the list alone. The session
 * provider looks in the equipment and, when asked to, in the cache of used items; it accepts that
 * either is missing.
 */
#include "engine/log/Log.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/SessionAccountItemsProvider.h"

namespace items {

namespace {

const engine::Logger kLog = engine::Logger::Get("NullAccountItemProvider");

class NullAccountItemProvider final : public IAccountItemsProvider {
 public:
  // The type is qualified because this method's name hides it inside the class.
  items::Equipment* Equipment() const override {
    kLog.Error("Trying access equipment from NullAccountItemProvide");
    return nullptr;
  }
  IItemsContainer* Inventory() const override {
    kLog.Error("Trying access inventory from NullAccountItemProvide");
    return nullptr;
  }
  // Returns a reference, so there has to be an object; the null status provider serves, and
  // nothing is logged.
  IItemStatusProvider& ItemStatusProvider() const override { return IItemStatusProvider::Null(); }
  Item* FindItem(const core::UniqueId&, bool, bool) const override {
    kLog.Error("Trying find item from NullAccountItemProvide");
    return nullptr;
  }
  Item* FindItemInEquipment(const core::UniqueId&) const override {
    kLog.Error("Trying find item in equipment from NullAccountItemProvider");
    return nullptr;
  }
  void GatherItems(std::vector<Item*>&, bool) const override {
    kLog.Error("Trying gather items in NullAccountItemProvider");
  }
};

}  // namespace

IAccountItemsProvider& IAccountItemsProvider::Null() {
  // Created on the first call and shared by all callers, who can compare addresses to recognize
  // it.
  static NullAccountItemProvider provider;
  return provider;
}

Item* SessionAccountItemsProvider::FindItem(const core::UniqueId& itemId, bool searchInUsedItems, bool) const {
  // The equipment goes first, so an item found there wins over one with the same id in the cache.
  if (Item* item = FindItemInEquipment(itemId)) return item;
  return searchInUsedItems && _itemsUsedCache ? _itemsUsedCache->FindItem(itemId) : nullptr;
}

Item* SessionAccountItemsProvider::FindItemInEquipment(const core::UniqueId& itemId) const {
  return _equipment ? _equipment->FindItem(itemId) : nullptr;
}

void SessionAccountItemsProvider::GatherItems(std::vector<Item*>& items, bool recursively) const {
  // Appends to the list; without an equipment it stays as it was.
  if (_equipment) _equipment->GatherItems(items, recursively);
}

}  // namespace items
