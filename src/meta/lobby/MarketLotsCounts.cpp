// The part of MarketLotsRequester that asks for numbers of lots.
#include <algorithm>

#include "core/time/DateTimeUtils.h"
#include "items/components/EconomicComponents.h"
#include "items/model/IItemsContainer.h"
#include "meta/lobby/MarketLotsRequester.h"
#include "meta/market/MarketQueries.h"

namespace meta::market {

using core::UniqueId;
using engine::Task;
using items::ItemPtr;

// An expired entry counts as missing, but stays until a new count overwrites it. The result points
// into the cache, so callers read it before they await anything.
const MarketLotsRequester::CachedCount* MarketLotsRequester::FindCount(const UniqueId& id) const {
  const auto found = _categoriesCountCache.find(id);
  const bool isFresh =
      found != _categoriesCountCache.end() && core::DateTimeUtils::UtcNow() < found->second.StoredAt + kCacheLifetime;
  return isFresh ? &found->second : nullptr;
}

Task<IMarketRequests::Count> MarketLotsRequester::GetLotsCount(UniqueId categoryId) {
  // Cached counts already include the shops' articles, so nothing is added to a hit.
  if (const CachedCount* cached = FindCount(categoryId)) co_return Count{.Value = cached->Count};
  const bool isCategory = IsCategory(categoryId);
  const auto request = isCategory ? GetLotsCountItemOperationRequest::CreateForCategory(categoryId)
                                  : GetLotsCountItemOperationRequest::CreateForItemTemplate(categoryId);
  const OperationResult result = co_await Execute(request);
  const auto* response = engine::As<GetLotsCountItemOperationResponse>(result.Response.get());
  // Without the expected response only the error goes back, and no count is cached.
  if (!response) co_return Count{.Error = result.ErrorInfo.ErrorCode};
  IdToCount lots;
  lots[categoryId] = response->Count;
  const IdToCount all = co_await CountShopItems(isCategory, UniqueId::Empty, std::move(lots));
  co_return Count{.Value = *all.Find(categoryId)};
}

Task<IMarketRequests::Counts> MarketLotsRequester::GetLotsCountInsideCategory(ItemPtr category) {
  const UniqueId categoryId = category->TemplateId();
  IdToCount idToCount;
  int32_t total = 0;
  engine::UtcTime oldest = engine::UtcTime::Max();
  bool isEverythingKnown = true;
  bool hasCategories = false;
  for (const items::Item& entry : category->Container()->GetItems(false)) {
    if (entry.TemplateId() == categoryId) continue;  // this entry stands for all lots of the category
    // Each entry overwrites this, so the last one speaks for all; it relies on entries of one
    // kind, categories or item templates.
    hasCategories = entry.HasComponent<items::FleaMarketCategory>();
    const CachedCount* cached = FindCount(entry.TemplateId());
    idToCount[entry.TemplateId()] = cached ? cached->Count : 0;
    if (cached) {
      total += cached->Count;
      oldest = std::min(oldest, cached->StoredAt);
    } else {
      isEverythingKnown = false;
    }
  }
  // If every entry has a fresh count, their sum answers without a request. It takes the oldest
  // time: with parts stored at 12:00 and 12:03, the sum dates from 12:00 and expires along with
  // its first part. Without entries the total is 0 and isn't cached.
  if (isEverythingKnown) {
    if (oldest != engine::UtcTime::Max()) _categoriesCountCache[categoryId] = {oldest, total};
    idToCount[categoryId] = total;
    co_return Counts{.IdToCount = std::move(idToCount)};
  }

  const auto request = GetLotsCountInsideCategoryItemOperationRequest::CreateForCategory(categoryId);
  const OperationResult result = co_await Execute(request);
  const auto* response = engine::As<GetLotsCountInsideCategoryItemOperationResponse>(result.Response.get());
  if (!response) co_return Counts{.Error = result.ErrorInfo.ErrorCode};
  for (auto& [id, count] : idToCount) count = 0;  // cached counts include the shops' articles, which are added below
  // Entries the response doesn't name keep 0, and ids it adds are counted too.
  for (const auto& [id, count] : response->IdToCount) idToCount[id] = count;
  IdToCount all = co_await CountShopItems(hasCategories, categoryId, std::move(idToCount));
  co_return Counts{.IdToCount = std::move(all)};
}

// Adds the articles on sale in open shops to the counts. The parent category, if any, gets the sum of all counts.
Task<MarketLotsRequester::IdToCount> MarketLotsRequester::CountShopItems(bool isCategory, UniqueId parentCategoryId,
                                                                         IdToCount idToCount) {
  const Items shops = co_await GetOpenShops();
  std::unordered_map<UniqueId, int32_t> offers;  // articles on sale, by template
  for (const ItemPtr& shop : shops)
    for (const items::Item& article : shop->Container()->GetItems(false))
      if (IsOnSale(article)) ++offers[article.TemplateId()];

  // A template with 5 lots and 2 articles on sale gets 7. A category with 10 lots whose two
  // templates have 2 and 1 articles gets 13; one without a mapping keeps its number. Templates
  // without an offer add 0, since operator[] creates a zero.
  for (auto& [id, count] : idToCount) {
    if (!isCategory) {
      count += offers[id];
    } else if (const std::vector<UniqueId>* templates = _categoryIdToItemTemplateIdsMapping.Find(id)) {
      for (const UniqueId& templateId : *templates) count += offers[templateId];
    }
  }
  if (!parentCategoryId.IsEmpty()) {
    // The sum goes into a local variable first, so the parent's new entry isn't counted in it.
    int32_t sum = 0;
    for (const auto& [id, count] : idToCount) sum += count;
    idToCount[parentCategoryId] = sum;
  }
  // Stored with the articles included, the parent's sum too, which is what the callers of
  // FindCount rely on.
  for (const auto& [id, count] : idToCount) _categoriesCountCache[id] = {core::DateTimeUtils::UtcNow(), count};
  co_return idToCount;
}

}  // namespace meta::market
