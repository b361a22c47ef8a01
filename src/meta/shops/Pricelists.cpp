/*
 * Draws the goods that shops offer, keeps them in the account's price lists, and turns them into
 * items while the player trades. UpdatePricelist makes a new list from a shop's template, and
 * UpdateCommoditiesForExistingPriceLists brings lists that exist up to date. For a trade,
 * ConfigureItemsManager builds a temporary shop item with its goods and prices what the player
 * owns. UpdateShop has to come after it, since it copies balance and stock from that item back to
 * the account and removes it. GetShopDetails returns a list without putting goods into the
 * account's items manager.
 */
#include <algorithm>
#include <utility>

#include "core/data/LoadableRepositoryManager.h"
#include "core/random/RandomUtils.h"
#include "engine/base/Clock.h"
#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "items/components/EconomicComponents.h"
#include "items/equipment/Equipment.h"
#include "items/filters/ItemValueFilters.h"
#include "items/model/IItemsContainer.h"
#include "items/model/MetaItemsManager.h"
#include "items/model/Requirement.h"
#include "meta/account/Account.h"
#include "meta/shops/Commodities.h"
#include "meta/shops/SellPriceManager.h"
#include "meta/shops/ShopState.h"
#include "meta/shops/ShoppingManagerUtils.h"
#include "meta/state/ShopComponent.h"

