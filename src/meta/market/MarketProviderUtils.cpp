/*
 * Decides what can go into a lot, prepares the item for it, and computes fees, large amounts and
 * rating changes. The functions keep no state: managers, settings and rules come in as arguments.
 * A fee starts from the base price of ConfigureBasePrice and the trader's own price. Fees and
 * multiplied prices are held in 64 bits, and ConvertBigCount splits them into rows with a 32-bit
 * count.
 */
#include "meta/market/MarketProviderUtils.h"

#include <algorithm>
#include <limits>

#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/BodyComponents.h"
#include "items/components/ConditionComponent.h"
#include "items/components/ContainerComponents.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/dto/DtoIds.h"
#include "items/dto/ItemFactory.h"
#include "items/filters/FilterGroups.h"
#include "items/resources/ItemWithOptionalContainer.h"
#include "items/resources/ShoppingUtils.h"
#include "meta/shops/SellPriceManager.h"

namespace meta::market::MarketProviderUtils {

using core::UniqueId;
using items::Item;
using items::PriceDto;
using items::ShoppingUtils::GetNormalizedPrice;

// --- Items that can be sold

static bool HasContent(const Item& item) {
  return item.IsContainer() && item.Container()->ItemsCount() > 0;
}

// GetSlots tells an item whose content sits in slots, and may stay there, from a plain container,
// whose content has to come out first.
bool HasToBeEmptied(const Item& item) {
  return HasContent(item) && !items::GetSlots(item);
}

// The restriction lists what is forbidden: an item compatible with it can't be sold, and a null
// one forbids nothing.
bool CanSell(const Item& item, const items::IItemsFilter* placeLotRestriction) {
  return item.HasComponent<items::BasePriceComponent>() && !HasToBeEmptied(item) &&
         (!placeLotRestriction || !placeLotRestriction->IsCompatible(item));
}

// Content is checked on both items, as it can differ between two of the same template. The
// components are checked on the first only, which relies on the template being the same.
bool CanSellInOneLot(const Item& first, const Item& second) {
  return first.TemplateId() == second.TemplateId() && !HasContent(first) && !HasContent(second) &&
         !first.HasComponent<items::DurabilityComponent>() && !first.HasComponent<items::ConditionComponent>() &&
         !first.HasComponent<items::BodyPartComponent>() && !first.HasComponent<items::FirearmComponent>() &&
         !first.HasComponent<items::SlotItemsContainerComponent>() &&
         !first.HasComponent<items::AuthenticatorChipComponent>();
}

static void Unload(Item& item) {
  if (auto* magazine = item.GetComponent<items::MagazineComponent>()) magazine->SetCartridgesCountLeft(0);
}

items::ItemPtr CreateItemForLot(items::IItemsManager& itemsManager,
                                const items::ItemWithContainerDto& itemWithContainer) {
  // The copy gets new ids, so it can't clash with the item it is made from, and a default
  // ParentId, so it doesn't point into the old container.
  items::ItemWithContainerDto dto = items::CloneAndRemapId().Execute(itemWithContainer);
  dto.Item.ParentId = UniqueId();
  const items::ItemPtr item = items::ItemFactory::CreateOrUpdateInstance(itemsManager, dto, true);
  if (!item) return nullptr;
  // A stack of 30 becomes a stack of 1, as the item stands for one unit, however many the lot
  // offers.
  if (auto* stackable = item->GetComponent<items::StackableComponent>()) stackable->SetQuantity(1);
  Unload(*item);
  // Magazines inside the item, such as the one in a weapon, are emptied too. CreateCartridges is
  // the counterpart that reads out what magazines hold.
  if (item->IsContainer())
    for (Item& inside : item->Container()->GetItems(true)) Unload(inside);
  return item;
}

// Builds each item only to look into its magazines, and skips those that can't be built. The items
// passed in stay unchanged.
std::vector<items::ItemWithContainerDto> CreateCartridges(items::IItemsManager& itemsManager,
                                                          std::span<const items::ItemWithContainerDto> items) {
  std::vector<items::ItemWithOptionalContainer> cartridges;
  const auto addFrom = [&](const Item& item) {
    const auto* magazine = item.GetComponent<items::MagazineComponent>();
    if (!magazine || magazine->IsEmpty()) return;
    // Each loaded entry makes its own row with its statuses. Equal cartridges from two magazines
    // aren't merged at this step.
    for (const auto& loaded : magazine->GetCartridgesData())
      cartridges.push_back({.Count = loaded.Count, .ItemTemplateId = loaded.Id, .Statuses = loaded.Statuses});
  };
  for (const items::ItemWithContainerDto& dto : items) {
    const items::ItemPtr item = items::ItemFactory::CreateOrUpdateInstance(itemsManager, dto, true);
    if (!item) continue;
    addFrom(*item);
    if (item->IsContainer())
      for (const Item& inside : item->Container()->GetItems(true)) addFrom(inside);
  }
  return items::ItemWithOptionalContainerUtils::CreateRewardsDto(cartridges, itemsManager);
}

// --- Prices and fees

std::optional<PriceDto> ConfigureBasePrice(items::IItemsManager& itemsManager,
                                           const items::ShopSettingsData& shopSettings, const Item& itemForLot) {
  // A single rule that takes everything at a coefficient of 1, so that no shop's own selection or
  // rate changes the price.
  const SellToShopData everything{.PriceCoefficient = 1, .Filter = std::make_shared<items::TrueFilter>()};
  return SellPriceManager(itemsManager, shopSettings, {everything}, 1, true).GetItemBasePrice(itemForLot, true);
}

std::optional<BigAmounts> CalculateLotTax(const Item& itemForLot, int32_t count, const PriceDto& pricePerItem,
                                          std::span<const MarketConfigurationData::Commission> commissions,
                                          items::IItemsManager& itemsManager,
                                          const items::ShopSettingsData& shopSettings) {
  // The first matching rule wins, so the order of the commissions counts: a rule without a filter
  // hides all those after it.
  const auto commission = std::ranges::find_if(commissions, [&](const MarketConfigurationData::Commission& candidate) {
    return items::IsNullOrCompatible(candidate.Filter, itemForLot);
  });
  if (commission == commissions.end()) return std::nullopt;
  const std::optional<PriceDto> basePrice = ConfigureBasePrice(itemsManager, shopSettings, itemForLot);
  if (!basePrice) return std::nullopt;

  const items::ShoppingUtils::Amounts baseAmounts = items::ShoppingUtils::ToDictionary(*basePrice);
  const items::ShoppingUtils::Amounts traderAmounts = items::ShoppingUtils::ToDictionary(pricePerItem);
  BigAmounts tax;
  // Both loops only create the entries. A base price in currency A and a trader's price in B give
  // a fee for A and one for B, each computed with 0 for the price that lacks it.
  for (const auto& [currencyId, amount] : baseAmounts) tax[currencyId] = 0;
  for (const auto& [currencyId, amount] : traderAmounts) tax[currencyId] = 0;
  const auto amountOf = [](const items::ShoppingUtils::Amounts& amounts, const UniqueId& currencyId) {
    const int32_t* amount = amounts.Find(currencyId);
    return amount ? static_cast<float>(*amount) : 0.0f;
  };
  for (auto& [currencyId, total] : tax) {
    const int32_t fee =
        commission->ComputeCommission(amountOf(baseAmounts, currencyId), amountOf(traderAmounts, currencyId), count);
    // A negative fee becomes 0 before the cast, which would turn -1 into an enormous unsigned
    // amount.
    total = static_cast<uint64_t>(std::max(fee, 0));
  }
  return tax;
}

// Appends rows of at most 2147483647, the limit of int32_t, and keeps what result already has.
// 5000000000 gives two full rows and one of 705032706, while 0 adds none.
void ConvertBigCount(const UniqueId& itemTemplateId, uint64_t bigCount, std::vector<items::ItemAsResource>& result) {
  constexpr uint64_t kMax = std::numeric_limits<int32_t>::max();
  for (; bigCount > 0; bigCount -= std::min(bigCount, kMax))
    result.push_back({itemTemplateId, static_cast<int32_t>(std::min(bigCount, kMax))});
}

// Currencies with a fee of 0 drop out here, so a tax of zeros gives an empty list.
std::vector<items::ItemAsResource> TaxToResources(const BigAmounts& tax) {
  std::vector<items::ItemAsResource> resources;
  for (const auto& [currencyId, amount] : tax) ConvertBigCount(currencyId, amount, resources);
  return resources;
}

std::vector<items::ItemAsResource> MultiplyBig(const PriceDto& priceDto, uint64_t multiplier) {
  std::vector<items::ItemAsResource> resources;
  // The product is taken in 64 bits: 1000000000 times 3 gives 3000000000, in two rows. A negative
  // count is treated as 0 and gives no row.
  for (const items::ItemAsResource& row : priceDto.Items)
    ConvertBigCount(row.ItemTemplateId, static_cast<uint64_t>(std::max(row.Count, 0)) * multiplier, resources);
  return resources;
}

// --- Ratings

float ComputeRatingDeltaForSuccess(int32_t count, const PriceDto& pricePerItem,
                                   const MarketConfigurationData::Rating& ratingConfiguration) {
  // The configuration's formula takes the price as one number, so the rows of the price are
  // normalized first.
  return ratingConfiguration.ComputeRatingDeltaForSuccess(GetNormalizedPrice(pricePerItem), count);
}

float ComputeRatingDeltaForFailed(int32_t count, const PriceDto& pricePerItem,
                                  const MarketConfigurationData::Rating& ratingConfiguration) {
  return ratingConfiguration.ComputeRatingDeltaForFailed(GetNormalizedPrice(pricePerItem), count);
}

}  // namespace meta::market::MarketProviderUtils
