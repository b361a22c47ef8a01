#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "items/model/ItemTemplatesRepository.h"

namespace meta {

// The templates of all products, in the order of the repository.
std::vector<const items::Item*> GetProductTemplates(const items::IItemTemplatesRepository& itemTemplatesRepository);

// Of a product that is sold once, there may be offers at other prices. Together they are a chain: who has bought one of
// them isn't offered the others any more.
class PurchaseChainFilter {
 public:
  using IsPurchased = std::function<bool(const std::string& sku)>;

  // Replaces what it knew. Templates that are no product are passed over.
  void BuildFromTemplates(const std::vector<const items::Item*>& inAppPurchaseTemplates);

  // Leaves of each chain that the player has bought into only what he has bought.
  void FilterPurchaseChains(std::vector<core::UniqueId>& candidateProducts, const IsPurchased& isPurchased) const;
  // Whether anything of the product's chain was bought. False for those without a chain.
  bool IsInPurchasedChain(const std::string& sku, const IsPurchased& isPurchased) const;
  // The same question about any fact of the products.
  bool HasAnyChainProduct(const core::UniqueId& productId,
                          const std::function<bool(const core::UniqueId&)>& exists) const;

 private:
  using ProductIdToSku = engine::OrderedMap<core::UniqueId, std::string>;

  const ProductIdToSku* FindChain(const core::UniqueId& productId) const;

  engine::OrderedMap<core::UniqueId, ProductIdToSku> _baseProductToChain;  // which has the base, too
  engine::OrderedMap<core::UniqueId, core::UniqueId> _productToBaseProduct;
  engine::OrderedMap<std::string, core::UniqueId> _skuToProductId;
};

// The client's one, for its screens. It is built when it is asked for first: by then the design data is there.
class PurchaseChainFilterService {
 public:
  explicit PurchaseChainFilterService(const items::IItemTemplatesRepository& itemTemplatesRepository)
      : _itemTemplatesRepository(itemTemplatesRepository) {}
  const PurchaseChainFilter& BuildAndGetFilter();

 private:
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  PurchaseChainFilter _filter;
  bool _isInitialized = false;
};

}  // namespace meta
