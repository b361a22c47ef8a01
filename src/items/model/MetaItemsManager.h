#pragma once

#include "items/model/BaseItemsManager.h"

namespace items {

// An items manager for a single task on the meta server, such as composing a reward: make a new one for each task. It
// is authoritative. Throws for an unknown template and for an id that is already taken.
class MetaItemsManager final : public BaseItemsManager {
 public:
  explicit MetaItemsManager(const IItemTemplatesRepository& itemTemplatesRepository);

  using BaseItemsManager::Create;
  bool IsAuthoritative() const override { return true; }
  ItemPtr Create(const core::UniqueId& id, const core::UniqueId& templateId) override;
  void Remove(const core::UniqueId& id) override;
  void Erase(const core::UniqueId& id) override;

 private:
  ItemPtr Register(ItemPtr item) override;
  void LogAdded(const Item& item) const override;
  void LogRemoved(const core::UniqueId& id) const override;
};

}  // namespace items
