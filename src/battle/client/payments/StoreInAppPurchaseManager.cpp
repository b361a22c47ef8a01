/*
 * Turns product ids from the meta services into items, lets the store listener supply prices and
 * states, and hands the list to the caller. A purchase asks the meta services for permission,
 * shows the store's window and, when a receipt comes, reports the payment so that the items are
 * granted. `_detailedStoreListener` doubles as the sign that products are loaded, so MakePurchase
 * is refused until GetProducts has created it. A granted purchase drops the listener, and the next
 * GetProducts loads the list again. `_makePurchaseCallback` marks the purchase in progress.
 */
#include "battle/client/payments/StoreInAppPurchaseManager.h"

#include <unordered_set>

#include "battle/client/services/AnalyticManager.h"
#include "engine/log/Log.h"
#include "meta/account/Account.h"
#include "meta/api/ServiceSenders.h"
#include "net/account/AccountManager.h"

namespace battle {

using engine::Task;
using items::ItemPtr;
using meta::InAppPurchaseComponent;
using meta::InAppPurchaseState;

namespace {

const engine::Logger kLog = engine::Logger::Get("StoreInAppPurchaseManager");

// A receipt makes a product Purchased unless it is a consumable. A consumable with a receipt goes
// by `canBeBought`, so it can be bought again.
InAppPurchaseState StateOf(const engine::StoreOffer& offer, const InAppPurchaseComponent& purchase) {
  if (offer.hasReceipt && purchase.Type() != meta::StoreProductType::Consumable) return InAppPurchaseState::Purchased;
  return offer.canBeBought ? InAppPurchaseState::Available : InAppPurchaseState::Unavailable;
}

}  // namespace

// `_itemsManager` takes `_idProvider`, so the header has to declare `_idProvider` first: members
// are initialized in the order of declaration.
StoreInAppPurchaseManager::StoreInAppPurchaseManager(const items::IItemTemplatesRepository& itemTemplatesRepository,
                                                     meta::IMetaServiceSender& metaServiceSender,
                                                     AnalyticManager& analyticManager,
                                                     net::AccountManager& accountManager, engine::IStore& store)
    : PurchaseSource(kLog, metaServiceSender, accountManager),
      _analyticManager(analyticManager),
      _itemTemplatesRepository(itemTemplatesRepository),
      _itemsManager(itemTemplatesRepository, _idProvider, false),
      _store(store),
      _listenerFactory(store) {}

StoreInAppPurchaseManager::AccessType StoreInAppPurchaseManager::GetAccessType() const {
  if (_serviceType == meta::PaymentServiceType::None) return AccessType::None;
  const meta::Account* account = _accountManager.GetAccount();
  // Without an account, or without an external login, the result is View: GetProducts still lists
  // the products, but MakePurchase returns false.
  const bool isKnown = account && account->ExternalLoginProvider != core::ExternalLoginProvider::None;
  return isKnown ? AccessType::ViewAndPurchase : AccessType::View;
}

bool StoreInAppPurchaseManager::HasAccessToBuy(const std::string&) const {
  return GetAccessType() == AccessType::ViewAndPurchase;
}

void StoreInAppPurchaseManager::ResetStore() {
  _detailedStoreListener.reset();
  _makePurchaseCallback = nullptr;
}

// --- Products

void StoreInAppPurchaseManager::GetProducts(ProductsCallback callback) {
  if (GetAccessType() == AccessType::None) return callback(InitializationResult::Empty, {});
  // The loaded list is reused while the listener exists. ResetStore, a failed initialization and a
  // granted purchase clear the listener, which leads to a new load.
  if (_detailedStoreListener) return callback(InitializationResult::Success, _products);
  LoadProducts(std::move(callback));
}

Task<> StoreInAppPurchaseManager::LoadProducts(ProductsCallback callback) {
  meta::GetProductsApi::Request request;
  request.ServiceType = _serviceType;
  const meta::GetProductsApi::Response response = co_await _metaServiceSender.Send(std::move(request));
  CreateProducts(response.Products);
  // The listener stays null after an error, so the next GetProducts sends the request again.
  if (response.ErrorInfo) co_return callback(InitializationResult::Failed, _products);
  _detailedStoreListener = _listenerFactory.Create(
      _products, [this, callback](InitializationResult result) { OnStoreInitialized(result, callback); },
      [this](std::optional<engine::PurchaseFailure> failureReason, const std::string& sku, const std::string& receipt) {
        OnReceiptReceived(failureReason, sku, receipt);
      });
}

// Bad ids are logged and skipped, so one wrong entry doesn't hide the others. Each product that is
// kept has an InAppPurchaseComponent, and UpdateProducts relies on this when it dereferences the
// component unchecked.
void StoreInAppPurchaseManager::CreateProducts(const std::vector<core::UniqueId>& productIds) {
  _products.clear();
  std::vector<const items::Item*> templates;
  for (const core::UniqueId& productTemplateId : productIds) {
    const items::Item* productTemplate = _itemTemplatesRepository.TryGetData(productTemplateId);
    if (!productTemplate) {
      kLog.Error("Can't find product template (productTemplateId={productTemplateId})", productTemplateId);
      continue;
    }
    ItemPtr product = _itemsManager.CreateWithoutRegistration(productTemplateId);
    if (!product) {
      kLog.Error("Can't create product by template (productTemplateId={productTemplateId})", productTemplateId);
    } else if (!product->HasComponent<InAppPurchaseComponent>()) {
      kLog.Error("Product template without IAP component (productTemplateId={productTemplateId})", productTemplateId);
    } else {
      _products.push_back(std::move(product));
      templates.push_back(productTemplate);
    }
  }
  // Built from the accepted templates alone, and before the listener is created, because
  // UpdateProducts queries the filter.
  _purchaseChainFilter.BuildFromTemplates(templates);
}

void StoreInAppPurchaseManager::OnStoreInitialized(InitializationResult result, const ProductsCallback& callback) {
  if (result == InitializationResult::Success) {
    UpdateProducts();
  } else {
    _detailedStoreListener.reset();  // so that the next GetProducts tries again
  }
  callback(result, _products);
}

// Works in two passes. The first copies prices and states from the store and collects the
// purchased SKUs; the second marks products whose chain counts as purchased. One pass wouldn't do,
// as a chain may depend on a product that comes later in the list.
void StoreInAppPurchaseManager::UpdateProducts() {
  std::unordered_set<std::string> purchased;
  for (const ItemPtr& product : _products) {
    auto& purchase = *product->GetComponent<InAppPurchaseComponent>();
    const std::optional<engine::StoreOffer> offer = _detailedStoreListener->GetProduct(purchase.Sku());
    // A product that the store doesn't know keeps its price and state, but the second pass can
    // still mark it as Purchased.
    if (!offer) continue;
    purchase.LocalizedPriceString = offer->priceText;
    purchase.State = StateOf(*offer, purchase);
    if (purchase.State == InAppPurchaseState::Purchased) purchased.insert(purchase.Sku());
    if (purchase.IsOffer()) purchase.BasePurchaseLocalizedPriceString = FindBasePrice(purchase);
  }
  const auto isPurchased = [&](const std::string& sku) { return purchased.contains(sku); };
  for (const ItemPtr& product : _products) {
    auto& purchase = *product->GetComponent<InAppPurchaseComponent>();
    if (_purchaseChainFilter.IsInPurchasedChain(purchase.Sku(), isPurchased))
      purchase.State = InAppPurchaseState::Purchased;
  }
}

// Goes from the offer to its base template, then by that template's SKU to the store's price. The
// base needn't be in `_products`. If any step finds nothing, the price is empty.
std::string StoreInAppPurchaseManager::FindBasePrice(const InAppPurchaseComponent& offer) const {
  const items::Item* base = _itemTemplatesRepository.TryGetData(offer.BaseInAppPurchaseId());
  const auto* purchase = base ? base->GetComponent<InAppPurchaseComponent>() : nullptr;
  const auto baseOffer = purchase ? _detailedStoreListener->GetProduct(purchase->Sku()) : std::nullopt;
  return baseOffer ? baseOffer->priceText : std::string();
}

// --- Purchases

bool StoreInAppPurchaseManager::MakePurchase(const std::string& sku, PurchaseCallback callback) {
  // After false the callback is neither kept nor called. After true it waits in
  // `_makePurchaseCallback`, which also blocks a second purchase.
  if (!HasAccessToBuy(sku) || !_detailedStoreListener || _makePurchaseCallback) return false;
  _analyticManager.InAppPurchaseClicked(sku);
  _makePurchaseCallback = std::move(callback);
  BeginPurchase(sku);
  return true;
}

// Takes the SKU by value, because the coroutine goes on after MakePurchase has returned. Every
// failure ends in UnknownError, which frees the place for another purchase.
Task<> StoreInAppPurchaseManager::BeginPurchase(std::string sku) {
  meta::CanPurchaseProductApi::Request request;
  request.ServiceType = _serviceType;
  request.Sku = sku;
  const meta::CanPurchaseProductApi::Response response = co_await _metaServiceSender.Send(std::move(request));
  if (!response.Success) {
    kLog.Error("Can't purchase this product (sku={sku};error=({error}))", sku,
               response.ErrorInfo ? response.ErrorInfo->ToString() : std::string());
  } else if (!_detailedStoreListener) {
    kLog.Error("No store");
  } else if (_detailedStoreListener->ShowPurchaseWindow(sku)) {
    // The purchase stays in progress while the window is open; OnReceiptReceived continues it.
    co_return;
  } else {
    kLog.Error("Can't show purchase window, probably store isn't initialized");
  }
  ReportResult(MakePurchaseResultType::UnknownError);
}

// Doesn't check for a purchase in progress: a receipt that comes after ResetStore is still
// reported to the meta services. A cancelled purchase gives NoError with an empty tracking id.
void StoreInAppPurchaseManager::OnReceiptReceived(std::optional<engine::PurchaseFailure> failureReason,
                                                  const std::string& sku, const std::string& receipt) {
  if (!failureReason) {
    FinishPurchase(sku, receipt);
  } else if (*failureReason == engine::PurchaseFailure::CancelledByPlayer) {
    ReportResult(MakePurchaseResultType::NoError);
  } else {
    ReportResult(MakePurchaseResultType::UnknownError);
  }
}

Task<> StoreInAppPurchaseManager::FinishPurchase(std::string sku, std::string receipt) {
  std::function<void()> onGranted = [this, sku] {
    // Has to be read before the listener is reset below. If ResetStore ran meanwhile, the
    // analytics get the price "0" and no currency.
    const std::optional<engine::StoreOffer> offer =
        _detailedStoreListener ? _detailedStoreListener->GetProduct(sku) : std::nullopt;
    _analyticManager.InAppPurchased(sku, offer ? offer->price : "0", offer ? offer->currency : "", 1);
    // Confirmed from `onGranted` and not on receipt, so a payment that the meta services haven't
    // granted stays unconfirmed in the store.
    _store.Confirm(sku);
    _detailedStoreListener.reset();
  };
  const Task<PurchaseResult> report = ReportPurchase(_serviceType, sku, std::move(receipt), std::move(onGranted));
  const PurchaseResult result = co_await report;
  ReportResult(result.Type, result.TrackingId);
}

// The member is emptied before the call, so the callback can start the next purchase itself. With
// no purchase in progress nothing is called.
void StoreInAppPurchaseManager::ReportResult(MakePurchaseResultType result, const core::UniqueId& trackingId) {
  if (const PurchaseCallback callback = std::exchange(_makePurchaseCallback, nullptr))
    callback(result, trackingId, meta::PaymentType::Store);
}

}  // namespace battle
