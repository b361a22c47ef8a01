#pragma once

#include "items/dto/ItemIdCollisionResolver.h"
#include "items/model/BaseItemsManager.h"

namespace items {

// New random ids.
class IdProvider final : public IIdProvider {
 public:
  core::UniqueId GetNextId() override { return core::UniqueId::New(); }
};

// The live items of a raid or a shelter, of an account in the offline meta server, or of a client's screens. What can't
// be done is logged, and gives null or false.
class SessionItemsManager final : public BaseItemsManager {
 public:
  // Both have to outlive it.
  SessionItemsManager(const IItemTemplatesRepository& itemTemplatesRepository, IIdProvider& idProvider,
                      bool isAuthoritative);

  using BaseItemsManager::Create;
  using BaseItemsManager::CreateWithoutRegistration;
  bool IsAuthoritative() const override { return _isAuthoritative; }
  ItemPtr Create(const core::UniqueId& templateId) override;
  ItemPtr Create(const core::UniqueId& id, const core::UniqueId& templateId) override;
  ItemPtr CreateWithoutRegistration(const core::UniqueId& templateId) override;
  void Remove(const core::UniqueId& id) override;
  void Erase(const core::UniqueId& id) override;

 private:
  IIdProvider& _idProvider;
  const bool _isAuthoritative;
};

}  // namespace items
