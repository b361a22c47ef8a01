#pragma once

#include <memory>
#include <optional>
#include <string>

#include "battle/client/payments/DetailedStoreListener.h"
#include "battle/client/payments/PurchaseSource.h"
#include "items/model/SessionItemsManager.h"
#include "meta/purchases/PurchaseChainFilter.h"

namespace battle {

// Products of the platform's store. The meta services list them, say whether the player may buy one, and grant the
// items after the payment; the store has the prices. Only one purchase at a time.
class StoreInAppPurchaseManager final : public PurchaseSource {
 public:
  enum class AccessType : int32_t { None = 0, View = 1, ViewAndPurchase = 2 };

  StoreInAppPurchaseManager(const items::IItemTemplatesRepository& itemTemplatesRepository,
                            meta::IMetaServiceSender& metaServiceSender, AnalyticManager& analyticManager,
                            net::AccountManager& accountManager, engine::IStore& store);
  ~StoreInAppPurchaseManager() override { EndTasks(); }

  // Buying needs an account that is linked to a login outside the game.
  AccessType GetAccessType() const;
  // Also forgets a purchase in progress, without calling back. The player still gets the product after the payment.
  void ResetStore() override;
  bool HasAccessToBuy(const std::string& sku) const override;
  void GetProducts(ProductsCallback callback) override;
  bool MakePurchase(const std::string& sku, PurchaseCallback callback) override;

 private:
  engine::Task<> LoadProducts(ProductsCallback callback);
  void CreateProducts(const std::vector<core::UniqueId>& productIds);
  void OnStoreInitialized(InitializationResult result, const ProductsCallback& callback);
  void UpdateProducts();
  std::string FindBasePrice(const meta::InAppPurchaseComponent& offer) const;
  engine::Task<> BeginPurchase(std::string sku);
  void OnReceiptReceived(std::optional<engine::PurchaseFailure> failureReason, const std::string& sku,
                         const std::string& receipt);
  engine::Task<> FinishPurchase(std::string sku, std::string receipt);
  void ReportResult(MakePurchaseResultType result, const core::UniqueId& trackingId = core::UniqueId::Empty);

  AnalyticManager& _analyticManager;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  items::IdProvider _idProvider;
  items::SessionItemsManager _itemsManager;
  meta::PurchaseChainFilter _purchaseChainFilter;
  const meta::PaymentServiceType _serviceType = meta::PaymentServiceType::GooglePlay;
  engine::IStore& _store;
  DetailedStoreListenerFactory _listenerFactory;
  std::shared_ptr<DetailedStoreListener> _detailedStoreListener;  // null until products are loaded
  PurchaseCallback _makePurchaseCallback;                         // empty while there is no purchase
};

}  // namespace battle
