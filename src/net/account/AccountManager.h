#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "core/events/EventManager.h"
#include "engine/base/Clock.h"
#include "engine/base/FunctionRef.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Semaphore.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/equipment/EquipmentData.h"
#include "items/equipment/MetaAccountItemsProvider.h"
#include "items/model/Item.h"
#include "meta/api/AccountApi.h"
#include "meta/api/ShelterApi.h"
#include "meta/events/TrustedEvents.h"

namespace core {
class ConfigVarManager;
}
namespace items {
class IEquipmentSettingsRepository;
class ItemChangedEventArgs;
class NonAuthoritativeItemsOperationProcessor;
}  // namespace items
namespace meta {
class Account;
class AccountContext;
class IAuthServiceSender;
class IMetaServiceSender;
}  // namespace meta

namespace net {

// Has the account of the player who is logged in: loads it from the meta server, applies changes from there, and
// updates the shelter's account context. There is one for each client. Main thread only.
//
// States of the client that load the account first call InitializeFrom, with the account and their own items manager:
//
//   _accountManager.InitializeFrom(account, &itemsManager);
//   const AccountManager::InitializeResult loaded = co_await _accountManager.InitializeAccountWithEquipment();
class AccountManager final : public engine::TaskOwner, public engine::ITickable {
 public:
  struct InitializeResult {
    bool Success = false;
    std::optional<meta::ErrorInfo> Error;
  };
  using DeclinedEvent = meta::MoveItemsToInventoryAfterSessionDeclinedEventArgs;

  // All arguments have to outlive the manager. `quit` ends the program.
  AccountManager(const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                 meta::IMetaServiceSender& metaServiceSender, meta::IAuthServiceSender& authServiceSender,
                 core::EventManager& eventManager, std::function<void()> quit);
  ~AccountManager() override;
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Sets the account to manage, the manager of its items (null without items), and what the player changes these items
  // with (null while he can't). All have to live until the next call. Drops running requests, because their responses
  // belong to the previous account.
  void InitializeFrom(meta::Account& account, items::IItemsManager* itemsManager,
                      items::NonAuthoritativeItemsOperationProcessor* operationProcessor = nullptr);
  meta::Account* GetAccount() const { return _account; }  // null before the first call of InitializeFrom

  // --- Loading. The calls run one after the other; the data stays unchanged when the meta server refuses.

  // Loads the account without items.
  engine::Task<> ReceiveAccountInfo();
  // Loads experience and skills that no operation has brought.
  engine::Task<> ReceiveExperience();
  // Takes away what the services no longer have in the inventory. Does nothing outside of the shelter.
  engine::Task<> ReceiveLosses();
  // Also loads the equipment. When the result is PartialWipeRequested, nothing was loaded: the account is wiped first.
  engine::Task<InitializeResult> InitializeAccountWithEquipment();
  // Loads the whole account from the data for the shelter. Handles wipes like InitializeAccountWithEquipment. False,
  // with an error in the log, when the inventory can't be made.
  bool InitializeAccount(const meta::GetAllDataForShelterApi::Result& data);
  const std::optional<meta::RequestPartialWipeEventArgs>& PartialWipeRequested() const { return _partialWipeRequested; }
  void RemoveEquipment();  // call it before a new login

  // --- The account context of the shelter, which exists while the player is in the shelter

  void SetAccountContext(std::shared_ptr<meta::AccountContext> context);
  void ResetAccountContext() { _accountContext.reset(); }
  meta::AccountContext* GetAccountContext() const { return _accountContext.get(); }

  // --- Battle sessions

  // Call it when the account was sent to a battle server.
  void OnAccountConnectedMessageSent();
  // Asks for an unfinished battle session of the account, and its server.
  engine::Task<meta::GetSessionForReconnectHttpResponse> CheckLastSession();
  // Ends when the session is cancelled, or when the services have failed to cancel it.
  engine::Task<> CancelLastSession();
  // Whether the player has given up the last session, and its results aren't saved yet. CheckLastSession no longer
  // finds such a session; CancelLastSession asks for it again.
  bool AwaitsCancelledSession() const { return _awaitsCancelledSession; }

  // --- Changes

