#pragma once

#include "engine/base/Time.h"
#include "meta/operations/ItemOperationManager.h"

namespace meta {

// Opens shops for the operations of accounts.
class ServerShoppingManager final : public IServerShoppingManager {
 public:
  // When the design of the shops was loaded anew, while accounts are in use: they take it over at their next chance.
  engine::UtcTime RepositoryUpdated;

  bool CheckShopsStateChanged(AccountContext& accountContext) override;
  void GetShops(AccountContext& accountContext) override;
  bool ConfigureItemsManager(const core::UniqueId& shopId, AccountContext& accountContext) override;
  bool UpdateShop(const core::UniqueId& shopId, AccountContext& accountContext) override;
};

}  // namespace meta
