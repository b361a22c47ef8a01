/*
 * Opens the platform's store and passes on what it reports about purchases. Opening takes two
 * asynchronous steps, first the store's services and then the products, and ends with one call of
 * the initialization callback. Until that succeeds, purchases and product queries are turned down.
 * Afterwards a purchase is only started here; its outcome arrives as a store event and goes to the
 * receipt callback. The factory collects the products and creates the listener in the order that
 * its weak pointers need.
 */
#include "battle/client/payments/DetailedStoreListener.h"

#include <algorithm>

#include "engine/log/Log.h"

namespace battle {

using engine::PurchaseFailure;
using engine::StoreProduct;
using engine::StoreState;

static const engine::Logger kLog = engine::Logger::Get("DetailedStoreListener");
static const engine::Logger kFactoryLog = engine::Logger::Get("DetailedStoreListenerFactory");

DetailedStoreListener::DetailedStoreListener(engine::IStore& store, InitializationCallback initializationCallback,
                                             ReceiptReceivedCallback receiptReceivedCallback)
    : _store(store),
      _initializationCallback(std::move(initializationCallback)),
      _receiptReceivedCallback(std::move(receiptReceivedCallback)) {
  // No shared pointer owns the object during construction, so weak_from_this would be empty here
  // and the handlers capture this. Start does need it and has to be called after the object is in
  // a shared_ptr.
  _subscriptions.push_back(_store.Arrived.Subscribe(
      [this](const std::string& productId, const std::string& receipt) { OnArrived(productId, receipt); }));
  _subscriptions.push_back(
      _store.Failed.Subscribe([this](const std::string& productId, PurchaseFailure reason, const std::string& message) {
        OnFailed(productId, reason, message);
      }));
}

void DetailedStoreListener::Start(std::vector<StoreProduct> products) {
  // The weak pointer turns a late answer into a no-op when the listener has been released
  // meanwhile. The products travel in the callback, because they are needed only once the services
  // run.
  _store.StartServices("production",
                       [weak = weak_from_this(), products = std::move(products)](const std::string& error) {
                         if (const auto self = weak.lock()) self->OnServicesStarted(error, products);
                       });
}

void DetailedStoreListener::OnServicesStarted(const std::string& error, const std::vector<StoreProduct>& products) {
  // An empty error text means success.
  if (!error.empty()) {
    kFactoryLog.Error("Can't start the store's services (error={error})", error);
    return _initializationCallback(InitializationResult::Failed);
  }
  _store.Initialize(products, [weak = weak_from_this()](StoreState state, const std::string& message) {
    if (const auto self = weak.lock()) self->OnInitialized(state, message);
  });
}

void DetailedStoreListener::OnInitialized(StoreState state, const std::string& message) {
  // NoProducts and Failed differ only in their log lines; both leave the switch and are reported
  // as Failed below. The other two states return with their own results.
  switch (state) {
    case StoreState::Ready:
      kLog.Info("Initialized");
      // Set before the callback, so that the callback can already query products or start a
      // purchase.
      _isInitialized = true;
      return _initializationCallback(InitializationResult::Success);
    case StoreState::PurchasingUnavailable:
      kLog.Warn("Purchasing unavailable (message={message})", message);
      return _initializationCallback(InitializationResult::PurchasingUnavailable);
    case StoreState::NoProducts:
      kLog.Warn("No products available (message={message})", message);
      break;
    case StoreState::Failed:
      kLog.Error("Initialization failed (error={error};message={message})", "Unknown", message);
      break;
  }
  _initializationCallback(InitializationResult::Failed);
}

// True means only that the store was asked to sell the product. Whether it was bought is known
// when OnArrived or OnFailed runs.
bool DetailedStoreListener::ShowPurchaseWindow(const std::string& productId) {
  if (_isInitialized) _store.Buy(productId);
  return _isInitialized;
}

std::optional<engine::StoreOffer> DetailedStoreListener::GetProduct(const std::string& productId) const {
  return _isInitialized ? _store.Offer(productId) : std::nullopt;
}

void DetailedStoreListener::OnArrived(const std::string& productId, const std::string& receipt) const {
  const auto self = shared_from_this();  // the callback may release this object
  // Without a receipt nothing proves the purchase, so it is passed on as a failure with the reason
  // Other.
  if (receipt.empty()) {
    kLog.Error("Purchase without receipt, unknown scenario (sku={sku})", productId);
    return _receiptReceivedCallback(PurchaseFailure::Other, productId, {});
  }
  _receiptReceivedCallback(std::nullopt, productId, receipt);
}

void DetailedStoreListener::OnFailed(const std::string& productId, PurchaseFailure reason,
                                     const std::string& message) const {
  // Keeps the object alive during the callback, as in OnArrived.
  const auto self = shared_from_this();
  // A cancellation is a normal outcome and is logged as information, not as an error. The callback
  // gets the reason in both cases.
  if (reason == PurchaseFailure::CancelledByPlayer) {
    kLog.Info("Purchase canceled by user (sku={sku};receipt={receipt};reason={reason};message={message})", productId,
              "", "UserCancelled", message);
  } else {
    kLog.Error("Purchase failed (sku={sku};receipt={receipt};reason={reason};message={message})", productId, "",
               "Unknown", message);
  }
  _receiptReceivedCallback(reason, productId, {});
}

std::shared_ptr<DetailedStoreListener> DetailedStoreListenerFactory::Create(
    const std::vector<items::ItemPtr>& products, DetailedStoreListener::InitializationCallback initializationCallback,
    DetailedStoreListener::ReceiptReceivedCallback receiptReceivedCallback) {
  // Each product needs an InAppPurchaseComponent, which is dereferenced unchecked. A sku that is
  // already known is skipped and keeps its first type: after a call with A and B, a call with B
  // and C opens the store with A, B and C.
  for (const items::ItemPtr& product : products) {
    const auto& purchase = *product->GetComponent<meta::InAppPurchaseComponent>();
    if (std::ranges::count(_builder, purchase.Sku(), &StoreProduct::id) == 0)
      _builder.push_back({purchase.Sku(), purchase.Type() == meta::StoreProductType::Consumable});
  }
  auto listener = std::make_shared<DetailedStoreListener>(_store, std::move(initializationCallback),
                                                          std::move(receiptReceivedCallback));
  // The list is copied, so later calls don't change what this listener has asked for. If the store
  // answers at once, the initialization callback runs before the caller holds the listener.
  listener->Start(_builder);
  return listener;
}

}  // namespace battle
