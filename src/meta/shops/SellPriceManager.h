#pragma once

#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "items/data/GameplayConstantsData.h"
#include "items/data/PriceDto.h"
#include "items/model/Item.h"
#include "meta/state/AccountShop.h"

namespace items {
class Equipment;
class IItemsContainer;
class IItemsManager;
}  // namespace items

namespace meta {

// Sets the prices that a shop pays for items, as a CommodityComponent with the price of one unit. Removes the component
// from items that the shop doesn't buy. Keeps prices that are set already.
class SellPriceManager {
 public:
  // `itemsManager` and `shopSettings` have to outlive the manager. With `ignoreStackable`, the number of units comes
  // from the item's price instead of its stack.
  SellPriceManager(items::IItemsManager& itemsManager, const items::ShopSettingsData& shopSettings,
                   std::vector<SellToShopData> pricelist, float authChipCoefficient, bool ignoreStackable = false)
      : _itemsManager(itemsManager),
        _shopSettings(shopSettings),
        _pricelist(std::move(pricelist)),
        _authChipCoefficient(authChipCoefficient),
        _ignoreStackable(ignoreStackable) {}

  // These also set the prices of the items inside. False, with an error in the log, if a price can't be found; then the
  // remaining items get no price.
  bool ConfigurePrices(const items::IItemsContainer& container);  // for an inventory, the items in its pages
  bool ConfigurePrices(const items::Equipment& equipment);
  bool ConfigurePrices(std::span<items::Item* const> items);
  bool ConfigurePrice(items::Item& item, bool ignoreMagazineContent = false);

  // What the shop buys; null for everything. Its groups tell why something isn't bought.
  items::ItemsFilterPtr AnySellToShop() const;

  // The price of the item with its modules and cartridges. Doesn't change the item. Nothing if the shop doesn't buy it.
  std::optional<items::PriceDto> GetItemBasePrice(const items::Item& item, bool ignoreMagazineContent) const;
  // The rule by which the shop buys the item; null if the shop doesn't buy it.
  const SellToShopData* FindRule(const items::Item& item) const;

 private:
  // The prices that were calculated already; nothing for items that can't be sold.
  using Prices = std::unordered_map<core::UniqueId, std::optional<items::PriceDto>>;

  std::optional<items::PriceDto> CalculatePriceForItem(const items::Item& item) const;

  bool TrySetItemPrices(std::span<items::Item* const> items, Prices& prices);
  bool TrySetItemPrice(items::Item& item, Prices& prices, bool ignoreMagazineContent);
  bool TrySetModularPrice(items::Item& item, Prices& prices);
  bool TrySetMagazinePrice(items::Item& item, Prices& prices, bool ignoreMagazineContent);
  bool TrySetPrice(items::Item& item, Prices& prices, std::span<const items::PriceDto> additionalPrices = {});
  static void SetNoPrice(items::Item& item, Prices& prices);

  // The prices of a magazine's cartridges. Nothing on an error, or, with `isSellable` false, if one can't be sold.
  std::optional<std::vector<items::PriceDto>> GetCartridgesPrices(const items::Item& magazine, bool& isSellable) const;

  items::IItemsManager& _itemsManager;
  const items::ShopSettingsData& _shopSettings;
  const std::vector<SellToShopData> _pricelist;
  const float _authChipCoefficient;
  const bool _ignoreStackable;
};

}  // namespace meta
