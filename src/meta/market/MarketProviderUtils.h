#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "meta/market/MarketConfigurationData.h"
#include "meta/market/MarketProvider.h"

namespace items {
class IItemsManager;
struct ShopSettingsData;
}  // namespace items

// The calculations of the market that its service and clients share.
namespace meta::market::MarketProviderUtils {

// --- What can be sold

// True for a bag with something in it. Weapons are sold with their parts.
bool HasToBeEmptied(const items::Item& item);
// Things with a price, without content but for their parts, that the restriction doesn't name. It may be null.
bool CanSell(const items::Item& item, const items::IItemsFilter* placeLotRestriction);
// Whether both can be units of one lot. Things that differ from each other, such as worn ones, can't.
bool CanSellInOneLot(const items::Item& first, const items::Item& second);

// One unit of the item, with new ids and empty magazines, for a lot. Null when it can't be made.
items::ItemPtr CreateItemForLot(items::IItemsManager& itemsManager,
                                const items::ItemWithContainerDto& itemWithContainer);
// What the magazines among these items and in them are loaded with, as stacks for a letter.
std::vector<items::ItemWithContainerDto> CreateCartridges(items::IItemsManager& itemsManager,
                                                          std::span<const items::ItemWithContainerDto> items);

// --- Prices and fees

// The usual price of one unit. Nothing for things that have none.
std::optional<items::PriceDto> ConfigureBasePrice(items::IItemsManager& itemsManager,
                                                  const items::ShopSettingsData& shopSettings,
                                                  const items::Item& itemForLot);
// The fee for placing a lot, with an entry for each currency of both prices. Nothing without a rule or a usual price.
std::optional<BigAmounts> CalculateLotTax(const items::Item& itemForLot, int32_t count,
                                          const items::PriceDto& pricePerItem,
                                          std::span<const MarketConfigurationData::Commission> commissions,
                                          items::IItemsManager& itemsManager,
                                          const items::ShopSettingsData& shopSettings);

// Amounts beyond the range of ItemAsResource are split into several rows.
void ConvertBigCount(const core::UniqueId& itemTemplateId, uint64_t bigCount,
                     std::vector<items::ItemAsResource>& result);
std::vector<items::ItemAsResource> TaxToResources(const BigAmounts& tax);
std::vector<items::ItemAsResource> MultiplyBig(const items::PriceDto& priceDto, uint64_t multiplier);

// --- Ratings

float ComputeRatingDeltaForSuccess(int32_t count, const items::PriceDto& pricePerItem,
                                   const MarketConfigurationData::Rating& ratingConfiguration);
float ComputeRatingDeltaForFailed(int32_t count, const items::PriceDto& pricePerItem,
                                  const MarketConfigurationData::Rating& ratingConfiguration);

}  // namespace meta::market::MarketProviderUtils
