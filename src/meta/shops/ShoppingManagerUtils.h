#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/base/Time.h"
#include "meta/shops/ShopDto.h"
#include "meta/shops/ShopTemplateData.h"

namespace core {
class ILoadableRepositoryManager;
}
namespace items {
class IItemsManager;
class Item;
}  // namespace items

namespace meta {

class AccountContext;

// The meta side's rules of shops. Nothing ticks them: whoever asks for a shop has it brought up to date first. Times
// are those of the system's clock.
namespace ShoppingManagerUtils {

// Of the items that stand for shops.
inline const core::UniqueId ShopItemTemplateId = *core::UniqueId::Parse("71ada3a7-37ef-4aa7-8011-0b00447440cf");

// --- Their state

// All that the player may see. Shops whose design is newer than what the account has seen begin anew.
std::vector<ShopDto> GetShops(AccountContext& accountContext, engine::UtcTime repositoryUpdated);
// Nothing, and an Error in the log, for a shop that is closed.
std::optional<PricelistDto> GetShopDetails(const core::UniqueId& shopId, AccountContext& accountContext);

// --- What they offer

// Draws a new offer. False when something in it can't be made: then the next request tries again.
bool UpdatePricelist(AccountShop& accountShop, AccountPricelist& accountPricelist, items::IItemsManager& itemsManager,
                     std::span<items::Item* const> accountItems, const core::ILoadableRepositoryManager& repositories);
// After the account has unlocked something: draws anew, and keeps the stock of what is still there.
void UpdateCommoditiesForExistingPriceLists(AccountContext& accountContext);
// What can be sold in raids; without a template for them, everything for its price.
PricelistTemplateData FindOrCreateSessionPriceList(const IShopTemplateDataRepository& shopTemplateDataRepository);

// --- For operations: a shop is an item of the account as long as somebody trades with it

// Makes it, with its goods, and puts prices on what the player has. False when nobody can trade there now.
bool ConfigureItemsManager(const core::UniqueId& shopId, AccountContext& accountContext);
// Notes what is left, and removes the item.
bool UpdateShop(const core::UniqueId& shopId, AccountContext& accountContext);

}  // namespace ShoppingManagerUtils
}  // namespace meta
