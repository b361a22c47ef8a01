/*
 * Lets clients go through a purchase without a real store. The handler finds the caller's context,
 * adds delays and leaves the decisions to `_purchaseManager`, which works with one
 * OfflinePurchaseService for rewarded ads and one for free products. The services tell it which
 * products are on sale, what an account has bought and whether a token is new. Purchases are
 * recorded with the server, while accepted tokens are known only to the service that took them.
 */
#include "net/offline/handlers/OfflineInAppPurchaseHandler.h"

#include <unordered_set>

#include "engine/tasks/FrameWaits.h"
#include "meta/purchases/InAppPurchaseComponent.h"
#include "net/offline/OfflineAccount.h"

namespace net {

using engine::Task;
using meta::CanPurchaseProductApi;
using meta::GetProductsApi;
using meta::ProductPurchasePaidApi;

namespace {

// Delays in milliseconds, so that clients wait as they would for a real store.
constexpr double kProductsDelay = 1000;
constexpr double kPurchaseDelay = 2000;

// Sells the products of one payment type without money. Its tokens are plain numbers of purchases.
class OfflinePurchaseService final : public meta::IPurchaseService {
 public:
  OfflinePurchaseService(OfflineMetaServer& metaServer, meta::PaymentServiceType type, meta::PaymentType paymentType,
                         const items::IItemTemplatesRepository& itemTemplatesRepository)
      : _metaServer(metaServer),
        _type(type),
        _paymentType(paymentType),
        _itemTemplatesRepository(itemTemplatesRepository) {}

  meta::PaymentServiceType Type() const override { return _type; }
  Task<meta::SkuSet> GetActiveSkus() override {
    meta::SkuSet skus;
    for (const items::Item* product : meta::GetProductTemplates(_itemTemplatesRepository)) {
      // Relies on GetProductTemplates to return only items that have this component.
      const auto& purchase = *product->GetComponent<meta::InAppPurchaseComponent>();
      // A product has one payment type and the two services have different ones, so they never
      // offer the same product.
      if (purchase.PaymentType() == _paymentType) skus.insert(purchase.Sku());
    }
    co_return skus;
  }
  Task<meta::SkuSet> GetPurchasedSkus(core::UniqueId accountId) override {
    const std::vector<std::string>& skus = _metaServer.PurchasedSkus(accountId);
    // AddPurchasedSku appends at each purchase, so the list can name a product twice; the set
    // names it once.
    co_return meta::SkuSet(skus.begin(), skus.end());
  }
  void AddPurchasedSku(const core::UniqueId& accountId, const std::string& sku) override {
    _metaServer.PurchasedSkus(accountId).push_back(sku);
  }
  bool ShowsPurchased() const override { return false; }
  Task<bool> AcceptToken(core::UniqueId, std::string, std::string token) override {
    // insert reports false for a token that is already there, so a token pays only once: "7" is
    // accepted the first time and refused the second. An empty token is refused without being
    // stored.
    co_return !token.empty() && _acceptedTokens.insert(std::move(token)).second;
  }

