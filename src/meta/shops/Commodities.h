#pragma once

#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "items/dto/ItemDto.h"
#include "items/model/Item.h"
#include "items/spawn/ItemPresets.h"
#include "meta/state/AccountShop.h"

namespace items {
class IItemsManager;
}

namespace meta {

class IShopRandomByCriteriaSettingsDataRepository;
struct CommodityData;

// Convert the commodities of shops between DTOs and items with a price.
namespace ShoppingUtils {

// Makes or updates the commodity's item. Null when that fails.
items::ItemPtr TryCreateCommodityItem(const CommodityDto& commodity, items::IItemsManager& itemsManager);
// Nothing for an item that isn't a commodity.
std::optional<CommodityDto> TryCreateCommodityDto(const items::Item& item);
// Sets the price of the item: the price for one unit, plus the prices of its parts. Returns the sum.
items::PriceDto InitializeCommodityComponent(const items::IItemsManager& itemsManager, items::Item& item,
                                             const items::PriceDto& pricePerUnit, int32_t count,
                                             std::span<const items::PriceDto> additionalPrices = {});

// "[template, count],[template, count]"
std::string ToLogText(const items::PriceDto& price);

// A player's currencies in a raid: makes an item with the equipment's id, whose container has the currencies. Null
// without `sessionCurrencies`, and if one of them can't be made.
items::ItemPtr ConvertCurrencies(items::IItemsManager& itemsManager, const core::UniqueId& equipmentId,
                                 const std::optional<std::vector<items::ItemDto>>& sessionCurrencies);

}  // namespace ShoppingUtils

// Makes the commodities of one shop from its design data. Make a new factory for each update of the shop.
class CommodityDtoFactory {
 public:
  struct Repositories {
    const items::IItemPresetDataRepository& ItemPresets;
    const items::IItemTemplatesRepository& ItemTemplates;
    const IShopRandomByCriteriaSettingsDataRepository& RandomByCriteriaSettings;
  };

  // `itemsManager` gets the items.
  CommodityDtoFactory(const Repositories& repositories, items::IItemsManager& itemsManager,
                      const core::UniqueId& shopId, float priceCoefficient, std::span<items::Item* const> playerItems);

  // Nothing when an item has no price. An empty list when no item was generated.
  std::optional<std::vector<CommodityDto>> TryCreate(const CommodityData& commodityData,
                                                     std::span<const items::ItemsFilterPtr> forceHideFilters) const;

 private:
  std::optional<CommodityDto> TryCreate(items::Item& item, const CommodityData& commodityData) const;

  const Repositories _repositories;
  items::IItemsManager& _itemsManager;
  const core::UniqueId _shopId;
  const float _priceCoefficient;
  const std::span<items::Item* const> _playerItems;
  const std::unordered_map<core::UniqueId, float> _randomByCriteriaWeightModifiers;
};

}  // namespace meta
