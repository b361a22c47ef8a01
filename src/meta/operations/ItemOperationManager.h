#pragma once

#include <functional>
#include <memory>

#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/operations/processing/AbstractItemOperation.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace meta {

// Settings for developers.
struct DevSettings {
  bool CheatingEnabled = false;  // everybody can use cheat operations
};

// Gives operations access to shops. During an operation, a shop's goods are items of the account.
class IServerShoppingManager {
 public:
  virtual ~IServerShoppingManager() = default;

  // Whether the design data of the shops is newer than the account's shops.
  virtual bool CheckShopsStateChanged(AccountContext& accountContext) = 0;
  virtual void GetShops(AccountContext& accountContext) = 0;  // updates the account's shops
  // Makes the items of the shop. False when the account can't buy from it.
  virtual bool ConfigureItemsManager(const core::UniqueId& shopId, AccountContext& accountContext) = 0;
  // Stores how many of each item are left in the shop.
  virtual bool UpdateShop(const core::UniqueId& shopId, AccountContext& accountContext) = 0;
};

// Executes operations between raids, for the meta server: one operation for one account, with a response for the
// client. Refused operations return a FailedItemOperationResponse; exceptions of operations end the task.
//
// The caller has to make sure that an account has only one operation at a time, until its task has ended.
class ItemOperationManager final : public engine::TaskOwner {
 public:
  using PaymentServiceFactory = std::function<std::shared_ptr<IPaymentService>(AccountContext&)>;

  struct Services {
    core::ILoadableRepositoryManager& LoadableRepositoryManager;
    IServerShoppingManager& ShoppingManager;
    PaymentServiceFactory PaymentServices;            // may be empty
    EventCalendarManager* CalendarManager = nullptr;  // may be null, as may EquipmentManager
    items::IMetaEquipmentManager* EquipmentManager = nullptr;
  };

  ItemOperationManager(DevSettings devSettings, Services services)
      : _devSettings(devSettings), _services(std::move(services)) {}
  ~ItemOperationManager() { EndTasks(); }

  // For operations from clients. Checks and cleans the operation first, and refuses those that only the market may run.
  engine::Task<items::ItemOperationPtr> ExecuteClientOperationAsync(std::shared_ptr<AccountContext> accountContext,
                                                                    items::ItemOperationPtr operation,
                                                                    bool cheatingEnabled,
                                                                    items::ILeaderboardManager* leaderboardManager);
  // For operations that the meta server starts itself.
  engine::Task<items::ItemOperationPtr> ExecuteItemOperationAsync(std::shared_ptr<AccountContext> accountContext,
                                                                  items::ItemOperationPtr operation,
                                                                  bool cheatingEnabled,
                                                                  items::ILeaderboardManager* leaderboardManager);
  // Executes the operation without a task. Throws for operations that have to wait.
  items::ItemOperationPtr ExecuteItemOperation(AccountContext& accountContext, items::AbstractItemOperation& operation,
                                               bool cheatingEnabled);

 private:
  class Execution;

  engine::Task<items::ItemOperationPtr> Run(std::shared_ptr<AccountContext> accountContext,
                                            items::ItemOperationPtr operation, bool cheatingEnabled,
                                            items::ILeaderboardManager* leaderboardManager, bool isFromClient);

  const DevSettings _devSettings;
  const Services _services;
};

}  // namespace meta
