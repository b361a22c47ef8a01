/*
 * Wraps the execution of an operation in a fixed frame: build a context, check and prepare,
 * execute, store the results, clean up. The Execution object holds that frame for both the
 * coroutine and the synchronous entry point. Begin may refuse before the operation runs, End
 * follows a completed run, and the destructor removes temporary shop goods whatever happened. An
 * exception from the operation skips End but not the destructor.
 */
#include "meta/operations/ItemOperationManager.h"

#include <utility>

#include "engine/log/Log.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "items/operations/processing/SanitizeClientRequest.h"
#include "meta/account/AccountContext.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/state/ShopComponent.h"

namespace meta {

using items::AbstractItemOperation;
using items::ErrorCodes;
using items::ItemOperationPtr;

static const engine::Logger kLog = engine::Logger::Get("ItemOperationManagerUtils");

// Prepares one operation, and cleans up after it.
class ItemOperationManager::Execution {
 public:
  // Keeps references to the manager, the account and the operation, so all three must outlive this
  // object.
  Execution(const ItemOperationManager& manager, AccountContext& accountContext, AbstractItemOperation& operation,
            items::ILeaderboardManager* leaderboardManager)
      : _manager(manager), _accountContext(accountContext), _operation(operation) {
    const Services& services = manager._services;
    // An empty std::function would throw when called. Without a factory the context simply gets a
    // null payment service.
    if (services.PaymentServices) _paymentService = services.PaymentServices(accountContext);
    _context = ItemsOperationContextFactory::Create(accountContext, services.LoadableRepositoryManager,
                                                    {.PaymentService = _paymentService.get(),
                                                     .LeaderboardManager = leaderboardManager,
                                                     .EventCalendarManager = services.CalendarManager,
                                                     .MetaEquipmentManager = services.EquipmentManager});
  }

  // Erases the goods of the shop after a purchase or sale, even a failed one: no other operation may find them.
  ~Execution() {
    // Runs after refusals and exceptions too. The item is erased only if it really is a shop:
    // ShopId may come from a client, and an id of some other item must not delete that item.
    const auto* request = engine::As<items::AbstractShopItemOperationRequest>(&_operation);
    if (request && FindShop(*request)) _accountContext.ItemsManager().Erase(request->ShopId);
  }

  items::ItemsOperationContext& Context() const { return *_context; }

  // Returns the refusal of the operation, or null when it may be executed.
  ItemOperationPtr Begin(bool cheatingEnabled, bool isFromClient) const {
    kLog.Info("Executing item operation (itemOperation={itemOperation})", _operation);
    // Either switch is enough: the caller's flag allows cheats for this call, the developer
    // setting for everyone.
    if (!cheatingEnabled && !_manager._devSettings.CheatingEnabled &&
        engine::As<items::AbstractCheatOperation>(&_operation)) {
      kLog.Error("Tried to execute cheat while it disabled");
      return Refuse(ErrorCodes::None);
    }
    // Comes before the shop code below, which already uses fields of the request. Operations that
    // the server starts itself skip this step.
    if (isFromClient && !items::SanitizeClientRequest(_operation, *_context, nullptr)) return Refuse(ErrorCodes::None);
    if (auto* request = engine::As<items::AbstractShopItemOperationRequest>(&_operation)) {
      IServerShoppingManager& shops = _manager._services.ShoppingManager;
      // Outdated shops are updated before their goods are made, so that the player trades on the
      // current offer.
      if (shops.CheckShopsStateChanged(_accountContext)) {
        kLog.Info("Shop state is changed while executing item operation");
        shops.GetShops(_accountContext);
      }
      // Puts the shop among the account's items. FindShop searches there, so it can find the shop
      // only after this call.
      if (!shops.ConfigureItemsManager(request->ShopId, _accountContext)) return Refuse(ErrorCodes::ShopOutdated);
      // Replaces the NpcId that the client has sent: some quests count only trades with certain merchants.
      if (const ShopComponent* shop = FindShop(*request)) request->NpcId = shop->Shop.NpcBioId;
    }
    return nullptr;
  }

