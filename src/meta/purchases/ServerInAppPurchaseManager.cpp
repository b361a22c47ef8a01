/*
 * Lists and grants products that are paid for through external payment services, one service for
 * each payment type. Templates say which products exist and what unlocks them, while the service
 * says which are on sale and which the account has bought. Listing joins these sources, and a
 * purchase passes the same checks before its token is accepted, its operation runs and the account
 * is saved. Template data is read on first use and then kept for the life of the manager.
 */
#include "meta/purchases/ServerInAppPurchaseManager.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "items/model/Requirement.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/operations/ItemOperationManager.h"
#include "meta/purchases/InAppPurchaseComponent.h"

namespace meta {

using core::UniqueId;
using engine::Task;

static const engine::Logger kLog = engine::Logger::Get("ServerInAppPurchaseManager");

ServerInAppPurchaseManager::ServerInAppPurchaseManager(const items::IItemTemplatesRepository& itemTemplatesRepository,
                                                       ItemOperationManager& itemOperationManager,
                                                       std::function<void(const UniqueId& accountId)> saveAccount,
                                                       std::vector<std::unique_ptr<IPurchaseService>> services)
    : _itemTemplatesRepository(itemTemplatesRepository),
      _itemOperationManager(itemOperationManager),
      _saveAccount(std::move(saveAccount)) {
  for (auto& service : services) {
    // Read before the call below: arguments are evaluated in no fixed order, so Type() next to the
    // move could meet an emptied pointer.
    const PaymentServiceType type = service->Type();
    if (!_typeToService.Add(type, std::move(service))) throw engine::Argument("two purchase services of one type");
  }
}

// Loads the list on the first call. Nothing resets it, so later changes in the repository go
// unseen, and pointers into it stay usable across a co_await. The items themselves aren't owned
// here and must outlive the manager.
const std::vector<const items::Item*>& ServerInAppPurchaseManager::GetTemplates() {
  if (!_templates) _templates = GetProductTemplates(_itemTemplatesRepository);
  return *_templates;
}

const PurchaseChainFilter& ServerInAppPurchaseManager::GetPurchaseChainFilter() {
  // Built in place from the cached templates, so it also stays as it was on first use.
  if (!_purchaseChainFilter) _purchaseChainFilter.emplace().BuildFromTemplates(GetTemplates());
  return *_purchaseChainFilter;
}

// Searches linearly; if two templates share a sku, the first one wins. The component is used
// without a null check, so GetTemplates() must hold only items that have one.
const InAppPurchaseComponent* ServerInAppPurchaseManager::GetDataFromTemplates(const std::string& sku) {
  for (const items::Item* product : GetTemplates())
    if (const auto* purchase = product->GetComponent<InAppPurchaseComponent>(); purchase->Sku() == sku) return purchase;
  return nullptr;
}

// The map keeps ownership. Callers get a plain pointer, or null when no service of this type was
// passed to the constructor.
IPurchaseService* ServerInAppPurchaseManager::GetService(PaymentServiceType serviceType) const {
  const auto* service = _typeToService.Find(serviceType);
  return service ? service->get() : nullptr;
}

bool ServerInAppPurchaseManager::InAppPurchaseUnavailable(const AccountContext& accountContext,
                                                          PaymentServiceType serviceType) {
  // For example, an account with no external login is turned away for GooglePlay but not for a
  // service of another type, and any linked login lifts the limit.
  return accountContext.Account().ExternalLoginProvider == core::ExternalLoginProvider::None &&
         (serviceType == PaymentServiceType::GooglePlay || serviceType == PaymentServiceType::AppleStore);
}

Task<std::vector<UniqueId>> ServerInAppPurchaseManager::GetProducts(AccountContextPtr accountContext,
                                                                    PaymentServiceType serviceType) {
  std::vector<UniqueId> products;
  // None is an ordinary request with an empty answer, so unlike an unregistered type it logs no
  // warning.
  if (serviceType == PaymentServiceType::None) co_return products;
  IPurchaseService* service = GetService(serviceType);
  if (!service) {
    kLog.Warn("No service for get-products (serviceType={serviceType})", serviceType);
    co_return products;
  }
  const SkuSet sold = co_await service->GetActiveSkus();
  const SkuSet purchased = co_await service->GetPurchasedSkus(accountContext->GetAccountId());
  // Taken once, after both waits, so that one set of items decides for all products below.
  const AccountContext::UnlockItems accountItems = accountContext->GetAccountItemsForUnlockRequirementsCheck();
  for (const items::Item* product : GetTemplates()) {
    const auto& purchase = *product->GetComponent<InAppPurchaseComponent>();
    if (!sold.contains(purchase.Sku())) continue;
    const bool isBought = purchased.contains(purchase.Sku());
    // A bought product skips the unlock check: it stays listed if the service shows bought
    // products, even when its requirement is no longer met. A product that isn't bought needs its
    // requirement met.
    if (isBought ? service->ShowsPurchased() : items::IsMet(purchase.UnlockRequirement(), accountItems.Items))
      products.push_back(product->Id());
  }
  // Services that hide bought products have none of them in the list by now, and their list goes
  // out without the chain filter.
  if (service->ShowsPurchased())
    GetPurchaseChainFilter().FilterPurchaseChains(products,
                                                  [&](const std::string& sku) { return purchased.contains(sku); });
  co_return products;
}

// Runs the local checks first and asks the service only if they pass. The first failed check
// decides. The sku is taken by value because the coroutine still needs it after a wait, when a
// caller's string might be gone.
Task<bool> ServerInAppPurchaseManager::CanPurchaseProduct(AccountContextPtr accountContext,
                                                          PaymentServiceType serviceType, std::string sku) {
  if (InAppPurchaseUnavailable(*accountContext, serviceType)) {
    kLog.Warn("Unavailable for can-purchase-product (sku={sku})", sku);
    co_return false;
  }
  const InAppPurchaseComponent* product = GetDataFromTemplates(sku);
  if (!product) {
    kLog.Warn("No product for can-purchase-product (sku={sku})", sku);
    co_return false;
  }
  IPurchaseService* service = GetService(serviceType);
  if (!service) {
    kLog.Warn("No service for can-purchase-product (serviceType={serviceType})", serviceType);
    co_return false;
  }
  const SkuSet sold = co_await service->GetActiveSkus();
  if (!sold.contains(sku)) {
    kLog.Warn("No active sku for can-purchase-product (sku={sku})", sku);
    co_return false;
  }
  const SkuSet purchased = co_await service->GetPurchasedSkus(accountContext->GetAccountId());
  if (purchased.contains(sku)) {
    kLog.Info("Already bought (sku={sku})", sku);
    co_return false;
  }
  const bool isUnlocked =
      items::IsMet(product->UnlockRequirement(), accountContext->GetAccountItemsForUnlockRequirementsCheck().Items);
  if (!isUnlocked) kLog.Warn("Locked by requirement");
  co_return isUnlocked;
}

Task<items::ItemOperationPtr> ServerInAppPurchaseManager::ProductPurchasePaid(AccountContextPtr accountContext,
                                                                              PaymentServiceType serviceType,
                                                                              std::string sku, std::string token) {
  // Refuses products that another payment service sells, and products that the account already has.
  const Task<bool> question = CanPurchaseProduct(accountContext, serviceType, sku);
  const bool canPurchase = co_await question;
  const InAppPurchaseComponent* product = canPurchase ? GetDataFromTemplates(sku) : nullptr;
  IPurchaseService* service = GetService(serviceType);
  // A product is set only if CanPurchaseProduct said yes, which includes finding the service. So
  // the service can't be null where it is used below.
  bool isPaid = product && product->ProductViaOperation();
  // Comes after all other checks because a token is accepted only once: a sku that was refused
  // above leaves its token unused.
  if (isPaid) isPaid = co_await service->AcceptToken(accountContext->GetAccountId(), sku, std::move(token));
  if (!isPaid) {
    kLog.Error("Can't grant product (sku={sku};serviceType={serviceType})", sku, serviceType);
    co_return items::FailedItemOperationResponse::Create(-1);
  }
  // Each grant gets an operation with a new id.
  const items::ItemOperationPtr operation = product->ProductViaOperation()->CreateOperation(UniqueId::New());
  items::ItemOperationPtr result =
      co_await _itemOperationManager.ExecuteItemOperationAsync(accountContext, operation, false, nullptr);
  // A refusal goes back to the client as it is, with nothing recorded or saved here.
  if (items::IsRefusal(result.get())) co_return result;
  // CanPurchaseProduct refuses recorded skus. Consumables are left out so that they can be bought
  // again.
  if (product->Type() != StoreProductType::Consumable) service->AddPurchasedSku(accountContext->GetAccountId(), sku);
  _saveAccount(accountContext->GetAccountId());
  co_return result;
}

}  // namespace meta
