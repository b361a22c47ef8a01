/*
 * Moves shop goods between three forms: design data, DTOs and live items whose CommodityComponent
 * holds a unit price and a stock count. The factory generates items from the design data, prices
 * each one together with its contents, and writes the result as DTOs. TryCreateCommodityItem turns
 * such a DTO into a live item, and TryCreateCommodityDto reads one back. ConvertCurrencies stands
 * apart: it packs a player's raid money into one container item. A failure in one item or currency
 * makes the whole result empty rather than partial.
 */
#include "meta/shops/Commodities.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "items/components/ContainerComponents.h"
#include "items/components/EconomicComponents.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/dto/ItemFactory.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/model/StatusesComponent.h"
#include "items/resources/ShoppingUtils.h"
#include "meta/shops/ShopTemplateData.h"

namespace meta {

namespace ShoppingUtils {

items::ItemPtr TryCreateCommodityItem(const CommodityDto& commodity, items::IItemsManager& itemsManager) {
  items::ItemPtr item = itemsManager.CreateOrUpdate(commodity.ItemDto);
  if (!item) return nullptr;
  // Contents are applied only when the DTO has them. This comes before pricing, so the item is
  // complete when it gets its component.
  if (item->IsContainer() && commodity.ItemsContainerDto)
    items::ItemsContainerFactory::ApplyChanges(itemsManager, *item->Container(), *commodity.ItemsContainerDto);
  InitializeCommodityComponent(itemsManager, *item, commodity.Price, commodity.Count);
  return item;
}

// Id, PositionViewPriority and DataId aren't kept in the component, so they have their default
// values in this DTO.
std::optional<CommodityDto> TryCreateCommodityDto(const items::Item& item) {
  const auto* component = item.GetComponent<items::CommodityComponent>();
  if (!component) return std::nullopt;
  CommodityDto commodity;
  commodity.Price = component->Price;
  commodity.ItemDto = items::ItemFactory::CreateDtoFrom(item);
  if (item.IsContainer()) commodity.ItemsContainerDto = items::ItemsContainerFactory::CreateDtoFrom(*item.Container());
  commodity.Count = component->Count;
  return commodity;
}

items::PriceDto InitializeCommodityComponent(const items::IItemsManager& itemsManager, items::Item& item,
                                             const items::PriceDto& pricePerUnit, int32_t count,
                                             std::span<const items::PriceDto> additionalPrices) {
  // The result is a price for one unit and isn't multiplied by the count. With a unit price of 100
  // and additional prices of 20 and 5 in the same currency, the component gets 125, whatever the
  // count.
  items::PriceDto price = items::ShoppingUtils::Clone(pricePerUnit, itemsManager, 1);
  for (const items::PriceDto& additional : additionalPrices)
    price = items::ShoppingUtils::IncreaseCurrencies(price, additional);
  // An existing component is overwritten, not added to, so pricing the same item again doesn't
  // pile up prices.
  if (auto* component = item.GetComponent<items::CommodityComponent>()) {
    component->Price = price;
    component->Count = count;
  } else {
    item.AddComponent(std::make_unique<items::CommodityComponent>(price, count));
  }
  return price;
}

std::string ToLogText(const items::PriceDto& price) {
  std::string text;
  for (const items::ItemAsResource& entry : price.Items) {
    if (!text.empty()) text += ',';
    text += "[" + entry.ItemTemplateId.ToString() + ", " + std::to_string(entry.Count) + "]";
  }
  return text;
}

items::ItemPtr ConvertCurrencies(items::IItemsManager& itemsManager, const core::UniqueId& equipmentId,
                                 const std::optional<std::vector<items::ItemDto>>& sessionCurrencies) {
  // A missing list gives null, but an empty list gives a purse with an empty container.
  if (!sessionCurrencies) return nullptr;
  items::ItemPtr purse = items::Item::CreateDefault(equipmentId, nullptr);
  items::SimpleContainerComponentData grid;
  // The grid may grow, because its size isn't set to match the number of currencies.
  grid.AllowExpand = true;
  purse->AddComponent(std::make_unique<items::SimpleContainerComponent>(std::move(grid)));
  // Each DTO is copied, so clearing its parent doesn't touch the caller's list. The purse's
  // container takes the item right after it is made.
  for (items::ItemDto currency : *sessionCurrencies) {
    currency.ParentId = core::UniqueId::Empty;
    const items::ItemPtr item = itemsManager.Create(currency);
    if (!item || !items::ItemsContainerUtils::AddItemIntoContainerAndExpandIfNecessary(*purse->Container(), *item))
      return nullptr;
  }
  return purse;
}

}  // namespace ShoppingUtils

static const engine::Logger kLog = engine::Logger::Get("CommodityDtoFactory");

// The player's items are kept as a span, not copied: the caller's array must outlive the factory.
// The weight modifiers are read once here and serve all later calls.
CommodityDtoFactory::CommodityDtoFactory(const Repositories& repositories, items::IItemsManager& itemsManager,
                                         const core::UniqueId& shopId, float priceCoefficient,
                                         std::span<items::Item* const> playerItems)
    : _repositories(repositories),
      _itemsManager(itemsManager),
      _shopId(shopId),
      _priceCoefficient(priceCoefficient),
      _playerItems(playerItems),
      _randomByCriteriaWeightModifiers(items::GetWeightModifiers(repositories.RandomByCriteriaSettings)) {}

std::optional<std::vector<CommodityDto>> CommodityDtoFactory::TryCreate(
    const CommodityData& commodityData, std::span<const items::ItemsFilterPtr> forceHideFilters) const {
  std::vector<CommodityDto> commodities;
  if (!commodityData.Item) return commodities;
  std::vector<items::ItemPtr> generated;
  commodityData.Item->Generate({_repositories.ItemPresets, _repositories.ItemTemplates,
                                _randomByCriteriaWeightModifiers, _itemsManager, _playerItems},
                               generated);
  for (const items::ItemPtr& item : generated) {
    const auto hides = [&](const items::ItemsFilterPtr& filter) { return filter && filter->IsCompatible(*item); };
    // One matching filter is enough to leave the item out, and null filters are skipped. Hidden
    // items are never priced, so a missing price on them doesn't fail the call.
    if (std::ranges::any_of(forceHideFilters, hides)) continue;
    std::optional<CommodityDto> commodity = TryCreate(*item, commodityData);
    if (!commodity) return std::nullopt;
    commodities.push_back(std::move(*commodity));
  }
  return commodities;
}

std::optional<CommodityDto> CommodityDtoFactory::TryCreate(items::Item& item,
                                                           const CommodityData& commodityData) const {
  // The two coefficients multiply: 1.5 for the commodity and 2 for the shop make a base price of
  // 100 cost 300.
  const float coefficient = commodityData.BuyFromShopPriceCoefficient * _priceCoefficient;
  items::PriceDto total;
  // Adds one part to the total and strips its Mint status. It changes the item itself, so it must
  // run on every part before the DTOs are made from them.
  const auto addPrice = [&](items::Item& part) {
    if (auto* statuses = part.GetComponent<items::StatusesComponent>())
      statuses->RemoveStatuses(items::ItemStatusId::Mint);
    const auto* basePrice = part.GetComponent<items::BasePriceComponent>();
    if (!basePrice) {
      kLog.Error("Can't get BasePriceComponent from item (TemplateId={TemplateId})", part.TemplateId());
      return false;
    }
    total = items::ShoppingUtils::IncreaseCurrencies(
        total, items::ShoppingUtils::Clone(basePrice->Price(), _itemsManager, coefficient));
    return true;
  };
  if (!addPrice(item)) return std::nullopt;
  CommodityDto commodity;
  if (item.IsContainer()) {
    // A container costs as much as itself plus its contents. With a coefficient of 1.5, an item of
    // 100 holding parts of 20 and 30 costs 150 + 30 + 45 = 225. A single part without a base price
    // rejects the item.
    for (items::Item& inside : item.Container()->GetItems(true))
      if (!addPrice(inside)) return std::nullopt;
    commodity.ItemsContainerDto = items::ItemsContainerFactory::CreateDtoFrom(*item.Container());
  }
  commodity.Id = core::UniqueId::New();
  commodity.Price = std::move(total);
  commodity.ItemDto = items::ItemFactory::CreateDtoFrom(item);
  // Only the DTO is put under the shop; the generated item keeps the parent it had.
  commodity.ItemDto.ParentId = _shopId;
  commodity.ItemDto.IsInspected = true;
  commodity.Count = commodityData.Count;
  commodity.PositionViewPriority = commodityData.PositionViewPriority;
  commodity.DataId = commodityData.Id;
  return commodity;
}

}  // namespace meta