  engine::Task<meta::SetAccountNicknameResult> ChangeNickname(std::string changedNickname);
  // Items from the last raid. The screen that offers to move them to the inventory removes the list.
  std::optional<std::vector<core::UniqueId>> MoveItemsToInventoryAfterSessionIds;
  // Whether to offer moving these items. If not, `eventWithReason` may have an event with the reason.
  bool IsMoveItemsToInventoryAfterSessionEnabled(std::optional<DeclinedEvent>& eventWithReason) const;
  // Applies the meta server's changes of stored items. False when any change fails.
  bool ModifyItemsInStorage(std::span<const core::UniqueId> removedItemIds,
                            std::span<const items::ItemDto> changedItems);

  // Loads the pages of the inventory. Call it right after sending what may bring new pages: whatever the meta server
  // does next may put things there, so the client has to know the pages before any later answer.
  engine::Task<> RefreshInventoryPages();

  void Tick() override;

 private:
  // The items to which the account's items provider refers. Equipment and inventory may be null.
  struct AccountItems {
    AccountItems(items::IItemStatusProvider& itemStatusProvider, std::unique_ptr<items::Equipment> equipment,
                 items::ItemPtr inventory);
    ~AccountItems();

    std::unique_ptr<items::Equipment> Equipment;
    items::ItemPtr Inventory;
    items::MetaAccountItemsProvider Provider;
  };

  // Resets the account. Continues while the client changes its state: the player can't go on with a deleted account.
  struct AccountReset : engine::TaskOwner {
    ~AccountReset() { EndTasks(); }
    engine::Task<> Run(meta::IAuthServiceSender& authServiceSender, std::function<void()> quit);
  };

  items::IItemsManager& ItemsManager() const;  // throws when there is no manager
  void ApplyState(engine::FunctionRef<void()> change) const;
  std::unique_ptr<items::Equipment> CreateEquipment(const items::EquipmentDto& equipmentDto,
                                                    const items::EquipmentAutoRepairData& autoRepair);
  void SetValuesFrom(const meta::AccountDto& accountDto);
  void SetItems(const meta::AccountDto& accountDto, std::unique_ptr<items::Equipment> equipment,
                items::ItemPtr inventory);
  engine::Task<InitializeResult> LoadAccountWithEquipment();
  void SetAutoRepair(const items::EquipmentAutoRepairData& data);

  bool IsCancelDue(engine::UtcTime now);
  engine::Task<> SendCancel(engine::Semaphore::Guard gate);
  void CompleteCancel();
  void ForgetCancelledSession();

  void OnItemChanged(const items::ItemChangedEventArgs& eventArgs);
  void UnlockItems(engine::UtcTime now);

  engine::Task<> Refresh(engine::Semaphore::Guard gate);
  void UpdateEquipmentSlotsOnly(const meta::EquipmentResponse& data);
  void UpdateInventoryConfiguration(const items::InventoryDto& data);

  const items::IEquipmentSettingsRepository& _equipmentSettingsRepository;
  meta::IMetaServiceSender& _metaServiceSender;
  meta::IAuthServiceSender& _authServiceSender;
  core::EventManager& _eventManager;
  const std::function<void()> _quit;

  meta::Account* _account = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  items::NonAuthoritativeItemsOperationProcessor* _operationProcessor = nullptr;
  items::MetaAccountItemStatusProvider _itemStatusProvider;
  std::unique_ptr<AccountItems> _accountItems;
  std::shared_ptr<meta::AccountContext> _accountContext;
  std::optional<items::EquipmentAutoRepairData> _equipmentAutoRepairData;  // arrived before the context was made
  std::optional<meta::RequestPartialWipeEventArgs> _partialWipeRequested;

  AccountReset _reset;
  engine::Stopwatch _sinceLastTick;
  engine::Semaphore _gate;  // allows one request about items or sessions at a time
  bool _updateEquipmentOnlyRequested = false;
  bool _updateAllRequested = false;

  std::vector<core::UniqueId> _lockedItems;  // items that running continuous operations have locked
  engine::UtcTime _nearestLockedItemEnds = engine::UtcTime::Max();

  engine::UtcTime _cancelSessionNextRefresh = engine::UtcTime::Max();
  int32_t _cancelSessionAttemptsLeft = 0;
  std::optional<engine::TaskSource<>> _cancelSession;
  bool _awaitsCancelledSession = false;
};

}  // namespace net
