/*
 * Sells products that cost no money: free ones and those paid by watching a video. Loading creates
 * an item for each fitting product template and keeps those that the meta services still allow.
 * Redeeming reports the purchase to the same services, hands the granted operation to the items
 * processor and takes the product off the list. Both kinds share this path and differ in their
 * payment types, their analytics and the video that has to be shown first. The product list, the
 * account and the processor can change during a wait, so the coroutines look at them again
 * afterwards.
 */
#include "battle/client/payments/PurchaseSource.h"

#include <algorithm>

#include "battle/client/payments/AdsManager.h"
#include "battle/client/services/AnalyticManager.h"
#include "engine/log/Log.h"
#include "items/model/ItemTemplatesRepository.h"
#include "items/model/Requirement.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "meta/account/AccountContext.h"
#include "meta/api/ServiceSenders.h"
#include "meta/purchases/PurchaseChainFilter.h"
#include "meta/purchases/PurchaseItemsOperation.h"
#include "net/account/AccountManager.h"
#include "net/rpc/RpcConnectionId.h"

namespace battle {

using engine::Task;
using meta::InAppPurchaseComponent;

namespace {

const engine::Logger kFreeLog = engine::Logger::Get("FreePurchaseManager");
const engine::Logger kAdLog = engine::Logger::Get("RewardedAdManager");

}  // namespace

void PurchaseSource::InitializeFrom(items::IItemsOperationProcessor* itemsOperationProcessor) {
  // The products loaded so far belong to the earlier state, so the next GetProducts has to load
  // again. A null processor is accepted; ReportPurchase then asks for a new login.
  ResetStore();
  _itemsOperationProcessor = itemsOperationProcessor;
}

bool PurchaseSource::AlreadyBought(const std::string& sku) const {
  // Looks only at the products loaded at the moment, so the answer is false for a sku that isn't
  // among them.
  return std::ranges::any_of(_products, [&](const items::ItemPtr& product) {
    const auto& purchase = *product->GetComponent<InAppPurchaseComponent>();
    return purchase.Sku() == sku && purchase.State == meta::InAppPurchaseState::Purchased;
  });
}

// Tells the meta services about a payment and applies what they grant. An error or an answer of
// another kind gives a default result and doesn't call onGranted. The parameters are taken by
// value, because they have to outlive the caller's statement while the coroutine waits.
Task<PurchaseSource::PurchaseResult> PurchaseSource::ReportPurchase(meta::PaymentServiceType serviceType,
                                                                    std::string sku, std::string token,
                                                                    std::function<void()> onGranted) {
  meta::ProductPurchasePaidApi::Request request;
  request.ServiceType = serviceType;
  request.Sku = sku;
  request.Token = std::move(token);
  const Task<meta::ProductPurchasePaidApi::Response> report = _metaServiceSender.Send(std::move(request));
  // Requested after the report is sent but before its answer is awaited, so it doesn't wait for
  // the outcome.
  if (_itemsOperationProcessor) _accountManager.RefreshInventoryPages();
  const meta::ProductPurchasePaidApi::Response response = co_await report;
  if (response.ErrorInfo) {
    _logger.Error("Failed to process ProductPurchasePaid (sku={sku};ErrorInfo={ErrorInfo})", sku,
                  response.ErrorInfo->ToString());
    co_return PurchaseResult();
  }
  // Null both for a missing operation and for one of another type. On success it points into
  // response, which lives until the coroutine ends.
  const auto* granted = engine::As<meta::PurchaseAcknowledgedOperation>(response.ResultOperation.get());
  if (!granted) {
    _logger.Error("No success result (sku={sku})", sku);
    co_return PurchaseResult();
  }
  PurchaseResult result{MakePurchaseResultType::NoError, granted->TrackingId};
  // Called for each grant, even when the processor below is missing.
  onGranted();
  // Read again after the wait, since InitializeFrom may have replaced it. Without a processor the
  // grant can't be applied here, so the result asks for a new login but keeps the tracking id.
  if (_itemsOperationProcessor) {
    _itemsOperationProcessor->ReceiveOperation(response.ResultOperation, net::RpcConnectionId::Empty());
  } else {
    _logger.Error("No item operation processor (sku={sku})", sku);
    result.Type = MakePurchaseResultType::ReloginRequired;
  }
  co_return result;
}

// --- UnpaidPurchaseManager

void UnpaidPurchaseManager::GetProducts(ProductsCallback callback) {
  // A loaded list is reused. An empty one counts as not loaded, so a player who has taken
  // everything causes a new query with each call.
  if (!_products.empty()) return callback(InitializationResult::Success, _products);
  meta::AccountContext* accountContext = _accountManager.GetAccountContext();
  if (!accountContext) return callback(InitializationResult::Failed, _products);
  LoadProducts(*accountContext, std::move(callback));
}

// Turns templates into items, keeping only this manager's payment type and met unlock
// requirements. A template for which no item could be created is left out.
std::vector<items::ItemPtr> UnpaidPurchaseManager::CreateProducts(meta::AccountContext& accountContext) const {
  const meta::AccountContext::UnlockItems accountItems = accountContext.GetAccountItemsForUnlockRequirementsCheck();
  std::vector<items::ItemPtr> products;
  for (const items::Item* product : meta::GetProductTemplates(_itemTemplatesRepository)) {
    const auto& purchase = *product->GetComponent<InAppPurchaseComponent>();
    if (purchase.PaymentType() != _paymentType) continue;
    if (!items::IsMet(purchase.UnlockRequirement(), accountItems.Items)) continue;
    items::ItemPtr item = accountContext.ItemsManager().CreateWithoutRegistration(product->Id());
    if (item) products.push_back(std::move(item));
  }
  return products;
}

Task<> UnpaidPurchaseManager::LoadProducts(meta::AccountContext& accountContext, ProductsCallback callback) {
  // Copied because the context may be gone after a wait; the code below the first co_await doesn't
  // use accountContext any more.
  const core::UniqueId accountId = accountContext.GetAccountId();
  // Only the meta services know which products the player has taken already.
  const std::vector<items::ItemPtr> products = CreateProducts(accountContext);
  // All questions are sent before the first answer is awaited, so the waits overlap instead of
  // adding up.
  std::vector<Task<meta::CanPurchaseProductApi::Response>> questions;
  for (const items::ItemPtr& product : products) {
    meta::CanPurchaseProductApi::Request request;
    request.ServiceType = _serviceType;
    request.Sku = product->GetComponent<InAppPurchaseComponent>()->Sku();
    questions.push_back(_metaServiceSender.Send(std::move(request)));
  }
  std::vector<items::ItemPtr> left;
  bool hasFailed = false;
  for (size_t i = 0; i < products.size(); ++i) {
    // questions[i] belongs to products[i], since both are in the same order; the products that
    // remain keep that order too.
    const meta::CanPurchaseProductApi::Response answer = co_await questions[i];
    // One error fails the whole load: with five products and one ErrorInfo, the four good answers
    // are discarded and _products stays as it was.
    hasFailed |= answer.ErrorInfo.has_value();
    if (answer.Success) left.push_back(products[i]);
  }
  // The player may have logged out or changed accounts during the waits, and the answers are valid
  // only for the account that asked.
  const meta::AccountContext* present = _accountManager.GetAccountContext();
  if (hasFailed || !present || present->GetAccountId() != accountId)
    co_return callback(InitializationResult::Failed, _products);
  _products = std::move(left);
  callback(InitializationResult::Success, _products);
}

Task<> UnpaidPurchaseManager::Redeem(std::string sku, PurchaseCallback callback) {
  std::function<void()> onGranted = [this, sku] { OnRedeemed(sku); };
  // There is no receipt for an unpaid product, so a new unique id serves as the token.
  const Task<PurchaseResult> report =
      ReportPurchase(_serviceType, sku, core::UniqueId::New().ToString(), std::move(onGranted));
  const PurchaseResult result = co_await report;
  // A product that was just taken is no longer offered. It is removed before the callback runs, so
  // a GetProducts call from there already sees the shorter list.
  if (result.Type == MakePurchaseResultType::NoError)
    std::erase_if(_products, [&](const items::ItemPtr& product) {
      return product->GetComponent<InAppPurchaseComponent>()->Sku() == sku;
    });
  callback(result.Type, result.TrackingId, _paymentType);
}

FreePurchaseManager::FreePurchaseManager(const items::IItemTemplatesRepository& itemTemplatesRepository,
                                         meta::IMetaServiceSender& metaServiceSender, AnalyticManager& analyticManager,
                                         net::AccountManager& accountManager)
    : UnpaidPurchaseManager(kFreeLog, meta::PaymentType::Free, meta::PaymentServiceType::Free, itemTemplatesRepository,
                            metaServiceSender, accountManager),
      _analyticManager(analyticManager) {}

bool FreePurchaseManager::MakePurchase(const std::string& sku, PurchaseCallback callback) {
  // The task isn't kept: the outcome, including a failure, reaches the caller through the
  // callback, and true only says that the attempt has begun.
  Redeem(sku, std::move(callback));
  return true;
}

// Runs as the onGranted step of ReportPurchase, before the items processor receives the operation.
void FreePurchaseManager::OnRedeemed(const std::string& sku) {
  _analyticManager.ObtainedForFree(sku);
}

// --- RewardedAdManager

RewardedAdManager::RewardedAdManager(const items::IItemTemplatesRepository& itemTemplatesRepository,
                                     meta::IMetaServiceSender& metaServiceSender, AnalyticManager& analyticManager,
                                     net::AccountManager& accountManager, IAdsManager& adsManager)
    : UnpaidPurchaseManager(kAdLog, meta::PaymentType::RewardedAd, meta::PaymentServiceType::RewardedAd,
                            itemTemplatesRepository, metaServiceSender, accountManager),
      _analyticManager(analyticManager),
      _adsManager(adsManager) {}

bool RewardedAdManager::HasAccessToBuy(const std::string&) const {
  // The same for every sku, because the condition is a ready video and not the product.
  return _adsManager.IsReady();
}

void RewardedAdManager::GetProducts(ProductsCallback callback) {
  if (_adsManager.IsReady()) return UnpaidPurchaseManager::GetProducts(std::move(callback));
  // Without a video there is nothing to offer. The reset makes a later call, once a video is
  // ready, ask the meta services again.
  ResetStore();
  callback(InitializationResult::PurchasingUnavailable, _products);
}

bool RewardedAdManager::MakePurchase(const std::string& sku, PurchaseCallback callback) {
  WatchAndRedeem(sku, std::move(callback));
  return true;
}

Task<> RewardedAdManager::WatchAndRedeem(std::string sku, PurchaseCallback callback) {
  engine::TaskSource<items::ErrorCodes> shown;
  // Taken before ShowAd, which may call back at once, for instance when another ad is in progress;
  // the answer is then already waiting for the co_await.
  const Task<items::ErrorCodes> waiting = shown.GetTask();
  _adsManager.ShowAd(sku, [shown](items::ErrorCodes errorCode) mutable { shown.TrySet(errorCode); });
  const items::ErrorCodes errorCode = co_await waiting;
  // Nothing is reported to the meta services unless the video was shown, so the product stays
  // available.
  if (errorCode != items::ErrorCodes::None)
    co_return callback(MakePurchaseResultType::UnknownError, core::UniqueId::Empty, _paymentType);
  // From here on a watched video is handled like a free product, and Redeem takes over the duty to
  // call back.
  co_await Redeem(std::move(sku), std::move(callback));
}

void RewardedAdManager::OnRedeemed(const std::string& sku) {
  _analyticManager.RewardedAdWatched(sku);
}

}  // namespace battle
