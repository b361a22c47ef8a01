/*
 * Builds the list of entries of a market category and fills a row for each with a name and a
 * number of offers. GetMarketEntries filters and sorts the content of the category's container.
 * The mapper writes the name at once, while the number comes later from a request. _requests ties
 * each request to its view, so that Clear can stop it.
 */
#include "ui/market/MarketCategories.h"

#include <algorithm>

#include "core/locale/LocalizationUtils.h"
#include "items/components/EconomicComponents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "items/resources/ShoppingUtils.h"

namespace ui {

using items::FleaMarketCategory;

// True for an entry with the same template as its parent. The parent is tested first because an
// entry may have none.
static bool StandsForWholeCategory(const items::Item& entry) {
  return entry.Parent() && entry.Parent()->TemplateId() == entry.TemplateId();
}

void MarketCategoryInfoMapper::InitializeFrom(const items::ItemPtr& entry, ItemViewData& view) {
  const auto* base = entry->GetComponent<items::BaseComponent>();
  const core::LocalizedReference& name =
      StandsForWholeCategory(*entry) || !base ? _allItemsName : base->LocalizedName();
  view.NameOverride.OnNext(core::LocalizationUtils::CreateLocalizedString(name));
  _requests[&view] = ShowLotsCount(entry->TemplateId(), &view);
}

void MarketCategoryInfoMapper::Clear(ItemViewData& view) {
  // The request holds a raw pointer to the view, so it stops before the reset; a late answer would
  // otherwise write the old entry's number into a reused row. Without a request, extract returns
  // an empty handle and nothing is stopped.
  if (const auto request = _requests.extract(&view)) request.mapped().Stop();
  view.QuantityOverride.OnNext(0);
  view.NameOverride.OnNext();
}

engine::Task<> MarketCategoryInfoMapper::ShowLotsCount(core::UniqueId templateId, ItemViewData* view) {
  const engine::Task<int32_t> request = _market.GetLotsCount(templateId);
  const int32_t count = co_await request;
  view->QuantityOverride.OnNext(count);
}

std::vector<items::ItemPtr> GetMarketEntries(const items::Item& category, const MarketManager::LotsCounts& lotsCounts,
                                             bool showAll) {
  // Subcategories and the entry for the whole category stay even with no offers; a thing needs a
  // count above 0.
  const auto isOffered = [&](const items::Item& entry) {
    const int32_t* count = lotsCounts.Find(entry.TemplateId());
    return showAll || entry.HasComponent<FleaMarketCategory>() || StandsForWholeCategory(entry) ||
           (count && *count > 0);
  };
  std::vector<items::ItemPtr> entries;
  for (items::Item& entry : category.Container()->GetItems(false))
    if (isOffered(entry)) entries.push_back(entry.shared_from_this());
  // An entry for all offers is pointless when nothing else is left to choose, so the list becomes
  // empty.
  if (!showAll && entries.size() == 1 && StandsForWholeCategory(*entries.front())) return {};

  // Categories come first, in their order, then items, the cheapest first.
  const auto place = [](const items::ItemPtr& entry) {
    const auto* subcategory = entry->GetComponent<FleaMarketCategory>();
    // The minus sign puts high orders first: order 5 gives (0, -5), which sorts before (0, -2) for
    // order 2.
    if (subcategory) return std::pair(0, -int64_t(subcategory->OrderInCategoryList()));
    const auto* price = entry->GetComponent<items::BasePriceComponent>();
    const bool isFree = !price || items::ShoppingUtils::IsZero(price->Price());
    // Only the first part of the price counts. A thing without a price gets (1, 0) and comes
    // before one that costs 100, (1, 100).
    return std::pair(1, isFree ? 0 : int64_t(price->Price().Items.front().Count));
  };
  std::ranges::stable_sort(entries, {}, place);
  return entries;
}

}  // namespace ui
