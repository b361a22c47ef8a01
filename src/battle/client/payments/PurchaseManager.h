#pragma once

#include <string>
#include <vector>

#include "battle/client/payments/IInAppPurchaseManager.h"
#include "engine/base/OrderedMap.h"
#include "meta/payments/PaymentServices.h"

namespace battle {

// Combines several purchase managers. Each product is sold by the manager that has listed it.
class PurchaseManager final : public IInAppPurchaseManager {
 public:
  explicit PurchaseManager(std::vector<IInAppPurchaseManager*> managers) : _managers(std::move(managers)) {}

  void ResetStore() override;
  bool HasAccessToBuy(const std::string& sku) const override;
  // Calls back when all managers have answered. Free products come first, then those for advertisements.
  void GetProducts(ProductsCallback callback) override;
  bool MakePurchase(const std::string& sku, PurchaseCallback callback) override;
  bool AlreadyBought(const std::string& sku) const override;

 private:
  IInAppPurchaseManager* Find(const std::string& sku) const;

  const std::vector<IInAppPurchaseManager*> _managers;
  engine::OrderedMap<std::string, IInAppPurchaseManager*> _skuToManager;
};

// Accepts the purchase of a store product as payment.
class InAppPaymentService final : public meta::IPaymentService {
 public:
  explicit InAppPaymentService(IInAppPurchaseManager& inAppPurchaseManager)
      : _inAppPurchaseManager(inAppPurchaseManager) {}
  // The result contains the id of the purchase.
  void Pay(const core::UniqueId& id, const meta::IPrice& price,
           std::function<void(meta::PaymentResult)> resultCallback) override;
  items::ErrorCodes CanPay(const meta::IPrice& price) override;

 private:
  IInAppPurchaseManager& _inAppPurchaseManager;
};

}  // namespace battle
