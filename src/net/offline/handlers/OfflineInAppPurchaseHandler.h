/*
 * Declares the offline answers to three product requests: listing products, checking whether one
 * can be bought, and buying one. RegisterHandlers is the way in; the private methods return tasks,
 * so an answer may come later than the call. They take the request and the account id by value, so
 * a task doesn't depend on objects of the caller.
 */
#pragma once

#include "engine/tasks/TaskOwner.h"
#include "meta/operations/ItemOperationManager.h"
#include "meta/purchases/ServerInAppPurchaseManager.h"
#include "net/offline/HandlerRegistration.h"

namespace net {

// Handles purchases of products. Offline there is no store: only products that are free or cost an advertisement can be
// bought.
class OfflineInAppPurchaseHandler final : public IOfflineHandler, public engine::TaskOwner {
 public:
  OfflineInAppPurchaseHandler(OfflineMetaServer& metaServer, meta::ItemOperationManager& itemOperationManager,
                              const items::IItemTemplatesRepository& itemTemplatesRepository);
  // The body runs before the members are destroyed, so EndTasks is called while _purchaseManager
  // still exists.
  ~OfflineInAppPurchaseHandler() override { EndTasks(); }

  void RegisterHandlers(HandlerRegistration& registration) override;

 private:
  engine::Task<meta::GetProductsApi::Response> GetProducts(meta::GetProductsApi::Request request,
                                                           core::UniqueId accountId);
  engine::Task<meta::CanPurchaseProductApi::Response> CanPurchaseProduct(meta::CanPurchaseProductApi::Request request,
                                                                         core::UniqueId accountId);
  engine::Task<meta::ProductPurchasePaidApi::Response> ProductPurchasePaid(
      meta::ProductPurchasePaidApi::Request request, core::UniqueId accountId);

  OfflineMetaServer& _metaServer;
  meta::ServerInAppPurchaseManager _purchaseManager;
};

}  // namespace net
