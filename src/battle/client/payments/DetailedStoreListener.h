#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/client/payments/IInAppPurchaseManager.h"
#include "engine/services/Store.h"

namespace battle {

// Receives the messages of the platform's store about its products, as long as it lives.
class DetailedStoreListener : public std::enable_shared_from_this<DetailedStoreListener> {
 public:
  using InitializationCallback = std::function<void(InitializationResult)>;
  // Without a failure, the receipt is the proof of the purchase.
  using ReceiptReceivedCallback = std::function<void(std::optional<engine::PurchaseFailure> failureReason,
                                                     const std::string& productId, const std::string& receipt)>;

  DetailedStoreListener(engine::IStore& store, InitializationCallback initializationCallback,
                        ReceiptReceivedCallback receiptReceivedCallback);
  // Opens the store with these products.
  void Start(std::vector<engine::StoreProduct> products);

  bool ShowPurchaseWindow(const std::string& productId);  // false when the store isn't open
  // Nothing when the store doesn't know the product.
  std::optional<engine::StoreOffer> GetProduct(const std::string& productId) const;

 private:
  void OnServicesStarted(const std::string& error, const std::vector<engine::StoreProduct>& products);
  void OnInitialized(engine::StoreState state, const std::string& message);
  void OnArrived(const std::string& productId, const std::string& receipt) const;
  void OnFailed(const std::string& productId, engine::PurchaseFailure reason, const std::string& message) const;

  engine::IStore& _store;
  const InitializationCallback _initializationCallback;
  const ReceiptReceivedCallback _receiptReceivedCallback;
  bool _isInitialized = false;
  std::vector<engine::Subscription> _subscriptions;
};

// Opens the store for products. Remembers all products of earlier calls, since the store still sells them.
class DetailedStoreListenerFactory {
 public:
  explicit DetailedStoreListenerFactory(engine::IStore& store) : _store(store) {}
  std::shared_ptr<DetailedStoreListener> Create(const std::vector<items::ItemPtr>& products,
                                                DetailedStoreListener::InitializationCallback initializationCallback,
                                                DetailedStoreListener::ReceiptReceivedCallback receiptReceivedCallback);

 private:
  engine::IStore& _store;
  std::vector<engine::StoreProduct> _builder;
};

}  // namespace battle
