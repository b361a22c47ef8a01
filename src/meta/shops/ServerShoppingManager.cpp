/*
 * Forwards the shop requests of accounts to ShoppingManagerUtils and adds the one thing that it
 * needs from here: RepositoryUpdated, the time against which an account's own timestamp is
 * compared.
 */
#include "meta/shops/ServerShoppingManager.h"

#include "meta/account/AccountContext.h"
#include "meta/shops/ShoppingManagerUtils.h"

namespace meta {

bool ServerShoppingManager::CheckShopsStateChanged(AccountContext& accountContext) {
  // GetShops copies the newer time to the account, so this becomes false again after the next
  // GetShops.
  return accountContext.ShopTemplateRepositoryUpdatedAtUtc < RepositoryUpdated;
}

void ServerShoppingManager::GetShops(AccountContext& accountContext) {
  // The returned list is dropped: the call is made for its updates of the account's shops.
  ShoppingManagerUtils::GetShops(accountContext, RepositoryUpdated);
}

bool ServerShoppingManager::ConfigureItemsManager(const core::UniqueId& shopId, AccountContext& accountContext) {
  return ShoppingManagerUtils::ConfigureItemsManager(shopId, accountContext);
}

bool ServerShoppingManager::UpdateShop(const core::UniqueId& shopId, AccountContext& accountContext) {
  return ShoppingManagerUtils::UpdateShop(shopId, accountContext);
}

}  // namespace meta
