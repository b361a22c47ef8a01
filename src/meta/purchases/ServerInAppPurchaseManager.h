#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "meta/api/PurchaseApi.h"
#include "meta/purchases/PurchaseChainFilter.h"

namespace meta {

class AccountContext;
class InAppPurchaseComponent;
class ItemOperationManager;

using SkuSet = std::unordered_set<std::string>;

// A payment service for products, on the meta server.
class IPurchaseService {
 public:
  virtual ~IPurchaseService() = default;
  virtual PaymentServiceType Type() const = 0;
  virtual engine::Task<SkuSet> GetActiveSkus() = 0;  // the products that can be bought now
  // The products that the account has bought and that can be bought only once.
  virtual engine::Task<SkuSet> GetPurchasedSkus(core::UniqueId accountId) = 0;
  virtual void AddPurchasedSku(const core::UniqueId& accountId, const std::string& sku) = 0;
  virtual bool ShowsPurchased() const = 0;  // whether bought products stay in the list
  // Whether the token proves a purchase. Each token is accepted only once.
  virtual engine::Task<bool> AcceptToken(core::UniqueId accountId, std::string sku, std::string token) = 0;
};

// The meta server's list of products that are paid outside the game: tells which products an account sees and may buy,
// and grants paid products. Only one call at a time for each account.
class ServerInAppPurchaseManager final : public engine::TaskOwner {
 public:
  using AccountContextPtr = std::shared_ptr<AccountContext>;

  // Throws when two services have the same type.
  ServerInAppPurchaseManager(const items::IItemTemplatesRepository& itemTemplatesRepository,
                             ItemOperationManager& itemOperationManager,
                             std::function<void(const core::UniqueId& accountId)> saveAccount,
                             std::vector<std::unique_ptr<IPurchaseService>> services);
  ~ServerInAppPurchaseManager() { EndTasks(); }

  // The ids of the products' templates.
  engine::Task<std::vector<core::UniqueId>> GetProducts(AccountContextPtr accountContext,
                                                        PaymentServiceType serviceType);
  engine::Task<bool> CanPurchaseProduct(AccountContextPtr accountContext, PaymentServiceType serviceType,
                                        std::string sku);
  // Grants a product if the service accepts the token as proof of the payment. Returns the operation for the client,
  // which may be a refusal.
  engine::Task<items::ItemOperationPtr> ProductPurchasePaid(AccountContextPtr accountContext,
                                                            PaymentServiceType serviceType, std::string sku,
                                                            std::string token);

 private:
  const std::vector<const items::Item*>& GetTemplates();
  const PurchaseChainFilter& GetPurchaseChainFilter();
  const InAppPurchaseComponent* GetDataFromTemplates(const std::string& sku);  // null for an unknown product
  IPurchaseService* GetService(PaymentServiceType serviceType) const;
  // Whether the account lacks the external login that stores need.
  static bool InAppPurchaseUnavailable(const AccountContext& accountContext, PaymentServiceType serviceType);

  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  ItemOperationManager& _itemOperationManager;
  const std::function<void(const core::UniqueId& accountId)> _saveAccount;
  engine::OrderedMap<PaymentServiceType, std::unique_ptr<IPurchaseService>> _typeToService;
  std::optional<std::vector<const items::Item*>> _templates;
  std::optional<PurchaseChainFilter> _purchaseChainFilter;
};

}  // namespace meta