namespace meta::ShoppingManagerUtils {

static const engine::Logger kLog = engine::Logger::Get("ShoppingManagerUtils");

// The pointer goes into the account's vector of shops, so it is valid only until shops are added
// or removed there.
static AccountShop* FindShop(AccountContext& accountContext, const core::UniqueId& shopId) {
  std::vector<AccountShop>& shops = accountContext.GetAccountShops();
  const auto shop = std::ranges::find(shops, shopId, &AccountShop::Id);
  return shop == shops.end() ? nullptr : &*shop;
}

static bool TookChance(float chance) {
  // A chance of zero fails without drawing a random number. The comparison is strict: with a
  // chance of 0.25, a draw of 0.1 succeeds and a draw of 0.25 doesn't.
  return chance > engine::kSmallestFloat && core::RandomUtils::NextDouble() < chance;
}

// The three repositories are dereferenced without a test, so they must be loaded before this is
// called.
static CommodityDtoFactory CreateFactory(const core::ILoadableRepositoryManager& repositories,
                                         items::IItemsManager& itemsManager, const core::UniqueId& shopId,
                                         float priceCoefficient, std::span<items::Item* const> accountItems) {
  return {{*repositories.GetRepository<items::IItemPresetDataRepository>(),
           *repositories.GetRepository<items::IItemTemplatesRepository>(),
           *repositories.GetRepository<IShopRandomByCriteriaSettingsDataRepository>()},
          itemsManager,
          shopId,
          priceCoefficient,
          accountItems};
}

// --- Offers

bool UpdatePricelist(AccountShop& accountShop, AccountPricelist& accountPricelist, items::IItemsManager& itemsManager,
                     std::span<items::Item* const> accountItems, const core::ILoadableRepositoryManager& repositories) {
  const PricelistTemplateData& data =
      repositories.GetRepository<IShopTemplateDataRepository>()->GetData(accountShop.ShopTemplateId).PricelistTemplate;
  accountPricelist.SellToShopDatas = data.SellToShopDatas;
  accountPricelist.AuthenticatorChipLevelCoefficient = data.AuthenticatorChipLevelCoefficient;
  accountPricelist.BuyFromShopPriceCoefficient = data.BuyFromShopPriceCoefficient;
  // The list is built anew, so goods from an earlier draw don't stay beside the new ones.
  accountPricelist.Commodities.clear();
  const CommodityDtoFactory factory =
      CreateFactory(repositories, itemsManager, accountShop.Id, data.BuyFromShopPriceCoefficient, accountItems);
  for (const CommodityData& commodity : data.Commodities) {
    // The chance is drawn first, and the requirement is tested only if it succeeds. A commodity
    // that fails either is skipped; this is not an error.
    if (!TookChance(commodity.Chance) || !items::IsMet(commodity.UnlockRequirement, accountItems)) continue;
    std::optional<std::vector<CommodityDto>> articles = factory.TryCreate(commodity, data.ForceHideFilters);
    if (!articles) {
      kLog.Error("Can't create commodity dto");
      // Goods made before the failure stay in the list, but the flag and the times below aren't
      // touched. A shop that was marked for renewal therefore stays marked, and GetPricelist draws
      // again at the next request.
      return false;
    }
    std::ranges::move(*articles, std::back_inserter(accountPricelist.Commodities));
  }
  accountShop.UpdatePriceListOnNextRequest = false;
  accountShop.PricelistUpdatedAtUtc = engine::UtcNow();
  accountShop.PricelistTemplateTimestampUtc = data.UpdatedAtUtc;
  return true;
}

void UpdateCommoditiesForExistingPriceLists(AccountContext& accountContext) {
  const ShopUpdate update(accountContext);
  items::MetaItemsManager itemsManager(
      accountContext.GetRepositories().ItemTemplates);  // the account doesn't need these items
  for (const AccountShop& shop : accountContext.GetAccountShops()) {
    const ShopTemplateData* shopTemplate = update.shopTemplates.TryGetData(shop.ShopTemplateId);
    AccountPricelist* pricelist = accountContext.GetPricelistData(shop.PricelistId);
    if (!shopTemplate || !pricelist) continue;
    // Takes the old goods out, and the loop moves back those that stay. What is left in this
    // vector at the end is dropped: goods whose commodity is gone from the template or whose
    // requirement is no longer met.
    std::vector<CommodityDto> offered = std::exchange(pricelist->Commodities, {});
    // Uses the coefficient stored in the list, so added goods are priced on the same basis as
    // those already there.
    const CommodityDtoFactory factory =
        CreateFactory(accountContext.GetRepositories().LoadableRepositoryManager, itemsManager, shop.Id,
                      pricelist->BuyFromShopPriceCoefficient, update.accountItems.Items);
    const PricelistTemplateData& data = shopTemplate->PricelistTemplate;
    for (const CommodityData& commodity : data.Commodities) {
      if (!items::IsMet(commodity.UnlockRequirement, update.accountItems.Items)) continue;
      // Articles on offer stay, because players save up for them.
      const auto known = std::ranges::stable_partition(
          offered, [&](const CommodityDto& article) { return article.DataId != commodity.Id; });
      if (!known.empty()) {
        std::ranges::move(known, std::back_inserter(pricelist->Commodities));
        offered.erase(known.begin(), known.end());
        continue;
      }
      // Only commodities with a requirement can be added here, since it may have been met after
      // the list was made. One without a requirement already had its draw in UpdatePricelist.
      if (!commodity.UnlockRequirement || !TookChance(commodity.Chance)) continue;
      std::optional<std::vector<CommodityDto>> articles = factory.TryCreate(commodity, data.ForceHideFilters);
      if (articles)
        std::ranges::move(*articles, std::back_inserter(pricelist->Commodities));
      else
        kLog.Error("Can't create commodity dto");
    }
  }
}

PricelistTemplateData FindOrCreateSessionPriceList(const IShopTemplateDataRepository& shopTemplateDataRepository) {
  // The first template marked for sessions wins. Without one, the list below has a single selling
  // rule and no commodities.
  for (const auto& shopTemplate : shopTemplateDataRepository.GetAllData())
    if (shopTemplate->ForSession) return shopTemplate->PricelistTemplate;
  kLog.Warn("No shop template for session");
  PricelistTemplateData everything;
  everything.AuthenticatorChipLevelCoefficient = 1;
  everything.SellToShopDatas.push_back({1, std::make_shared<items::ItemTemplateIdFilter>(
                                               items::FilterPolicy::WithNone, std::vector{core::UniqueId::Empty})});
  return everything;
}

// Returns the price list of the shop, renewed if it is due. Creates its goods in `items`, unless that is null.
static std::optional<PricelistDto> GetPricelist(const ShopUpdate& update, AccountShop& shop,
                                                items::IItemsManager* items) {
  const core::ILoadableRepositoryManager& repositories =
      update.accountContext.GetRepositories().LoadableRepositoryManager;
  // Declared outside the expression below because itemsManager may refer to it until the function
  // returns.
  std::optional<items::MetaItemsManager> nowhere;
  items::IItemsManager& itemsManager =
      items ? *items : nowhere.emplace(update.accountContext.GetRepositories().ItemTemplates);
  AccountPricelist* pricelist = update.accountContext.GetPricelistData(shop.PricelistId);
  // Has to be worked out before CreatePricelist, after which the pointer is never null and a new,
  // empty list would pass for a finished one.
  const bool isNew = !pricelist || shop.UpdatePriceListOnNextRequest;
  if (!pricelist) pricelist = &update.accountContext.CreatePricelist(shop.PricelistId);
  if (isNew && !UpdatePricelist(shop, *pricelist, itemsManager, update.accountItems.Items, repositories))
    return std::nullopt;
  if (items) {
    for (const CommodityDto& commodity : pricelist->Commodities) {
      // One failure makes the whole request fail, unlike when a trader is stocked in a raid, where
      // such goods are skipped.
      if (ShoppingUtils::TryCreateCommodityItem(commodity, itemsManager)) continue;
      kLog.Error("Can't create commodity item (commodityDtoId={commodityDtoId})", commodity.Id);
      return std::nullopt;
    }
  }
  return PricelistDto{pricelist->Commodities, pricelist->AuthenticatorChipLevelCoefficient, pricelist->SellToShopDatas};
}

std::optional<PricelistDto> GetShopDetails(const core::UniqueId& shopId, AccountContext& accountContext) {
  AccountShop* shop = FindShop(accountContext, shopId);
  if (!shop) {
    kLog.Error("Tried to get details for unknown shop (ShopId={0})", shopId);
    return std::nullopt;
  }
  const ShopUpdate update(accountContext);
  const ShopTemplateData& shopTemplate = update.shopTemplates.GetData(shop->ShopTemplateId);
  // Runs before the checks because it can change the status that they read.
  update.TryUpdateShop(shopTemplate, *shop);
  if (shop->Status == ShopStatus::Closed) {
    kLog.Error("Tried to get details for unavailable shop (ShopId={0})", shopId);
    return std::nullopt;
  }
  // A locked shop can still be looked at unless its template hides it. ConfigureItemsManager is
  // stricter and accepts only opened shops.
  if (shop->Status == ShopStatus::Locked && shopTemplate.HideWhenLocked) {
    kLog.Error("Tried to get details for locked and hidden shop (ShopId={0})", shopId);
    return std::nullopt;
  }
  return GetPricelist(update, *shop, nullptr);
}

// --- Preparing a shop for operations

static bool ConfigureInventory(AccountContext& accountContext, const PricelistDto& pricelist) {
  // Removes old prices first, since another shop may have paid others.
  std::vector<items::Item*> priced;
  // Gathers from the whole account, not just from the inventory and the equipment that get new
  // prices below.
  accountContext.GatherItems(priced, true);
  for (items::Item* item : priced) item->TryRemoveComponent<items::CommodityComponent>();

  const items::ShopSettingsData& settings = accountContext.GetRepositories().GameplayConstants.GetData().ShopSettings;
  SellPriceManager prices(accountContext.ItemsManager(), settings, pricelist.SellToShopDatas,
                          pricelist.AuthenticatorChipLevelCoefficient);
  items::IItemsContainer* inventory = accountContext.GetInventoryContainer();
  // A missing inventory makes the result false, but the equipment still gets its prices, because
  // &= evaluates its right side in any case. Without equipment the inventory alone decides.
  bool isConfigured = inventory && prices.ConfigurePrices(*inventory);
  if (const items::Equipment* equipment = accountContext.Account().GetEquipment())
    isConfigured &= prices.ConfigurePrices(*equipment);
  if (!isConfigured) {
    kLog.Error("Can't configure prices at inventory and equipment for shop (InventoryId={0})",
               accountContext.Account().GetInventoryId());
  }
  return isConfigured;
}

bool ConfigureItemsManager(const core::UniqueId& shopId, AccountContext& accountContext) {
  AccountShop* shop = FindShop(accountContext, shopId);
  if (!shop) {
    kLog.Error("Can't find shop (ShopId={shopId})", shopId);
    return false;
  }
  if (shop->IsInAppShop) {
    kLog.Error("Can not configure items manager for InApp Shop (ShopId={shopId})", shopId);
    return false;
  }
  kLog.Info("Configuring items manager for shop (ShopId={shopId};ShopTemplateId={ShopTemplateId})", shopId,
            shop->ShopTemplateId);
  const ShopUpdate update(accountContext);
  const ShopTemplateData& shopTemplate = update.shopTemplates.GetData(shop->ShopTemplateId);
  update.TryUpdateShop(shopTemplate, *shop);
  if (shop->Status != ShopStatus::Opened) {
    kLog.Error("Found shop is unavailable");
    return false;
  }

  items::IItemsManager& itemsManager = accountContext.ItemsManager();
  // A shop item from an earlier call may still be there under the same id; it is replaced, so its
  // old balance and stock don't carry over.
  if (itemsManager.Has(shopId)) itemsManager.Erase(shopId);
  const items::ItemPtr item = itemsManager.Create(shopId, ShopItemTemplateId);
  if (!item) {
    kLog.Error("Can't create fake shop (ShopItemTemplateId={ShopItemTemplateId})", ShopItemTemplateId);
    return false;
  }
  auto component = std::make_unique<ShopComponent>();
  component->Shop.Id = shopId;
  component->Shop.ShopTemplateDataId = shop->ShopTemplateId;
  component->Shop.NpcBioId = shopTemplate.NpcBioId;
  component->Shop.Status = shop->Status;
  component->Shop.NextStatusWillBeAtUtc = engine::UtcTime::Max();
  // The trade works on this copy of the balance. The account's own value changes only when
  // UpdateShop copies it back.
  component->Shop.Balance = shop->Balance;
  item->AddComponent(std::move(component));

  // Comes after the shop item is in the manager, since the goods are created here and UpdateShop
  // later looks for them in that item's container.
  const std::optional<PricelistDto> pricelist = GetPricelist(update, *shop, &itemsManager);
  if (!pricelist) {
    kLog.Error("Can't get pricelist");
    return false;
  }
  return ConfigureInventory(accountContext, *pricelist);
}

bool UpdateShop(const core::UniqueId& shopId, AccountContext& accountContext) {
  AccountShop* shop = FindShop(accountContext, shopId);
  items::Item* item = accountContext.ItemsManager().Find(shopId);
  const auto* component = item ? item->GetComponent<ShopComponent>() : nullptr;
  AccountPricelist* pricelist = shop ? accountContext.GetPricelistData(shop->PricelistId) : nullptr;
  // These two tests also cover the others: there is no component without an item, and no price
  // list without a shop.
  if (!component || !pricelist) {
    kLog.Error("No shop data or shop component (shopId={shopId})", shopId);
    return false;
  }
  // Erase drops the manager's hold on the shop item, but the loop still reads its container, so
  // this pointer keeps it alive until the end.
  const items::ItemPtr keepAlive = item->shared_from_this();
  shop->Balance = component->Shop.Balance;
  accountContext.ItemsManager().Erase(shopId);
  for (const items::Item& article : item->Container()->GetItems(false)) {
    const auto* stock = article.GetComponent<items::CommodityComponent>();
    if (!stock) {
      kLog.Error("No commodity component at shop item (ItemId={ItemId};ShopId={ShopId})", article.Id(), shopId);
      return false;
    }
    // Article and commodity are matched by item id, so the article must have kept the id from its
    // DTO.
    const auto commodity =
        std::ranges::find(pricelist->Commodities, article.Id(), [](const CommodityDto& dto) { return dto.ItemDto.Id; });
    if (commodity == pricelist->Commodities.end()) {
      kLog.Error("Can't find commodity at pricelist (ItemId={ItemId};ShopId={ShopId})", article.Id(), shopId);
      return false;
    }
    // Copies the remaining stock and doesn't subtract: if 5 were listed and 2 were bought, the
    // component holds 3 and so does the list afterwards. Commodities without an article in the
    // container keep their old count.
    commodity->Count = stock->Count;
  }
  return true;
}

}  // namespace meta::ShoppingManagerUtils
