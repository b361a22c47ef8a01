#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/base/Time.h"
#include "meta/shops/ShopTemplateData.h"
#include "meta/state/ShopDto.h"

namespace core {
class ILoadableRepositoryManager;
}
namespace items {
class IItemsManager;
class Item;
}  // namespace items

namespace meta {

class AccountContext;

// The meta server's rules for shops. Shops have no timer: each request updates them first. Times are those of the
// system's clock.
namespace ShoppingManagerUtils {

// The template of the items that represent shops.
inline const core::UniqueId ShopItemTemplateId = *core::UniqueId::Parse("71ada3a7-37ef-4aa7-8011-0b00447440cf");

// --- The state of shops

// The shops that the player may see. If the design data is newer than the account's shops, they start anew.
std::vector<ShopDto> GetShops(AccountContext& accountContext, engine::UtcTime repositoryUpdated);
// Nothing, with an error in the log, for a closed shop.
std::optional<PricelistDto> GetShopDetails(const core::UniqueId& shopId, AccountContext& accountContext);

// --- Commodities

// Generates new commodities. False when one of them can't be made: then the next request tries again.
bool UpdatePricelist(AccountShop& accountShop, AccountPricelist& accountPricelist, items::IItemsManager& itemsManager,
                     std::span<items::Item* const> accountItems, const core::ILoadableRepositoryManager& repositories);
// Call it when the account has unlocked something: adds new commodities, and keeps those on offer.
void UpdateCommoditiesForExistingPriceLists(AccountContext& accountContext);
// The selling prices for raids. Without a template for raids, all items can be sold for their price.
PricelistTemplateData FindOrCreateSessionPriceList(const IShopTemplateDataRepository& shopTemplateDataRepository);

// --- For operations: during a trade, the shop is an item of the account

// Makes the shop's item with its commodities, and sets prices on the player's items. False if trade isn't possible now.
bool ConfigureItemsManager(const core::UniqueId& shopId, AccountContext& accountContext);
// Saves the remaining stock, and removes the shop's item.
bool UpdateShop(const core::UniqueId& shopId, AccountContext& accountContext);

}  // namespace ShoppingManagerUtils
}  // namespace meta
