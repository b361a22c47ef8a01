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

// A way in which products are paid, as the meta side knows it.
class IPurchaseService {
 public:
  virtual ~IPurchaseService() = default;
  virtual PaymentServiceType Type() const = 0;
  virtual engine::Task<SkuSet> GetActiveSkus() = 0;  // what it sells at present
  // What the account has bought for good.
  virtual engine::Task<SkuSet> GetPurchasedSkus(core::UniqueId accountId) = 0;
  virtual void AddPurchasedSku(const core::UniqueId& accountId, const std::string& sku) = 0;
  virtual bool ShowsPurchased() const = 0;  // or it leaves the list
  // Whether the token proves a purchase. It does so once.
  virtual engine::Task<bool> AcceptToken(core::UniqueId accountId, std::string sku, std::string token) = 0;
};

// The meta side's catalogue of products that are paid outside the game: what an account is offered, whether it may buy
// it now, and what it gets when it has paid. One call at a time for an account.
class ServerInAppPurchaseManager final : public engine::TaskOwner {
 public:
  using AccountContextPtr = std::shared_ptr<AccountContext>;

  // Throws when two services are of the same type.
  ServerInAppPurchaseManager(const items::IItemTemplatesRepository& itemTemplatesRepository,
                             ItemOperationManager& itemOperationManager,
                             std::function<void(const core::UniqueId& accountId)> saveAccount,
                             std::vector<std::unique_ptr<IPurchaseService>> services);
  ~ServerInAppPurchaseManager() { EndTasks(); }

  // The templates of the products.
  engine::Task<std::vector<core::UniqueId>> GetProducts(AccountContextPtr accountContext,
                                                        PaymentServiceType serviceType);
  engine::Task<bool> CanPurchaseProduct(AccountContextPtr accountContext, PaymentServiceType serviceType,
                                        std::string sku);
  // Grants a product that was paid with that service, as its token has to prove. Gives the operation that tells the
  // client, or a refusal.
  engine::Task<items::ItemOperationPtr> ProductPurchasePaid(AccountContextPtr accountContext,
                                                            PaymentServiceType serviceType, std::string sku,
                                                            std::string token);

 private:
  const std::vector<const items::Item*>& GetTemplates();
  const PurchaseChainFilter& GetPurchaseChainFilter();
  const InAppPurchaseComponent* GetDataFromTemplates(const std::string& sku);  // null when there is no such product
  IPurchaseService* GetService(PaymentServiceType serviceType) const;
  // Stores ask for an account that is known outside of the game.
  static bool InAppPurchaseUnavailable(const AccountContext& accountContext, PaymentServiceType serviceType);

  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  ItemOperationManager& _itemOperationManager;
  const std::function<void(const core::UniqueId& accountId)> _saveAccount;
  engine::OrderedMap<PaymentServiceType, std::unique_ptr<IPurchaseService>> _typeToService;
  std::optional<std::vector<const items::Item*>> _templates;
  std::optional<PurchaseChainFilter> _purchaseChainFilter;
};

}  // namespace meta
