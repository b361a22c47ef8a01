/*
 * Replaces the real store by one that keeps callbacks until a test calls Load or Finish, so
 * screens can be checked between a request and its answer.
 */
#pragma once

#include <vector>

#include "battle/client/payments/IInAppPurchaseManager.h"

namespace ui {

// A store with the test's products. Lists and purchases wait until the test finishes them.
struct TestStore final : battle::IInAppPurchaseManager {
  void ResetStore() override {}
  bool HasAccessToBuy(const std::string&) const override { return isLoaded; }
  void GetProducts(ProductsCallback callback) override { listRequests.push_back(std::move(callback)); }
  bool MakePurchase(const std::string&, PurchaseCallback callback) override {
    // A purchase that can't begin drops its callback, so the return value is its only answer.
    if (canBegin) purchases.push_back(std::move(callback));
    return canBegin;
  }
  bool AlreadyBought(const std::string&) const override { return false; }

  void Load() {
    isLoaded = true;
    // The list is emptied before the calls, so a callback that asks again waits for the next Load
    // and doesn't change the vector in this loop.
    for (const ProductsCallback& callback : std::exchange(listRequests, {}))
      callback(battle::InitializationResult::Success, products);
  }
  void Finish(battle::MakePurchaseResultType result, const core::UniqueId& trackingId = core::UniqueId::Empty) {
    for (const PurchaseCallback& callback : std::exchange(purchases, {}))
      callback(result, trackingId, meta::PaymentType::Free);
  }

  std::vector<items::ItemPtr> products;
  std::vector<ProductsCallback> listRequests;
  std::vector<PurchaseCallback> purchases;
  bool isLoaded = false;
  bool canBegin = true;
};

}  // namespace ui
