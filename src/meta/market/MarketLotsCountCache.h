#pragma once

#include <cstdint>
#include <vector>

#include "meta/market/MarketCategoryToItemTemplatesMapper.h"

namespace meta::market {

class ILots;

// Knows how many lots are on sale in each category of the players' market, so that questions about them cost nothing.
// The numbers are those of the last refresh, and 0 before the first one.
class MarketLotsCountCache {
 public:
  using Counts = engine::OrderedMap<core::UniqueId, int32_t>;

  explicit MarketLotsCountCache(MarketCategoryToItemTemplatesMapper mapper)
      : _marketCategoryToItemTemplatesMapper(mapper) {}

  // Finds out what belongs to which category, and counts for the first time.
  void Initialize(const ILots& lots);
  void UpdateLotsCountCache(const ILots& lots);

  int32_t GetLotsCountForItemTemplate(const core::UniqueId& itemTemplateId) const;
  int32_t GetLotsCountForCategory(const core::UniqueId& categoryId) const;
  // Both are empty for an unknown category. Counts of 0 are left out.
  const std::vector<core::UniqueId>& GetItemTemplatesForCategory(const core::UniqueId& categoryId) const;
  const Counts& GetLotsCountInsideCategory(const core::UniqueId& categoryId) const;

 private:
  const MarketCategoryToItemTemplatesMapper _marketCategoryToItemTemplatesMapper;
  MarketCategoryToItemTemplatesMapper::Mapping _mapping;
  std::vector<core::UniqueId> _marketItemTemplateIds;
  Counts _itemTemplateIdToLotsCountCache;
  Counts _categoryIdToLotsCountCache;
  engine::OrderedMap<core::UniqueId, Counts> _categoryIdToSubCategoryLotsCountCache;
};

}  // namespace meta::market
