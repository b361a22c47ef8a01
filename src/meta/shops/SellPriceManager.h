#pragma once

#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "items/data/GameplayConstantsData.h"
#include "items/data/PriceDto.h"
#include "items/model/Item.h"
#include "meta/shops/AccountShop.h"

namespace items {
class Equipment;
class IItemsContainer;
class IItemsManager;
}  // namespace items

namespace meta {

// Puts on items what a shop pays for them, as a CommodityComponent with the price of one. What it doesn't buy has none
// afterwards. An item that has a price already keeps it.
class SellPriceManager {
 public:
  // The manager and the settings have to outlive it. With `ignoreStackable` the units of an item are those that its
  // price has, not those of its stack.
  SellPriceManager(items::IItemsManager& itemsManager, const items::ShopSettingsData& shopSettings,
                   std::vector<SellToShopData> pricelist, float authChipCoefficient, bool ignoreStackable = false)
      : _itemsManager(itemsManager),
        _shopSettings(shopSettings),
        _pricelist(std::move(pricelist)),
        _authChipCoefficient(authChipCoefficient),
        _ignoreStackable(ignoreStackable) {}

  // These price what is inside, too. False, with an Error in the log, when a price can't be found: what comes after it
  // is left out.
  bool ConfigurePrices(const items::IItemsContainer& container);  // of an inventory with pages, what is in the pages
  bool ConfigurePrices(const items::Equipment& equipment);
  bool ConfigurePrices(std::span<items::Item* const> items);
  bool ConfigurePrice(items::Item& item, bool ignoreMagazineContent = false);

  // What the shop buys; null for everything. Its groups tell why something isn't bought.
  items::ItemsFilterPtr AnySellToShop() const;

  // What it is worth with its modules and cartridges, without putting it on the item. Nothing for what isn't bought.
  std::optional<items::PriceDto> GetItemBasePrice(const items::Item& item, bool ignoreMagazineContent) const;
  // By which the shop buys it; null for what isn't bought.
  const SellToShopData* FindRule(const items::Item& item) const;

 private:
  // The price of each item that was looked at, nothing for what can't be sold.
  using Prices = std::unordered_map<core::UniqueId, std::optional<items::PriceDto>>;

  std::optional<items::PriceDto> CalculatePriceForItem(const items::Item& item) const;

  bool TrySetItemPrices(std::span<items::Item* const> items, Prices& prices);
  bool TrySetItemPrice(items::Item& item, Prices& prices, bool ignoreMagazineContent);
  bool TrySetModularPrice(items::Item& item, Prices& prices);
  bool TrySetMagazinePrice(items::Item& item, Prices& prices, bool ignoreMagazineContent);
  bool TrySetPrice(items::Item& item, Prices& prices, std::span<const items::PriceDto> additionalPrices = {});
  static void SetNoPrice(items::Item& item, Prices& prices);

  // The cartridges in a magazine; `isSellable` says whether nothing means that they can't be sold, or an error.
  std::optional<std::vector<items::PriceDto>> GetCartridgesPrices(const items::Item& magazine, bool& isSellable) const;

  items::IItemsManager& _itemsManager;
  const items::ShopSettingsData& _shopSettings;
  const std::vector<SellToShopData> _pricelist;
  const float _authChipCoefficient;
  const bool _ignoreStackable;
};

}  // namespace meta
