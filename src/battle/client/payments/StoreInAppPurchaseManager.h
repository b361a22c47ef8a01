#pragma once

#include <memory>
#include <optional>
#include <string>

#include "battle/client/payments/DetailedStoreListener.h"
#include "battle/client/payments/PurchaseSource.h"
#include "items/model/SessionItemsManager.h"
#include "meta/purchases/PurchaseChainFilter.h"

namespace battle {

// Products of the platform's store. The meta side says which there are and whether one may be bought, the store what it
// costs; who has paid gets it from the meta side. One purchase at a time.
class StoreInAppPurchaseManager final : public PurchaseSource {
 public:
  enum class AccessType : int32_t { None = 0, View = 1, ViewAndPurchase = 2 };

  StoreInAppPurchaseManager(const items::IItemTemplatesRepository& itemTemplatesRepository,
                            meta::IMetaServiceSender& metaServiceSender, AnalyticManager& analyticManager,
                            const net::AccountManager& accountManager, engine::IStore& store);
  ~StoreInAppPurchaseManager() override { EndTasks(); }

  // Buying takes an account that is known outside of the game.
  AccessType GetAccessType() const;
  // Also forgets a purchase in progress: nobody would hear how it ends. Who pays gets the product all the same.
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
  const net::AccountManager& _accountManager;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  items::IdProvider _idProvider;
  items::SessionItemsManager _itemsManager;
  meta::PurchaseChainFilter _purchaseChainFilter;
  const meta::PaymentServiceType _serviceType = meta::PaymentServiceType::GooglePlay;
  engine::IStore& _store;
  DetailedStoreListenerFactory _listenerFactory;
  std::shared_ptr<DetailedStoreListener> _detailedStoreListener;  // null until products are loaded
  PurchaseCallback _makePurchaseCallback;                         // empty without a purchase in progress
};

}  // namespace battle
