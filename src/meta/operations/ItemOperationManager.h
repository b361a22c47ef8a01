#pragma once

#include <functional>
#include <memory>

#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/operations/processing/AbstractItemOperation.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace meta {

// What developers switch on for themselves.
struct DevSettings {
  bool CheatingEnabled = false;  // cheat operations work for everybody
};

// How an operation gets at a shop, whose goods are items of the account meanwhile.
class IServerShoppingManager {
 public:
  virtual ~IServerShoppingManager() = default;

  // Whether the design of the shops is newer than what the account has seen.
  virtual bool CheckShopsStateChanged(AccountContext& accountContext) = 0;
  virtual void GetShops(AccountContext& accountContext) = 0;  // renews them
  // Makes the items of that shop. False when there is none to be bought from.
  virtual bool ConfigureItemsManager(const core::UniqueId& shopId, AccountContext& accountContext) = 0;
  // Notes how many are left of each.
  virtual bool UpdateShop(const core::UniqueId& shopId, AccountContext& accountContext) = 0;
};

// The authority between raids: executes one operation for one account and gives the response for the client. A refusal
// is a FailedItemOperationResponse; what an operation throws comes out of the task.
//
// The caller sees to it that an account has one operation at a time, up to the end of its task.
class ItemOperationManager final : public engine::TaskOwner {
 public:
  using PaymentServiceFactory = std::function<std::shared_ptr<IPaymentService>(AccountContext&)>;

  struct Services {
    core::ILoadableRepositoryManager& LoadableRepositoryManager;
    IServerShoppingManager& ShoppingManager;
    PaymentServiceFactory PaymentServices;            // may be empty
    EventCalendarManager* CalendarManager = nullptr;  // may be null, as the next
    items::IMetaEquipmentManager* EquipmentManager = nullptr;
  };

  ItemOperationManager(DevSettings devSettings, Services services)
      : _devSettings(devSettings), _services(std::move(services)) {}
  ~ItemOperationManager() { EndTasks(); }

  // For what a client has sent: it is sanitized first, and operations that the market runs for itself are refused.
  engine::Task<items::ItemOperationPtr> ExecuteClientOperationAsync(std::shared_ptr<AccountContext> accountContext,
                                                                    items::ItemOperationPtr operation,
                                                                    bool cheatingEnabled,
                                                                    items::ILeaderboardManager* leaderboardManager);
  // For what the meta side starts itself.
  engine::Task<items::ItemOperationPtr> ExecuteItemOperationAsync(std::shared_ptr<AccountContext> accountContext,
                                                                  items::ItemOperationPtr operation,
                                                                  bool cheatingEnabled,
                                                                  items::ILeaderboardManager* leaderboardManager);
  // The same at once, for operations that wait for nothing; the others throw.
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
