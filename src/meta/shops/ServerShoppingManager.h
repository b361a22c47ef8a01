#pragma once

#include "engine/base/Time.h"
#include "meta/operations/ItemOperationManager.h"

namespace meta {

// Opens shops for operations of accounts, on the meta server.
class ServerShoppingManager final : public IServerShoppingManager {
 public:
  // The time of the last reload of the shops' design data. Accounts apply newer data at their next request.
  engine::UtcTime RepositoryUpdated;

  bool CheckShopsStateChanged(AccountContext& accountContext) override;
  void GetShops(AccountContext& accountContext) override;
  bool ConfigureItemsManager(const core::UniqueId& shopId, AccountContext& accountContext) override;
  bool UpdateShop(const core::UniqueId& shopId, AccountContext& accountContext) override;
};

}  // namespace meta