 private:
  OfflineMetaServer& _metaServer;
  const meta::PaymentServiceType _type;
  const meta::PaymentType _paymentType;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  // Each service has its own set, so the same number can be used once for an ad and once for a
  // free product. It starts empty with a new service, which then accepts earlier numbers again.
  std::unordered_set<std::string> _acceptedTokens;
};

// Products of a payment type without a service here are on sale nowhere. The services are added
// one by one because an initializer list would have to copy the unique pointers.
std::vector<std::unique_ptr<meta::IPurchaseService>> MakeServices(
    OfflineMetaServer& metaServer, const items::IItemTemplatesRepository& itemTemplatesRepository) {
  std::vector<std::unique_ptr<meta::IPurchaseService>> services;
  services.push_back(std::make_unique<OfflinePurchaseService>(metaServer, meta::PaymentServiceType::RewardedAd,
                                                              meta::PaymentType::RewardedAd, itemTemplatesRepository));
  services.push_back(std::make_unique<OfflinePurchaseService>(metaServer, meta::PaymentServiceType::Free,
                                                              meta::PaymentType::Free, itemTemplatesRepository));
  return services;
}

}  // namespace

// The save callback and both services refer to the server, and the services also to the item
// templates, so these must outlive the handler. The callback captures the server and not `this`,
// as the handler is still being built.
OfflineInAppPurchaseHandler::OfflineInAppPurchaseHandler(OfflineMetaServer& metaServer,
                                                         meta::ItemOperationManager& itemOperationManager,
                                                         const items::IItemTemplatesRepository& itemTemplatesRepository)
    : _metaServer(metaServer),
      _purchaseManager(
          itemTemplatesRepository, itemOperationManager,
          [&metaServer](const core::UniqueId& accountId) { metaServer.RequestContextSave(accountId); },
          MakeServices(metaServer, itemTemplatesRepository)) {}

void OfflineInAppPurchaseHandler::RegisterHandlers(HandlerRegistration& registration) {
  registration.Add<meta::GetProductsApi::Request>(
      [this](const auto& request, const OfflineCaller& caller) { return GetProducts(request, caller.AccountId); });
  registration.Add<meta::CanPurchaseProductApi::Request>([this](const auto& request, const OfflineCaller& caller) {
    return CanPurchaseProduct(request, caller.AccountId);
  });
  registration.Add<meta::ProductPurchasePaidApi::Request>([this](const auto& request, const OfflineCaller& caller) {
    return ProductPurchasePaid(request, caller.AccountId);
  });
}

// The request and the id are copies, because the coroutine goes on after the callback that started
// it has returned.
Task<GetProductsApi::Response> OfflineInAppPurchaseHandler::GetProducts(GetProductsApi::Request request,
                                                                        core::UniqueId accountId) {
  GetProductsApi::Response response;
  if (const std::shared_ptr<meta::AccountContext> context = _metaServer.GetAccountContext(accountId)) {
    // Only callers with a context wait; the error for a missing one is returned at once. The
    // shared pointer keeps the context alive during the delay.
    co_await engine::Delay(kProductsDelay);
    response.Products = co_await _purchaseManager.GetProducts(context, request.ServiceType);
  } else {
    HandlerRegistration::SetError(response, "No context");
  }
  co_return response;
}

Task<CanPurchaseProductApi::Response> OfflineInAppPurchaseHandler::CanPurchaseProduct(
    CanPurchaseProductApi::Request request, core::UniqueId accountId) {
  CanPurchaseProductApi::Response response;
  if (const std::shared_ptr<meta::AccountContext> context = _metaServer.GetAccountContext(accountId)) {
    // The one request of the three without an added delay. A refusal is a normal answer, with
    // Success false, and an error is set only when the context is missing.
    response.Success = co_await _purchaseManager.CanPurchaseProduct(context, request.ServiceType, request.Sku);
  } else {
    HandlerRegistration::SetError(response, "No context");
  }
  co_return response;
}

Task<ProductPurchasePaidApi::Response> OfflineInAppPurchaseHandler::ProductPurchasePaid(
    ProductPurchasePaidApi::Request request, core::UniqueId accountId) {
  ProductPurchasePaidApi::Response response;
  if (const std::shared_ptr<meta::AccountContext> context = _metaServer.GetAccountContext(accountId)) {
    // The token is moved as this is its last use; the service type selects which service has to
    // accept it.
    response.ResultOperation = co_await _purchaseManager.ProductPurchasePaid(context, request.ServiceType, request.Sku,
                                                                             std::move(request.Token));
    // Comes after the purchase, so its effects are in place two seconds before the client gets the
    // answer.
    co_await engine::Delay(kPurchaseDelay);
  } else {
    HandlerRegistration::SetError(response, "No context");
  }
  co_return response;
}

}  // namespace net