  // Expects an operation that has run, successfully or not; refusals from Begin don't come through
  // here. The shop is stored while its goods are still among the account's items, because the
  // destructor erases them later.
  ItemOperationPtr End(ItemOperationPtr response) const {
    kLog.Info("Executed item operation (executionResult={executionResult})", response);
    if (items::IsRefusal(response.get())) {
      kLog.Info("Executing item operation finished NOT successfully");
    } else {
      kLog.Info("Executing item operation finished successfully");
      const auto* request = engine::As<items::AbstractShopItemOperationRequest>(&_operation);
      // An error here doesn't fail the operation: the account keeps the purchase, and its client has to know.
      if (request && !_manager._services.ShoppingManager.UpdateShop(request->ShopId, _accountContext))
        kLog.Error("Can't update shop after succeful operation");
    }
    _operation.Dispose();
    // Events are processed after a failed operation as well, and only once the shop has been
    // updated.
    _accountContext.ProcessEvents();
    return response;
  }

 private:
  // Null both when no item has this id and when the item isn't a shop.
  const ShopComponent* FindShop(const items::AbstractShopItemOperationRequest& request) const {
    const items::Item* shop = _accountContext.ItemsManager().Find(request.ShopId);
    return shop ? shop->GetComponent<ShopComponent>() : nullptr;
  }
  ItemOperationPtr Refuse(ErrorCodes errorCode) const {
    return items::FailedItemOperationResponse::Create(_operation.OperationId, errorCode);
  }

  const ItemOperationManager& _manager;
  AccountContext& _accountContext;
  AbstractItemOperation& _operation;
  // Declared before the context, which gets a raw pointer to it: members are destroyed in reverse
  // order, so the service goes last.
  std::shared_ptr<IPaymentService> _paymentService;
  std::shared_ptr<items::ItemsOperationContext> _context;
};

// Takes shared pointers by value so that the coroutine itself keeps account and operation alive
// while it waits; Execution has only references to them. The leaderboard manager isn't owned and
// must live until the task ends.
engine::Task<ItemOperationPtr> ItemOperationManager::Run(std::shared_ptr<AccountContext> accountContext,
                                                         ItemOperationPtr operation, bool cheatingEnabled,
                                                         items::ILeaderboardManager* leaderboardManager,
                                                         bool isFromClient) {
  // Lives in the coroutine's frame, so its cleanup waits until the operation has finished, also
  // across a suspension.
  const Execution execution(*this, *accountContext, *operation, leaderboardManager);
  if (ItemOperationPtr refusal = execution.Begin(cheatingEnabled, isFromClient)) co_return refusal;
  ItemOperationPtr response;
  if (auto* waiting = engine::As<items::IExecuteAuthoritativeAsync>(operation.get())) {
    // The sender is null because the context covers a single account, and its data provider
    // ignores connection ids.
    engine::Task<ItemOperationPtr> task = waiting->ExecuteAuthoritativeAsync(execution.Context(), nullptr);
    response = co_await task;
  } else {
    response = operation->ExecuteAuthoritative(execution.Context(), nullptr);
  }
  co_return execution.End(std::move(response));
}

// Differs from ExecuteItemOperationAsync only in the last argument, which turns on the check of
// the client's data.
engine::Task<ItemOperationPtr> ItemOperationManager::ExecuteClientOperationAsync(
    std::shared_ptr<AccountContext> accountContext, ItemOperationPtr operation, bool cheatingEnabled,
    items::ILeaderboardManager* leaderboardManager) {
  return Run(std::move(accountContext), std::move(operation), cheatingEnabled, leaderboardManager, true);
}

engine::Task<ItemOperationPtr> ItemOperationManager::ExecuteItemOperationAsync(
    std::shared_ptr<AccountContext> accountContext, ItemOperationPtr operation, bool cheatingEnabled,
    items::ILeaderboardManager* leaderboardManager) {
  return Run(std::move(accountContext), std::move(operation), cheatingEnabled, leaderboardManager, false);
}

// Has no leaderboard manager to offer and treats the operation as the server's own, so nothing is
// sanitized. The caller keeps ownership of both arguments.
ItemOperationPtr ItemOperationManager::ExecuteItemOperation(AccountContext& accountContext,
                                                            AbstractItemOperation& operation, bool cheatingEnabled) {
  const Execution execution(*this, accountContext, operation, nullptr);
  if (ItemOperationPtr refusal = execution.Begin(cheatingEnabled, false)) return refusal;
  return execution.End(operation.ExecuteAuthoritative(execution.Context(), nullptr));
}

}  // namespace meta
