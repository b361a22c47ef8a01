#pragma once

#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "items/dto/ItemDto.h"
#include "items/model/Item.h"
#include "items/spawn/ItemPresets.h"
#include "meta/shops/AccountShop.h"

namespace items {
class IItemsManager;
}

namespace meta {

class IShopRandomByCriteriaSettingsDataRepository;
struct CommodityData;

// Articles on offer, as records and as items with a price.
namespace ShoppingUtils {

// Makes the article's item, or brings it up to date. Null when it can't be made.
items::ItemPtr TryCreateCommodityItem(const CommodityDto& commodity, items::IItemsManager& itemsManager);
// Nothing for an item that isn't on offer.
std::optional<CommodityDto> TryCreateCommodityDto(const items::Item& item);
// Puts a price on the item: that of one, plus those of its parts. Gives the sum.
items::PriceDto InitializeCommodityComponent(const items::IItemsManager& itemsManager, items::Item& item,
                                             const items::PriceDto& pricePerUnit, int32_t count,
                                             std::span<const items::PriceDto> additionalPrices = {});

// "[template, count],[template, count]"
std::string ToLogText(const items::PriceDto& price);

// A player's money in a raid: a new item of the equipment's id, with the currencies in its container. Null without a
// list, and when something in it can't be made.
items::ItemPtr ConvertCurrencies(items::IItemsManager& itemsManager, const core::UniqueId& equipmentId,
                                 const std::optional<std::vector<items::ItemDto>>& sessionCurrencies);

}  // namespace ShoppingUtils

// Makes the articles of one shop as design data describes them. For one roll.
class CommodityDtoFactory {
 public:
  struct Repositories {
    const items::IItemPresetDataRepository& ItemPresets;
    const items::IItemTemplatesRepository& ItemTemplates;
    const IShopRandomByCriteriaSettingsDataRepository& RandomByCriteriaSettings;
  };

  // The items are made in that manager, and stay there.
  CommodityDtoFactory(const Repositories& repositories, items::IItemsManager& itemsManager,
                      const core::UniqueId& shopId, float priceCoefficient, std::span<items::Item* const> playerItems);

  // Nothing when one of its items has no price. No articles when nothing was generated.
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
