#pragma once

#include <string>
#include <vector>

#include "battle/client/payments/IInAppPurchaseManager.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/model/ItemTemplatesRepository.h"
#include "meta/api/PurchaseApi.h"

namespace engine {
class Logger;
}
namespace items {
class IItemsOperationProcessor;
}
namespace meta {
class AccountContext;
class IMetaServiceSender;
}  // namespace meta
namespace net {
class AccountManager;
}

namespace battle {

class AnalyticManager;
class IAdsManager;

// The base of managers for one way to pay. Applies the items that the meta services grant, by the shelter's processor.
class PurchaseSource : public IInAppPurchaseManager, public engine::TaskOwner {
 public:
  // Call it when the player enters the shelter, and with null when the player leaves. Then products are loaded again.
  void InitializeFrom(items::IItemsOperationProcessor* itemsOperationProcessor);
  bool AlreadyBought(const std::string& sku) const override;

 protected:
  struct PurchaseResult {
    MakePurchaseResultType Type = MakePurchaseResultType::ContactSupport;
    core::UniqueId TrackingId;
  };

  PurchaseSource(const engine::Logger& logger, meta::IMetaServiceSender& metaServiceSender,
                 net::AccountManager& accountManager)
      : _logger(logger), _metaServiceSender(metaServiceSender), _accountManager(accountManager) {}

  // Tells the meta services that the product is paid, and applies the granted items. Calls `onGranted` before that.
  engine::Task<PurchaseResult> ReportPurchase(meta::PaymentServiceType serviceType, std::string sku, std::string token,
                                              std::function<void()> onGranted);

  const engine::Logger& _logger;
  meta::IMetaServiceSender& _metaServiceSender;
  net::AccountManager& _accountManager;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  std::vector<items::ItemPtr> _products;
};

// Products that cost no money. The list comes from design data, without products that can't be bought again.
class UnpaidPurchaseManager : public PurchaseSource {
 public:
  void ResetStore() override { _products.clear(); }
  void GetProducts(ProductsCallback callback) override;

 protected:
  UnpaidPurchaseManager(const engine::Logger& logger, meta::PaymentType paymentType,
                        meta::PaymentServiceType serviceType,
                        const items::IItemTemplatesRepository& itemTemplatesRepository,
                        meta::IMetaServiceSender& metaServiceSender, net::AccountManager& accountManager)
      : PurchaseSource(logger, metaServiceSender, accountManager),
        _paymentType(paymentType),
        _serviceType(serviceType),
        _itemTemplatesRepository(itemTemplatesRepository) {}

  engine::Task<> Redeem(std::string sku, PurchaseCallback callback);
  virtual void OnRedeemed(const std::string& sku) = 0;

  const meta::PaymentType _paymentType;

 private:
  // The products that the account can see.
  std::vector<items::ItemPtr> CreateProducts(meta::AccountContext& accountContext) const;
  engine::Task<> LoadProducts(meta::AccountContext& accountContext, ProductsCallback callback);

  const meta::PaymentServiceType _serviceType;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
};

class FreePurchaseManager final : public UnpaidPurchaseManager {
 public:
  FreePurchaseManager(const items::IItemTemplatesRepository& itemTemplatesRepository,
                      meta::IMetaServiceSender& metaServiceSender, AnalyticManager& analyticManager,
                      net::AccountManager& accountManager);
  ~FreePurchaseManager() override { EndTasks(); }

  bool HasAccessToBuy(const std::string&) const override { return true; }
  bool MakePurchase(const std::string& sku, PurchaseCallback callback) override;

 private:
  void OnRedeemed(const std::string& sku) override;

  AnalyticManager& _analyticManager;
};

// Products for watching an advertisement.
class RewardedAdManager final : public UnpaidPurchaseManager {
 public:
  RewardedAdManager(const items::IItemTemplatesRepository& itemTemplatesRepository,
                    meta::IMetaServiceSender& metaServiceSender, AnalyticManager& analyticManager,
                    net::AccountManager& accountManager, IAdsManager& adsManager);
  ~RewardedAdManager() override { EndTasks(); }

  bool HasAccessToBuy(const std::string& sku) const override;
  void GetProducts(ProductsCallback callback) override;
  bool MakePurchase(const std::string& sku, PurchaseCallback callback) override;

 private:
  engine::Task<> WatchAndRedeem(std::string sku, PurchaseCallback callback);
  void OnRedeemed(const std::string& sku) override;

  AnalyticManager& _analyticManager;
  IAdsManager& _adsManager;
};

}  // namespace battle
