#pragma once

#include "items/model/BaseItemsManager.h"

namespace items {

// An items manager for one piece of work on the meta side, such as putting a reward together: make it, use it, drop it.
// It is authoritative. An unknown template or an id that is taken are errors of the program here: these throw.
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
