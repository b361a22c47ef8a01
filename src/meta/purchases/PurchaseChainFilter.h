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

// A product that can be bought once may have offers with other prices. The product and its offers are a chain: a player
// who has bought one of them no longer sees the others.
class PurchaseChainFilter {
 public:
  using IsPurchased = std::function<bool(const std::string& sku)>;

  // Replaces the chains. Ignores templates that are no products.
  void BuildFromTemplates(const std::vector<const items::Item*>& inAppPurchaseTemplates);

  // For each chain from which the player has bought something, removes the products that weren't bought.
  void FilterPurchaseChains(std::vector<core::UniqueId>& candidateProducts, const IsPurchased& isPurchased) const;
  // Whether any product of the chain was bought. False for products without a chain.
  bool IsInPurchasedChain(const std::string& sku, const IsPurchased& isPurchased) const;
  // Whether `exists` returns true for any product of the chain.
  bool HasAnyChainProduct(const core::UniqueId& productId,
                          const std::function<bool(const core::UniqueId&)>& exists) const;

 private:
  using ProductIdToSku = engine::OrderedMap<core::UniqueId, std::string>;

  const ProductIdToSku* FindChain(const core::UniqueId& productId) const;

  engine::OrderedMap<core::UniqueId, ProductIdToSku> _baseProductToChain;  // the chains contain the base product, too
  engine::OrderedMap<core::UniqueId, core::UniqueId> _productToBaseProduct;
  engine::OrderedMap<std::string, core::UniqueId> _skuToProductId;
};

// The client's PurchaseChainFilter, for screens. Built on first use, when the design data is loaded.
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
