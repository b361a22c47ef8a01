/*
 * Counts the lots on sale per template, per category and per entry directly inside a category, and
 * answers from these stored numbers. Initialize has to come first: it fetches the mapping and the
 * list of templates that UpdateLotsCountCache needs for each refresh. A refresh queries the lots
 * once and sums up from the templates.
 */
#include "meta/market/MarketLotsCountCache.h"

#include "meta/market/MarketProvider.h"

namespace meta::market {

using core::UniqueId;
using Counts = MarketLotsCountCache::Counts;

static int32_t CountOf(const Counts& counts, const UniqueId& id) {
  const int32_t* count = counts.Find(id);
  return count ? *count : 0;
}

void MarketLotsCountCache::Initialize(const ILots& lots) {
  _mapping = _marketCategoryToItemTemplatesMapper.GetCategoryIdToItemTemplateIdsMapping();
  engine::OrderedSet<UniqueId> templates;
  for (const auto& [categoryId, templateIds] : _mapping.CategoryIdToItemTemplateIds)
    for (const UniqueId& templateId : templateIds) templates.Add(templateId);
  // Parents list the templates of their subcategories again; the set leaves each id once for the
  // query.
  _marketItemTemplateIds.assign(templates.begin(), templates.end());
  UpdateLotsCountCache(lots);
}

void MarketLotsCountCache::UpdateLotsCountCache(const ILots& lots) {
  // The new counts grow in local maps, so an exception from the query leaves the old numbers as
  // they were.
  Counts byTemplate;
  for (const ILots::IdAndCount& row : lots.GetLotsCountFromDatabase(_marketItemTemplateIds))
    if (row.Count > 0) byTemplate.Set(row.Id, row.Count);

  Counts byCategory;
  for (const auto& [categoryId, templateIds] : _mapping.CategoryIdToItemTemplateIds) {
    int32_t sum = 0;
    for (const UniqueId& templateId : templateIds) sum += CountOf(byTemplate, templateId);
    if (sum > 0) byCategory.Set(categoryId, sum);
  }

  _categoryIdToSubCategoryLotsCountCache.Clear();
  for (const auto& [categoryId, templateIds] : _mapping.CategoryIdToItemTemplateIds) {
    // Only categories with subcategories have an entry there; the others show their templates
    // instead. If B has 3 lots and C has none, their parent gets just B with 3.
    const std::vector<UniqueId>* subCategoryIds = _mapping.CategoryIdToSubCategoryIds.Find(categoryId);
    Counts inside;
    for (const UniqueId& id : subCategoryIds ? *subCategoryIds : templateIds)
      if (const int32_t count = CountOf(subCategoryIds ? byCategory : byTemplate, id)) inside.Set(id, count);
    if (!inside.IsEmpty()) _categoryIdToSubCategoryLotsCountCache.Set(categoryId, std::move(inside));
  }
  // Moved last, because the loop above reads both.
  _categoryIdToLotsCountCache = std::move(byCategory);
  _itemTemplateIdToLotsCountCache = std::move(byTemplate);
}

int32_t MarketLotsCountCache::GetLotsCountForItemTemplate(const UniqueId& itemTemplateId) const {
  return CountOf(_itemTemplateIdToLotsCountCache, itemTemplateId);
}

int32_t MarketLotsCountCache::GetLotsCountForCategory(const UniqueId& categoryId) const {
  return CountOf(_categoryIdToLotsCountCache, categoryId);
}

const std::vector<UniqueId>& MarketLotsCountCache::GetItemTemplatesForCategory(const UniqueId& categoryId) const {
  // The result is a reference, so an unknown category needs an object that outlives the call.
  static const std::vector<UniqueId> nothing;
  const std::vector<UniqueId>* templates = _mapping.CategoryIdToItemTemplateIds.Find(categoryId);
  return templates ? *templates : nothing;
}

// The reference leads into the cache, and the next refresh clears it: don't keep it.
const Counts& MarketLotsCountCache::GetLotsCountInsideCategory(const UniqueId& categoryId) const {
  static const Counts nothing;
  const Counts* counts = _categoryIdToSubCategoryLotsCountCache.Find(categoryId);
  return counts ? *counts : nothing;
}

}  // namespace meta::market
