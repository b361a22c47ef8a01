/*
 * Builds the tree of market categories breadth-first from the root, asking the filter of each
 * category it reaches about every template, and then gathers the things of whole branches upwards.
 * PrepareDataForMapper finds the direct links, Fill joins the lists from the leaves to the root,
 * and GetCategoryIdToItemTemplateIdsMapping runs them in that order. Nothing is kept between
 * calls.
 */
#include "meta/market/MarketCategoryToItemTemplatesMapper.h"

#include "items/components/EconomicComponents.h"

namespace meta::market {

using core::UniqueId;
using Mapper = MarketCategoryToItemTemplatesMapper;

namespace {

struct PreparedData {
  Mapper::IdToIds SubCategories;
  Mapper::IdToIds ItemTemplates;  // only templates directly in the category
};

// A category that fits into several parents belongs to the first of them.
PreparedData PrepareDataForMapper(const UniqueId& rootCategoryId, const items::IItemTemplatesRepository& templates) {
  PreparedData data;
  // The root is known from the start and a category is queued only when Add finds it new, so
  // filters that accept each other's categories can't cause an endless loop.
  engine::OrderedSet<UniqueId> known{rootCategoryId};
  std::vector<UniqueId> categories{rootCategoryId};
  for (size_t i = 0; i < categories.size(); ++i) {
    // A copy, because push_back below can move the vector's elements.
    const UniqueId categoryId = categories[i];
    const items::Item* category = templates.TryGetData(categoryId);
    const auto* component = category ? category->GetComponent<items::FleaMarketCategory>() : nullptr;
    if (!component || !component->ItemsFilter()) continue;
    for (const auto& itemTemplate : templates.GetAllData()) {
      if (!component->ItemsFilter()->IsCompatible(*itemTemplate)) continue;
      const UniqueId& templateId = itemTemplate->Id();
      if (!itemTemplate->HasComponent<items::FleaMarketCategory>()) {
        data.ItemTemplates[categoryId].push_back(templateId);
      } else if (known.Add(templateId)) {
        data.SubCategories[categoryId].push_back(templateId);
        categories.push_back(templateId);
      }
    }
  }
  return data;
}

void Fill(Mapper::IdToIds& result, const PreparedData& data, const UniqueId& categoryId) {
  if (const std::vector<UniqueId>* direct = data.ItemTemplates.Find(categoryId)) {
    result.Set(categoryId, *direct);
    return;
  }
  const std::vector<UniqueId>* subCategories = data.SubCategories.Find(categoryId);
  // A category with nothing inside gets no entry.
  if (!subCategories) return;
  std::vector<UniqueId> all;
  for (const UniqueId& subCategoryId : *subCategories) {
    Fill(result, data, subCategoryId);
    // Looked up after the recursive call and used at once, as the next Fill changes the result.
    // With t1 and t2 in one subcategory and t3 in the next, the parent gets t1, t2, t3.
    if (const std::vector<UniqueId>* inside = result.Find(subCategoryId))
      all.insert(all.end(), inside->begin(), inside->end());
  }
  result.Set(categoryId, std::move(all));
}

}  // namespace

Mapper::Mapping Mapper::GetCategoryIdToItemTemplateIdsMapping() const {
  const UniqueId& rootCategoryId = _unclassifiedGameParametersDataRepository.GetData().MarketCategories;
  PreparedData data = PrepareDataForMapper(rootCategoryId, _itemTemplatesRepository);
  Mapping mapping;
  Fill(mapping.CategoryIdToItemTemplateIds, data, rootCategoryId);
  // Moved only now, since Fill reads the subcategories.
  mapping.CategoryIdToSubCategoryIds = std::move(data.SubCategories);
  return mapping;
}

}  // namespace meta::market
