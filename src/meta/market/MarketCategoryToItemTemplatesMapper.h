#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "items/data/UnclassifiedGameParametersData.h"
#include "items/model/ItemTemplatesRepository.h"

namespace meta::market {

// Tells which templates belong to which category of the players' market. Categories are templates themselves, with a
// FleaMarketCategory; a category has either other categories inside or things.
class MarketCategoryToItemTemplatesMapper {
 public:
  using IdToIds = engine::OrderedMap<core::UniqueId, std::vector<core::UniqueId>>;
  struct Mapping {
    IdToIds CategoryIdToSubCategoryIds;   // only the categories directly inside
    IdToIds CategoryIdToItemTemplateIds;  // all templates inside, at any depth
  };

  MarketCategoryToItemTemplatesMapper(
      const items::IItemTemplatesRepository& itemTemplatesRepository,
      const items::IUnclassifiedGameParametersDataRepository& unclassifiedGameParametersDataRepository)
      : _itemTemplatesRepository(itemTemplatesRepository),
        _unclassifiedGameParametersDataRepository(unclassifiedGameParametersDataRepository) {}

  // Asks the filters of all categories about all templates: keep the result.
  Mapping GetCategoryIdToItemTemplateIdsMapping() const;

 private:
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  const items::IUnclassifiedGameParametersDataRepository& _unclassifiedGameParametersDataRepository;
};

}  // namespace meta::market
