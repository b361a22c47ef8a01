#pragma once

#include "items/model/BaseItemsManager.h"

namespace items {

// The items of a raid or a shelter, of an account in the offline meta server, or of a client's screens. Errors are
// logged; the function then returns null or false.
class SessionItemsManager final : public BaseItemsManager {
 public:
  // `itemTemplatesRepository` and `idProvider` have to outlive the manager.
  SessionItemsManager(const IItemTemplatesRepository& itemTemplatesRepository, IIdProvider& idProvider,
                      bool isAuthoritative);

  using BaseItemsManager::Create;
  bool IsAuthoritative() const override { return _isAuthoritative; }
  ItemPtr Create(const core::UniqueId& id, const core::UniqueId& templateId) override;
  void Remove(const core::UniqueId& id) override;
  void Erase(const core::UniqueId& id) override;

 private:
  void LogAdded(const Item& item) const override;
  void LogRemoved(const core::UniqueId& id) const override;

  const bool _isAuthoritative;
};

}  // namespace items
