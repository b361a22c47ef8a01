/*
 * Works out what shops pay for items and attaches the result to them as a CommodityComponent,
 * which a sale later reads. CalculatePriceForItem prices a single item from its base price, the
 * first matching rule of the price list and its state. The TrySet methods walk through containers,
 * modules and magazines and share one Prices map per call, which holds the items already handled,
 * with an empty entry for those that can't be sold. Their false stands for an error; an item that
 * no rule accepts is a normal result. GetItemBasePrice adds up a price without touching the items.
 */
#include "meta/shops/SellPriceManager.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/ConditionComponent.h"
#include "items/components/ContainerComponents.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/components/MagazineComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/filters/FilterGroups.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"
#include "items/model/StatusesComponent.h"
#include "items/resources/ShoppingUtils.h"
#include "meta/shops/Commodities.h"

namespace meta {

using items::Item;
using items::PriceDto;

static const engine::Logger kLog = engine::Logger::Get("SellPriceManager");

static const items::SlotItemsContainer* GetModules(const Item& item) {
  return item.IsContainer() ? dynamic_cast<const items::SlotItemsContainer*>(item.Container()) : nullptr;
}

// --- The price of one item

const SellToShopData* SellPriceManager::FindRule(const Item& item) const {
  // The first match wins, so narrow rules have to stand before broad ones in the list. A rule
  // without a filter accepts every item, and rules after it are never reached.
  const auto rule = std::ranges::find_if(
      _pricelist, [&](const SellToShopData& data) { return items::IsNullOrCompatible(data.Filter, item); });
  return rule == _pricelist.end() ? nullptr : &*rule;
}

items::ItemsFilterPtr SellPriceManager::AnySellToShop() const {
  std::vector<items::ItemsFilterPtr> filters;
  for (const SellToShopData& data : _pricelist) {
    // A rule without a filter takes any item, so the whole result is null, meaning no restriction.
    if (!data.Filter) return nullptr;
    filters.push_back(data.Filter);
  }
  return std::make_shared<items::ItemsFilterGroup>(items::FilterPolicy::WithAny, std::move(filters));
}

std::optional<PriceDto> SellPriceManager::CalculatePriceForItem(const Item& item) const {
  const auto* basePrice = item.GetComponent<items::BasePriceComponent>();
  if (!basePrice) {
    kLog.Error("No BasePriceComponent (ItemTemplateId={ItemTemplateId};ItemId={ItemId})", item.TemplateId(), item.Id());
    return std::nullopt;
  }
  const SellToShopData* rule = FindRule(item);
  if (!rule) {
    kLog.Error("No PriceCoefficient (ItemTemplateId={ItemTemplateId};ItemId={ItemId})", item.TemplateId(), item.Id());
    return std::nullopt;
  }
  // The factors multiply: a rule of 0.5, durability 40 of 80 and a condition multiplier of 0.8
  // give 0.2, so a base price of 1000 becomes 200. The result is for one unit.
  float coefficient = rule->PriceCoefficient;
  if (const auto* chip = item.GetComponent<items::AuthenticatorChipComponent>())
    coefficient *= _authChipCoefficient * static_cast<float>(chip->AccountLevel);
  // Durability below 1 counts as 1, so a worn-out item keeps some value: 0 of 100 gives a factor
  // of 0.01.
  if (const auto* durability = item.GetComponent<items::DurabilityComponent>())
    coefficient *= std::max(durability->Durability(), 1.0f) / durability->MaxDurability();
  if (const auto* condition = item.GetComponent<items::ConditionComponent>()) {
    const int32_t segments = condition->GetFullSegmentsCount();
    // A missing multiplier is logged but not fatal; the price then ignores the condition.
    if (const float* multiplier = _shopSettings.PriceMultiplierByCondition.Find(segments)) {
      coefficient *= *multiplier;
    } else {
      kLog.Error("Price multiplier is not defined for condition (SegmentsCount={SegmentsCount})", segments);
    }
  }
  return items::ShoppingUtils::Clone(basePrice->Price(), _itemsManager, coefficient);
}

// Gives one price per cartridge group, already multiplied by its count: 30 cartridges at 2 make
// 60. When there is no result, isSellable tells why: false if a cartridge has no base price or no
// rule, true if an error occurred. The item must have a MagazineComponent, which both callers
// check beforehand.
std::optional<std::vector<PriceDto>> SellPriceManager::GetCartridgesPrices(const Item& magazine,
                                                                           bool& isSellable) const {
  std::vector<PriceDto> prices;
  isSellable = true;
  for (const auto& group : magazine.GetComponent<items::MagazineComponent>()->GetCartridgesData()) {
    if (group.Count == 0) continue;
    // Rules and prices need a real item, so a temporary one is built from the group's template id.
    // It isn't registered, so there is nothing to erase afterwards.
    const items::ItemPtr cartridge = _itemsManager.CreateWithoutRegistration(group.Id);
    if (!cartridge) {
      kLog.Error("Can't create item for cartridge (TemplateId={TemplateId})", group.Id);
      return std::nullopt;
    }
    if (auto* statuses = cartridge->GetComponent<items::StatusesComponent>()) statuses->ReplaceStatuses(group.Statuses);
    isSellable = cartridge->HasComponent<items::BasePriceComponent>() && FindRule(*cartridge);
    if (!isSellable) return std::nullopt;
    const std::optional<PriceDto> price = CalculatePriceForItem(*cartridge);
    if (!price) {
      kLog.Error("Can't calculate price for cartridge (TemplateId={TemplateId})", group.Id);
      return std::nullopt;
    }
    prices.push_back(items::ShoppingUtils::Clone(*price, _itemsManager, static_cast<float>(group.Count)));
  }
  return prices;
}

// Adds the modules recursively: a weapon at 100 with modules at 20 and 5 gives 125. A single
// module without a price leaves the whole without one. Stack quantities and the content of
// ordinary containers aren't counted.
std::optional<PriceDto> SellPriceManager::GetItemBasePrice(const Item& item, bool ignoreMagazineContent) const {
  if (!FindRule(item)) {
    kLog.Error("No compatible shop to sell item (ItemTemplateId={ItemTemplateId};ItemId={ItemId})", item.TemplateId(),
               item.Id());
    return std::nullopt;
  }
  std::optional<PriceDto> price = CalculatePriceForItem(item);
  if (!price) {
    kLog.Error("Can't calculate price for item (ItemTemplateId={ItemTemplateId};ItemId={ItemId})", item.TemplateId(),
               item.Id());
    return std::nullopt;
  }
  if (const items::SlotItemsContainer* slots = GetModules(item)) {
    for (const Item& module : slots->GetItems(false)) {
      const std::optional<PriceDto> modulePrice = GetItemBasePrice(module, ignoreMagazineContent);
      if (!modulePrice) return std::nullopt;
      price = items::ShoppingUtils::IncreaseCurrencies(*price, *modulePrice);
    }
  } else if (!item.IsContainer() && !ignoreMagazineContent && item.HasComponent<items::MagazineComponent>()) {
    bool isSellable;
    if (const std::optional<std::vector<PriceDto>> cartridges = GetCartridgesPrices(item, isSellable))
      for (const PriceDto& cartridge : *cartridges) price = items::ShoppingUtils::IncreaseCurrencies(*price, cartridge);
  }
  return price;
}

// --- Choosing the items

bool SellPriceManager::ConfigurePrices(const items::IItemsContainer& container) {
  const Item* owner = container.Owner();
  if (!owner) return false;
  std::vector<Item*> items;
  const auto addContent = [&](const Item& page) {
    if (page.IsContainer()) page.Container()->GetItems(false).AppendToList(items);
  };
  const bool isEquipment = dynamic_cast<const items::EquipmentContainerAdapter*>(&container);
  for (Item& item : container.GetItems(false)) {
    // Some items are just holders here: the pages of a paged container, or equipment that can't be
    // removed. Their content is priced in their place.
    if (owner->HasComponent<items::PagedContainerViewComponent>() || (isEquipment && !container.CanRemoveItem(item))) {
      addContent(item);
    } else {
      items.push_back(&item);
    }
  }
  return ConfigurePrices(items);
}

bool SellPriceManager::ConfigurePrices(const items::Equipment& equipment) {
  std::vector<Item*> items;
  equipment.GatherItems(items, true);
  return ConfigurePrices(items);
}

bool SellPriceManager::ConfigurePrices(std::span<Item* const> items) {
  Prices prices;
  return TrySetItemPrices(items, prices);
}

bool SellPriceManager::ConfigurePrice(Item& item, bool ignoreMagazineContent) {
  Prices prices;
  return TrySetItemPrice(item, prices, ignoreMagazineContent);
}

// --- Setting the prices

bool SellPriceManager::TrySetItemPrices(std::span<Item* const> items, Prices& prices) {
  return std::ranges::all_of(items, [&](Item* item) { return TrySetItemPrice(*item, prices, false); });
}

// True means that the item was handled, not that it got a price. The order of the checks matters:
// items with modules are containers too, so they have to be recognised before the general
// container branch.
bool SellPriceManager::TrySetItemPrice(Item& item, Prices& prices, bool ignoreMagazineContent) {
  if (prices.contains(item.Id())) return true;
  // A price that is already on the item is kept, even if its state has changed since; to calculate
  // it anew, the component has to be removed first.
  if (const auto* commodity = item.GetComponent<items::CommodityComponent>()) {
    prices[item.Id()] = commodity->Price;
    return true;
  }
  if (!item.HasComponent<items::BasePriceComponent>() || !FindRule(item)) {
    SetNoPrice(item, prices);
    return true;
  }
  if (GetModules(item)) return TrySetModularPrice(item, prices);
  if (item.IsContainer()) {
    // Content of an ordinary container is priced item by item and isn't added to the container's
    // own price.
    const bool hasPrice = TrySetPrice(item, prices);
    if (!hasPrice)
      kLog.Error("Can't set price for container (ItemTemplateId={ItemTemplateId};ItemId={ItemId})", item.TemplateId(),
                 item.Id());
    std::vector<Item*> content;
    item.Container()->GetItems(false).AppendToList(content);
    if (content.empty()) return hasPrice;
    if (TrySetItemPrices(content, prices)) return true;
    kLog.Error("Can't set prices for container content (ItemTemplateId={ItemTemplateId};ItemId={ItemId})",
               item.TemplateId(), item.Id());
    return false;
  }
  if (item.HasComponent<items::MagazineComponent>()) return TrySetMagazinePrice(item, prices, ignoreMagazineContent);
  if (TrySetPrice(item, prices)) return true;
  kLog.Error("Can't set price for regular item (ItemTemplateId={ItemTemplateId};ItemId={ItemId})", item.TemplateId(),
             item.Id());
  return false;
}

// Sets the price of an item with modules, which can only be sold as a whole: the sum of all prices, or none when a
// module can't be sold.
bool SellPriceManager::TrySetModularPrice(Item& item, Prices& prices) {
  std::vector<Item*> modules;
  item.Container()->GetItems(false).AppendToList(modules);
  // Modules go first, because the sum below reads their prices from the map. A module with modules
  // of its own has its total there already.
  if (!TrySetItemPrices(modules, prices)) {
    kLog.Error("Can't set prices for items inside SlotItemsContainer (ItemTemplateId={ItemTemplateId};ItemId={ItemId})",
               item.TemplateId(), item.Id());
    return false;
  }
  std::vector<PriceDto> additionalPrices;
  for (const Item* module : modules) {
    const std::optional<PriceDto>& price = prices[module->Id()];
    if (!price) {
      SetNoPrice(item, prices);
      return true;
    }
    additionalPrices.push_back(*price);
  }
  if (TrySetPrice(item, prices, additionalPrices)) return true;
  kLog.Error("Can't set price for item with SlotItemsContainer (ItemTemplateId={ItemTemplateId};ItemId={ItemId})",
             item.TemplateId(), item.Id());
  return false;
}

bool SellPriceManager::TrySetMagazinePrice(Item& item, Prices& prices, bool ignoreMagazineContent) {
  std::vector<PriceDto> additionalPrices;
  if (!ignoreMagazineContent) {
    bool isSellable;
    std::optional<std::vector<PriceDto>> cartridges = GetCartridgesPrices(item, isSellable);
    // An unsellable cartridge takes the price from the magazine and counts as handled; an error
    // gives false and leaves the magazine as it was.
    if (!cartridges) {
      if (!isSellable) SetNoPrice(item, prices);
      return !isSellable;
    }
    additionalPrices = std::move(*cartridges);
  }
  if (TrySetPrice(item, prices, additionalPrices)) return true;
  kLog.Error("Can't set price for magazine (ItemTemplateId={ItemTemplateId};ItemId={ItemId})", item.TemplateId(),
             item.Id());
  return false;
}

bool SellPriceManager::TrySetPrice(Item& item, Prices& prices, std::span<const PriceDto> additionalPrices) {
  const std::optional<PriceDto> price = CalculatePriceForItem(item);
  if (!price) return false;
  // A stack of 30 gives 30 units. With _ignoreStackable its quantity is left out, and the number
  // stays 1 unless the item already has a CommodityComponent.
  int32_t units = 1;
  if (_ignoreStackable) {
    if (const auto* commodity = item.GetComponent<items::CommodityComponent>()) units = commodity->Count;
  } else {
    units = items::ItemUtils::GetQuantity(item);
  }
  prices[item.Id()] = ShoppingUtils::InitializeCommodityComponent(_itemsManager, item, *price, units, additionalPrices);
  return true;
}

// The empty entry marks the item as handled and tells TrySetModularPrice that the whole can't be
// sold. Removing the component is what blocks the sale, as SellItemOperationRequest rejects items
// without it.
void SellPriceManager::SetNoPrice(Item& item, Prices& prices) {
  prices[item.Id()] = std::nullopt;
  item.TryRemoveComponent<items::CommodityComponent>();
}

}  // namespace meta
