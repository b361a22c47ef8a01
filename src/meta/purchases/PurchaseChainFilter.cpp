/*
 * Groups non-consumable products with their offers and answers questions about such a group from
 * maps that lead from sku to product, from product to base product and from there to the chain.
 * BuildFromTemplates fills the maps and the queries only read them. What the player has bought is
 * not stored here but asked of the caller's callback. PurchaseChainFilterService fills its filter
 * on the first request.
 */
#include "meta/purchases/PurchaseChainFilter.h"

#include <algorithm>

#include "meta/purchases/InAppPurchaseComponent.h"

namespace meta {

using core::UniqueId;

std::vector<const items::Item*> GetProductTemplates(const items::IItemTemplatesRepository& itemTemplatesRepository) {
  std::vector<const items::Item*> products;
  for (const auto& itemTemplate : itemTemplatesRepository.GetAllData())
    if (itemTemplate->HasComponent<InAppPurchaseComponent>()) products.push_back(itemTemplate.get());
  return products;
}

void PurchaseChainFilter::BuildFromTemplates(const std::vector<const items::Item*>& inAppPurchaseTemplates) {
  _baseProductToChain.Clear();
  _productToBaseProduct.Clear();
  _skuToProductId.Clear();
  // Skus are recorded before the kind is tested, so consumables can be found by sku as well,
  // though they never get a chain.
  const auto visit = [&](bool offers, auto add) {
    for (const items::Item* product : inAppPurchaseTemplates) {
      const auto* purchase = product->GetComponent<InAppPurchaseComponent>();
      if (!purchase) continue;
      _skuToProductId.Set(purchase->Sku(), product->Id());
      if (purchase->IsOffer() == offers && purchase->Type() == StoreProductType::NonConsumable)
        add(product->Id(), *purchase);
    }
  };
  visit(false, [this](const UniqueId& id, const InAppPurchaseComponent& purchase) {
    _baseProductToChain.Set(id, {{id, purchase.Sku()}});
    _productToBaseProduct.Set(id, id);
  });
  // Offers come second because they join a chain that the first pass must have made. An offer
  // whose base product is missing or consumable finds no chain and stays outside.
  visit(true, [this](const UniqueId& id, const InAppPurchaseComponent& purchase) {
    ProductIdToSku* chain = _baseProductToChain.Find(purchase.BaseInAppPurchaseId());
    if (!chain) return;
    chain->Set(id, purchase.Sku());
    _productToBaseProduct.Set(id, purchase.BaseInAppPurchaseId());
  });
}

const PurchaseChainFilter::ProductIdToSku* PurchaseChainFilter::FindChain(const UniqueId& productId) const {
  // Products of one chain yield the same pointer, so FilterPurchaseChains can compare chains by
  // address.
  const UniqueId* baseProduct = _productToBaseProduct.Find(productId);
  return baseProduct ? _baseProductToChain.Find(*baseProduct) : nullptr;
}

void PurchaseChainFilter::FilterPurchaseChains(std::vector<UniqueId>& candidateProducts,
                                               const IsPurchased& isPurchased) const {
  const auto isBought = [&](const ProductIdToSku& chain, const UniqueId& productId) {
    const std::string* sku = chain.Find(productId);
    return sku && isPurchased(*sku);
  };
  // The predicate needs the whole list while erase_if shifts elements, hence the copy. With
  // candidates A, its offer A1 and an unrelated B, where A1 is bought, A goes and A1 and B stay.
  const std::vector<UniqueId> all = candidateProducts;
  std::erase_if(candidateProducts, [&](const UniqueId& candidate) {
    const ProductIdToSku* chain = FindChain(candidate);
    return chain && !isBought(*chain, candidate) && std::ranges::any_of(all, [&](const UniqueId& other) {
             return FindChain(other) == chain && isBought(*chain, other);
           });
  });
}

bool PurchaseChainFilter::IsInPurchasedChain(const std::string& sku, const IsPurchased& isPurchased) const {
  // An unknown sku has no id, and a consumable has an id but no chain. Both give false.
  const UniqueId* productId = _skuToProductId.Find(sku);
  const ProductIdToSku* chain = productId ? FindChain(*productId) : nullptr;
  return chain && std::ranges::any_of(*chain, [&](const auto& product) { return isPurchased(product.second); });
}

bool PurchaseChainFilter::HasAnyChainProduct(const UniqueId& productId,
                                             const std::function<bool(const UniqueId&)>& exists) const {
  const ProductIdToSku* chain = FindChain(productId);
  return chain && std::ranges::any_of(*chain, [&](const auto& product) { return exists(product.first); });
}

const PurchaseChainFilter& PurchaseChainFilterService::BuildAndGetFilter() {
  // Templates that change after the first call don't reach the filter.
  if (!_isInitialized) _filter.BuildFromTemplates(GetProductTemplates(_itemTemplatesRepository));
  _isInitialized = true;
  return _filter;
}

}  // namespace meta
