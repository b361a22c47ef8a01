/*
 * Turns the answers of the players' market into items, puts goods of open shops in front of them,
 * and sends purchases, new lots and cancellations. Market operations go through Execute, which
 * settles the error code that callers see. GetLotsToBuy fills _cachedLots and BuyLot looks there,
 * so the page with the lot has to be loaded before the purchase. GetSlots and CreateLot fill
 * _slots, where CancelLot marks the ended lot. GetMarketSettings loads the category mapping by
 * which shop goods are matched to a category. Dropping the page through InvalidateCache also
 * outdates the slots.
 */
#include "meta/lobby/MarketLotsRequester.h"

#include <algorithm>
#include <functional>

#include "core/events/EventManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "items/components/EconomicComponents.h"
#include "items/events/ItemEvents.h"
#include "items/mailbox/ItemsReward.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/market/BuyItemAndSendToMailboxOperation.h"
#include "meta/market/BuyLotOperation.h"
#include "meta/market/CancelLotOperation.h"
#include "meta/market/MarketComponents.h"
#include "meta/market/MarketQueries.h"
#include "meta/market/PlaceLotOperation.h"
#include "meta/market/TradersManager.h"
#include "meta/state/ShopComponent.h"

namespace meta::market {

using core::UniqueId;
using engine::Task;
using items::CommodityComponent;
using items::ErrorCodes;
using items::ItemPtr;

static const engine::Logger kLog = engine::Logger::Get("MarketLotsRequester");

namespace {

// Reuses a component that is already there, so the caller must set every field it relies on. A
// shop's article keeps its component between page requests and gets its values overwritten. The
// reference belongs to the item.
template <class T>
T& GetOrAdd(items::Item& item) {
  if (!item.HasComponent<T>()) item.AddComponent(std::make_unique<T>());
  return *item.GetComponent<T>();
}

// Sort key for shop goods: only the first entry of the price counts. An empty price gives 0, which
// puts the article at the very front of the page.
int32_t GetFirstPrice(const ItemPtr& article) {
  const items::PriceDto& price = article->GetComponent<CommodityComponent>()->Price;
  return price.Items.empty() ? 0 : price.Items.front().Count;
}

}  // namespace

// The subscription captures this and also uses it as the key by which the destructor removes it.
MarketLotsRequester::MarketLotsRequester(items::IItemsOperationProcessor& itemsOperationProcessor,
                                         const core::TypeResolver& typeResolver, items::IItemsManager& itemsManager,
                                         TradersManager& tradersManager, LobbyShopManager& lobbyShopManager,
                                         core::EventManager& eventManager,
                                         const MarketCategoryToItemTemplatesMapper& marketCategoryToItemTemplatesMapper)
    : _itemsOperationProcessor(itemsOperationProcessor),
      _serializer(typeResolver),
      _itemsManager(itemsManager),
      _tradersManager(tradersManager),
      _lobbyShopManager(lobbyShopManager),
      _eventManager(eventManager),
      _marketCategoryToItemTemplatesMapper(marketCategoryToItemTemplatesMapper) {
  // The letter may have brought the money for a sold lot, or the items of an ended one: the cached slots are outdated.
  _eventManager.Subscribe<items::LetterItemsListChangedEventArgs>([this](const auto&) { _slotsCacheValid = false; },
                                                                  this);
}

// Ends the tasks while all members still exist, since the coroutines here use them after each
// wait. The event handler has to go too, because it writes to a member.
MarketLotsRequester::~MarketLotsRequester() {
  EndTasks();
  _eventManager.UnsubscribeByKey(this);
}

// Returns a result without a Response when no answer came, so callers have to check the type of
// the Response before they use it.
Task<MarketLotsRequester::OperationResult> MarketLotsRequester::Execute(items::ItemOperationPtr operation) {
  OperationResult result;
  // An operation that waited behind a refused one never gets an answer. Questions change nothing: asks them once more.
  const bool isQuestion = dynamic_cast<const AbstractMarketQuery*>(operation.get()) != nullptr;
  // A question gets up to two attempts and stops at the first response. Everything else is sent
  // once, because repeating a purchase or a new lot could carry it out twice.
  for (int attempts = isQuestion ? 2 : 1; attempts > 0 && !result.Response; --attempts) {
    const Task<OperationResult> executed = _itemsOperationProcessor.ExecuteAsync(operation);
    try {
      // A cancelled task leaves the result as it was, without a Response, which lets the loop go
      // on to the second attempt of a question.
      result = co_await executed;
    } catch (const engine::TaskCancelled&) {
    }
  }
  // An error of the processor itself wins; the one inside the response is taken only when there is
  // no other.
  if (result.ErrorInfo.ErrorCode == ErrorCodes::None && result.Response)
    result.ErrorInfo = result.Response->GetErrorInfo();
  co_return result;
}

// An unknown template counts as an ordinary item, not as a category.
bool MarketLotsRequester::IsCategory(const UniqueId& templateId) const {
  const items::Item* itemTemplate = _itemsManager.TryGetTemplate(templateId);
  return itemTemplate && itemTemplate->HasComponent<items::FleaMarketCategory>();
}

Task<std::shared_ptr<const MarketConfigurationForClientDto>> MarketLotsRequester::GetMarketSettings() {
  // Taken before the wait, so the mapping is there even when the request for the configuration
  // fails and null is returned.
  _categoryIdToItemTemplateIdsMapping =
      _marketCategoryToItemTemplatesMapper.GetCategoryIdToItemTemplateIdsMapping().CategoryIdToItemTemplateIds;
  const OperationResult result = co_await Execute(std::make_shared<GetMarketConfigurationItemOperationRequest>());
  const auto* response = engine::As<GetMarketConfigurationItemOperationResponse>(result.Response.get());
  co_return response ? response->Configuration : nullptr;
}

// --- Goods of shops

Task<IMarketRequests::Items> MarketLotsRequester::GetOpenShops() {
  Items shops;
  // Asks for the shops one after another, so the wait grows with their number. Shops without
  // details, without a ShopComponent or not opened are left out, and AddShopLots relies on that
  // when it dereferences the component.
  for (const UniqueId& shopId : _lobbyShopManager.GetShopIds()) {
    const Task<ItemPtr> details = _lobbyShopManager.GetShopDetails(shopId);
    ItemPtr shop = co_await details;
    const auto* component = shop ? shop->GetComponent<ShopComponent>() : nullptr;
    if (component && component->Shop.Status == ShopStatus::Opened) shops.push_back(std::move(shop));
  }
  co_return shops;
}

// An item without a CommodityComponent has no price and is never on sale.
bool MarketLotsRequester::IsOnSale(const items::Item& article) {
  const auto* commodity = article.GetComponent<CommodityComponent>();
  return commodity && commodity->IsAvailable();
}

// --- Items for lots

ItemPtr MarketLotsRequester::CreateMarketLotFromDto(const MarketLotDto& marketLotDto) {
  items::PriceDto price;
  ItemPtr item;
  // One unreadable lot must not cost the player the whole page: the error is logged, item stays
  // null, and FilterLots skips it.
  try {
    price = _serializer.DeserializeObject<items::PriceDto>(marketLotDto.PricePerItemJson);
    item = items::ItemsRewardUtils::CreateItemFrom(
        _serializer.DeserializeObject<items::ItemWithContainerDto>(marketLotDto.LotItemJson), _itemsManager);
  } catch (const engine::JsonError& error) {
    kLog.Error("Can't read lot (LotId={LotId};Error={Error})", marketLotDto.Id, error.what());
  }
  if (!item) return nullptr;
  // The count is kept twice, here and in the MarketLotComponent below. UpdateBoughtLot has to keep
  // both equal.
  GetOrAdd<CommodityComponent>(*item).InitializeFrom(std::move(price), marketLotDto.Count);
  item->AddComponent(std::make_unique<OwnerComponent>(marketLotDto.TraderAccountId));
  auto& lot = GetOrAdd<MarketLotComponent>(*item);
  lot.LotId = marketLotDto.Id;
  lot.Count = marketLotDto.Count;
  lot.Status = marketLotDto.State;
  // Without a deletion time, Finish keeps the value it already has.
  if (marketLotDto.WillBeDeletedAtUtc) lot.Finish = marketLotDto.WillBeDeletedAtUtc;
  // Reached only for lots that could be read, so an unreadable lot leaves the trader's name and
  // rating untouched.
  _tradersManager.UpdateTrader(marketLotDto.TraderAccountId, marketLotDto.TraderRating, marketLotDto.TraderNickname);
  return item;
}

MarketLotsRequester::Items MarketLotsRequester::FilterLots(std::span<const MarketLotDto> lots) {
  Items items;
  for (const MarketLotDto& lot : lots)
    if (ItemPtr item = CreateMarketLotFromDto(lot)) items.push_back(std::move(item));
  return items;
}

// Compares lot ids, not item ids. The returned pointer lives inside the item, so it holds only as
// long as something keeps that item; callers that drop it from the list need the item parameter.
MarketLotComponent* MarketLotsRequester::FindLot(const Items& lots, const UniqueId& lotId, ItemPtr* item) {
  for (const ItemPtr& candidate : lots) {
    auto* lot = candidate->GetComponent<MarketLotComponent>();
    if (!lot || lot->LotId != lotId) continue;
    if (item) *item = candidate;
    return lot;
  }
  return nullptr;
}

// --- Pages

// Always false for categories, whose lots have other template ids: their pages are requested each time.
bool MarketLotsRequester::IsPageCached(const UniqueId& templateId, int32_t page) const {
  // An empty page never counts as cached. A page stored at 12:00:00 serves until just before
  // 12:00:30; at exactly 30 seconds it is requested again.
  return !_cachedLots.empty() && _cachedLots.front()->TemplateId() == templateId && page == _cachedPageNumber &&
         core::DateTimeUtils::UtcNow() < _cacheTimeStamp + kCacheLifetime;
}

Task<IMarketRequests::LotsPage> MarketLotsRequester::GetLotsToBuy(UniqueId templateId, int32_t page) {
  // The number rises before the new request starts, so an older request that is still waiting sees
  // on its return that it was overtaken.
  _pageRequest = RequestPage(templateId, page, ++_pageRequestNumber);
  return _pageRequest;
}

Task<IMarketRequests::LotsPage> MarketLotsRequester::RequestPage(UniqueId templateId, int32_t page,
                                                                 int32_t requestNumber) {
  if (IsPageCached(templateId, page)) co_return LotsPage{.PagesCount = _cachedPagesCount, .Lots = _cachedLots};
  // Must come before the first wait: from here on no lot of the old page can be found, and BuyLot
  // refuses it.
  InvalidateCache();
  const auto request = IsCategory(templateId)
                           ? GetLotsToBuyItemOperationRequest::CreateForCategory(templateId, page)
                           : GetLotsToBuyItemOperationRequest::CreateForItemTemplate(templateId, page);
  const OperationResult result = co_await Execute(request);
  const auto* response = engine::As<GetLotsToBuyItemOperationResponse>(result.Response.get());
  Items shops;
  // Shop goods appear on page 0 only. On later pages the list stays empty and AddShopLots adds
  // nothing.
  if (response && page == 0) {
    shops = co_await GetOpenShops();
  }
  // Checked after the last wait, so an overtaken request never writes to the cache. With requests
  // 1 and 2 under way, request 1 returns, sees number 2, and hands its caller the page of request
  // 2. The task is copied first because a third request may replace _pageRequest meanwhile.
  if (requestNumber != _pageRequestNumber) {
    const Task<LotsPage> latest = _pageRequest;
    co_return co_await latest;
  }

  // Only page 0 sets the number of pages, and later pages repeat it. It is at least 1, even for an
  // empty market or a failed request.
  if (page == 0) _cachedPagesCount = response ? std::max(response->PagesCount, 1) : 1;
  LotsPage answer{.PagesCount = _cachedPagesCount, .Error = result.ErrorInfo.ErrorCode};
  if (response) {
    _cachedLots = FilterLots(response->Lots);
    // Needs _cachedLots to hold the new page already, since it inserts at its front.
    AddShopLots(shops, templateId);
    _cachedPageNumber = IsCategory(templateId) ? -1 : page;  // a category's page isn't that of its first thing
    _cacheTimeStamp = core::DateTimeUtils::UtcNow();
    answer.Lots = _cachedLots;
  }
  co_return answer;
}

// Puts the merchants' goods in front of the page, the cheapest first.
void MarketLotsRequester::AddShopLots(const Items& shops, const UniqueId& templateId) {
  // When the mapping doesn't know the category, the pointer is null and articles are compared with
  // the id itself.
  const std::vector<UniqueId>* categoryTemplates =
      IsCategory(templateId) ? _categoryIdToItemTemplateIdsMapping.Find(templateId) : nullptr;
  const auto isWanted = [&](const UniqueId& id) {
    return categoryTemplates ? std::ranges::count(*categoryTemplates, id) > 0 : id == templateId;
  };
  Items lots;
  for (const ItemPtr& shop : shops) {
    const auto& component = *shop->GetComponent<ShopComponent>();
    for (items::Item& article : shop->Container()->GetItems(false)) {
      if (!isWanted(article.TemplateId()) || !IsOnSale(article)) continue;
      auto& lot = GetOrAdd<MarketLotComponent>(article);
      // A shop's article has no lot of its own, so its item id serves as the lot id. BuyLot finds
      // it by that id.
      lot.LotId = article.Id();
      lot.Count = article.GetComponent<CommodityComponent>()->Count;
      // The offer ends when the shop changes its status next.
      lot.Finish = component.Shop.NextStatusWillBeAtUtc;
      // This flag decides which request BuyLot sends, and keeps the article from being erased from
      // the items manager.
      lot.BuyFromShop = true;
      article.AddComponent(std::make_unique<OwnerComponent>(component.Npc->Id));
      lots.push_back(article.shared_from_this());
    }
  }
  // Sorts from dear to cheap and then inserts backwards. Prices 5, 9 and 7 become 9, 7, 5 and land
  // on the page as 5, 7, 9. Goods of equal price end up in the reverse of the order they were
  // found in.
  std::ranges::stable_sort(lots, std::greater(), GetFirstPrice);
  _cachedLots.insert(_cachedLots.begin(), lots.rbegin(), lots.rend());
}

void MarketLotsRequester::InvalidateCache() {
  _cacheTimeStamp = core::DateTimeUtils::UtcNow();
  _cachedPageNumber = -1;
  _slotsCacheValid = false;
  // The member is emptied before the loop, which works on the old list and keeps its items alive
  // until the end.
  for (const ItemPtr& item : std::exchange(_cachedLots, {})) {
    const auto* owner = item->GetComponent<OwnerComponent>();
    const auto* lot = item->GetComponent<MarketLotComponent>();
    if (lot && lot->BuyFromShop) continue;  // the item belongs to the shop
    // Erases the owner of another player's lot, whose name and rating may change, but not the lot itself.
    const bool isOfOthers = owner && lot && !_tradersManager.IsLocalPlayer(owner->AccountId());
    _itemsManager.Erase(isOfOthers ? owner->AccountId() : item->Id());
  }
}

// --- Buying

Task<IMarketRequests::OperationResult> MarketLotsRequester::BuyLot(UniqueId lotId, int32_t count) {
  ItemPtr item;
  const MarketLotComponent* lot = FindLot(_cachedLots, lotId, &item);
  if (!lot) co_return RefuseMissingLot();

  items::ItemOperationPtr request;
  if (lot->BuyFromShop) {
    const auto* owner = item->GetComponent<OwnerComponent>();
    const items::Item* shop = item->Parent();
    if (!owner || !shop) co_return RefuseMissingLot();  // the shop's goods were loaded again meanwhile
    const auto shopRequest = std::make_shared<BuyItemAndSendToMailboxOperationRequest>();
    shopRequest->LotId = lotId;
    shopRequest->NpcId = owner->AccountId();
    shopRequest->ShopId = shop->Id();
    shopRequest->BuyingItems.push_back({item->Id(), count});
    request = shopRequest;
  } else {
    const auto lotRequest = std::make_shared<BuyLotItemOperationRequest>();
    lotRequest->LotId = lotId;
    lotRequest->Count = count;
    request = lotRequest;
  }

  OperationResult result = co_await Execute(request);
  // The lot pointer from above isn't used after the wait, because the page may have been replaced.
  // UpdateBoughtLot searches again.
  const auto* bought = engine::As<BuyLotItemOperationResponse>(result.Response.get());
  // Someone else was faster, so the page is outdated and gets dropped like one without the lot.
  if (bought && bought->Status == BuyLotItemOperationResponse::Statuses::AlreadyBought) co_return RefuseMissingLot();
  // The market's answer carries a status that is checked. For a shop, an answer of the expected
  // type is enough.
  result.Success = (bought && bought->Status == BuyLotItemOperationResponse::Statuses::Success) ||
                   engine::As<BuyItemAndSendToMailboxOperationResponse>(result.Response.get());
  if (result.Success) UpdateBoughtLot(lotId, count, result);
  co_return result;
}

// Drops the cached page, so that the next request gets current lots, and returns the error.
IMarketRequests::OperationResult MarketLotsRequester::RefuseMissingLot() {
  InvalidateCache();
  return {.Success = false, .Response = nullptr, .ErrorInfo = ErrorCodes::CantFindLotInMarketCache};
}

void MarketLotsRequester::UpdateBoughtLot(const UniqueId& lotId, int32_t count, OperationResult& result) {
  ItemPtr item;
  MarketLotComponent* lot = FindLot(_cachedLots, lotId, &item);
  auto* commodity = lot ? item->GetComponent<CommodityComponent>() : nullptr;
  // The purchase went through but the page changed during the wait. Success stays true, and the
  // error code tells that the lot on the page couldn't be updated.
  if (!commodity) {
    result.ErrorInfo = ErrorCodes::CantFindLotInMarketCache;
    InvalidateCache();
    return;
  }
  // Buying 2 of 5 leaves 3 in both components, and the lot stays on the page. Buying all 5 leaves
  // 0 and removes it.
  if (!lot->BuyFromShop) commodity->SetCount(lot->Count - count);
  lot->Count = commodity->Count;  // the purchase has already changed the count of a shop's article
  if (lot->Count != 0) return;
  // The local item still holds a reference, so lot remains usable in the next line.
  std::erase(_cachedLots, item);
  if (!lot->BuyFromShop) _itemsManager.Erase(item->Id());
}

// --- The player's own lots

Task<IMarketRequests::Slots> MarketLotsRequester::GetSlots(bool noCache) {
  // The cached answer brings no request. With noCache the market is asked even when the slots are
  // still valid.
  if (_slotsCacheValid && !noCache)
    co_return Slots{.SlotsCount = _totalSlotsCount, .Lots = _slots, .Rating = _tradeRating};
  const OperationResult result = co_await Execute(std::make_shared<GetSlotsItemOperationRequest>());
  _slots.clear();
  const auto* response = engine::As<GetSlotsItemOperationResponse>(result.Response.get());
  if (!response) co_return Slots{.Rating = _tradeRating, .Error = result.ErrorInfo.ErrorCode};
  _slotsCacheValid = true;
  _slots = FilterLots(response->Lots);
  _tradeRating = response->TraderRating;
  _totalSlotsCount = response->SlotsCount;
  co_return Slots{.SlotsCount = _totalSlotsCount, .Lots = _slots, .Rating = _tradeRating};
}

Task<IMarketRequests::OperationResult> MarketLotsRequester::CancelLot(UniqueId lotId) {
  const auto request = std::make_shared<CancelLotItemOperationRequest>();
  request->LotId = lotId;
  OperationResult result = co_await Execute(request);
  const auto* response = engine::As<CancelLotItemOperationResponse>(result.Response.get());
  result.Success = response && response->Status == CancelLotItemOperationResponse::Statuses::Success;
  MarketLotComponent* lot = result.Success ? FindLot(_slots, lotId) : nullptr;
  if (lot) {
    // Clears the page but leaves _slots filled, so lot still points to a living component. The new
    // status shows until GetSlots loads the slots again.
    InvalidateCache();
    lot->Status = MarketLotState::CancelRequested;
  }
  co_return result;
}

Task<IMarketRequests::OperationResult> MarketLotsRequester::CreateLot(std::vector<UniqueId> itemIds,
                                                                      std::vector<int32_t> counts,
                                                                      items::PriceDto pricePerItem) {
  const auto request = std::make_shared<PlaceLotItemOperationRequest>();
  request->ItemIds = std::move(itemIds);
  request->ItemCounts = std::move(counts);
  request->PricePerItem = std::move(pricePerItem);
  OperationResult result = co_await Execute(request);
  using Statuses = PlaceLotItemOperationResponse::Statuses;
  const auto* response = engine::As<PlaceLotItemOperationResponse>(result.Response.get());
  result.Success = response && response->Status == Statuses::Success;
  if (result.Success && response->CreatedLot) {
    // The new lot is in the list at once, so CancelLot can find it, while the flag below makes the
    // next GetSlots ask for the real state.
    if (ItemPtr lot = CreateMarketLotFromDto(*response->CreatedLot)) _slots.push_back(std::move(lot));
    _slotsCacheValid = false;
  }
  // A restricted lot may come back without an error code; this gives the caller a reason to show.
  // A code that is already set is kept.
  if (response && response->Status == Statuses::Restricted && result.ErrorInfo.ErrorCode == ErrorCodes::None)
    result.ErrorInfo = ErrorCodes::NotCompatibleFilter;
  co_return result;
}

}  // namespace meta::market
