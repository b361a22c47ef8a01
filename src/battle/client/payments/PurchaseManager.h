#pragma once

#include <string>
#include <vector>

#include "battle/client/payments/IInAppPurchaseManager.h"
#include "engine/base/OrderedMap.h"
#include "meta/payments/PaymentServices.h"

namespace battle {

// All ways to pay as one: who listed a product sells it.
class PurchaseManager final : public IInAppPurchaseManager {
 public:
  explicit PurchaseManager(std::vector<IInAppPurchaseManager*> managers) : _managers(std::move(managers)) {}

  void ResetStore() override;
  bool HasAccessToBuy(const std::string& sku) const override;
  // Comes when all of them have answered. Free products are first, then those for advertisements.
  void GetProducts(ProductsCallback callback) override;
  bool MakePurchase(const std::string& sku, PurchaseCallback callback) override;
  bool AlreadyBought(const std::string& sku) const override;

 private:
  IInAppPurchaseManager* Find(const std::string& sku) const;

  const std::vector<IInAppPurchaseManager*> _managers;
  engine::OrderedMap<std::string, IInAppPurchaseManager*> _skuToManager;
};

// Takes products of the store for the price.
class InAppPaymentService final : public meta::IPaymentService {
 public:
  explicit InAppPaymentService(IInAppPurchaseManager& inAppPurchaseManager)
      : _inAppPurchaseManager(inAppPurchaseManager) {}
  // The result has the id of the purchase.
  void Pay(const core::UniqueId& id, const meta::IPrice& price,
           std::function<void(meta::PaymentResult)> resultCallback) override;
  items::ErrorCodes CanPay(const meta::IPrice& price) override;

 private:
  IInAppPurchaseManager& _inAppPurchaseManager;
};

}  // namespace battle
