#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "core/events/EventManager.h"
#include "engine/base/Clock.h"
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
}  // namespace items
namespace meta {
class Account;
class AccountContext;
class IAuthServiceSender;
class IMetaServiceSender;
}  // namespace meta

namespace net {

// Keeps the account of the player who is logged in: loads it from the meta server, follows what changes there, and
// ticks the shelter's account context. One for each client. Main thread only.
//
// Every state of the client that loads the account calls InitializeFrom first, with the account and its own items:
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

  // All of these outlive it. `quit` ends the program.
  AccountManager(const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                 meta::IMetaServiceSender& metaServiceSender, meta::IAuthServiceSender& authServiceSender,
                 core::EventManager& eventManager, std::function<void()> quit);
  ~AccountManager() override;
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // From now on it is about this account, whose items are in that manager (null without items). Both stay until the
  // next call. Requests that are under way are dropped: their answers belong to what was there before.
  void InitializeFrom(meta::Account& account, items::IItemsManager* itemsManager);
  meta::Account* GetAccount() const { return _account; }  // null before the first call of InitializeFrom

  // --- Loading. One after the other; what it was keeps when the meta server refuses.

  // Without items.
  engine::Task<> ReceiveAccountInfo();
  // With the loadout. When it ends in a PartialWipeRequested, nothing was loaded: the wipe comes first.
  engine::Task<InitializeResult> InitializeAccountWithEquipment();
  // With everything, as it came for the shelter. The same holds for wipes. False, and an Error in the log, when the
  // inventory can't be made.
  bool InitializeAccount(const meta::GetAllDataForShelterApi::Result& data);
  const std::optional<meta::RequestPartialWipeEventArgs>& PartialWipeRequested() const { return _partialWipeRequested; }
  void RemoveEquipment();  // before a new login

  // --- The shelter's context, as long as the player is there

  void SetAccountContext(std::shared_ptr<meta::AccountContext> context);
  void ResetAccountContext() { _accountContext.reset(); }
  meta::AccountContext* GetAccountContext() const { return _accountContext.get(); }

  // --- Battle sessions

  // The account was sent to a battle server.
  void OnAccountConnectedMessageSent();
  // Whether there is an unfinished one, and where.
  engine::Task<meta::GetSessionForReconnectHttpResponse> CheckLastSession();
  // Done when it is over, or when the services don't get it done.
  engine::Task<> CancelLastSession();

  // --- Changes

  engine::Task<meta::SetAccountNicknameResult> ChangeNickname(std::string changedNickname);
  // What came back from the last raid. The screen that offers to move it takes the list away.
  std::optional<std::vector<core::UniqueId>> MoveItemsToInventoryAfterSessionIds;
  // Whether to offer it. If not, there is an event that tells why.
  bool IsMoveItemsToInventoryAfterSessionEnabled(std::optional<DeclinedEvent>& eventWithReason) const;
  // What the meta server says that became of stored items. False when something didn't work.
  bool ModifyItemsInStorage(std::span<const core::UniqueId> removedItemIds,
                            std::span<const items::ItemDto> changedItems);

  void Tick() override;

 private:
  // What the account's provider of items leads to. Either may be null.
  struct AccountItems {
    AccountItems(items::IItemStatusProvider& itemStatusProvider, std::unique_ptr<items::Equipment> equipment,
                 items::ItemPtr inventory);
    ~AccountItems();

    std::unique_ptr<items::Equipment> Equipment;
    items::ItemPtr Inventory;
    items::MetaAccountItemsProvider Provider;
  };

  // Goes on while the game changes its place: once the account is gone, nobody can play on with it.
  struct AccountReset : engine::TaskOwner {
    ~AccountReset() { EndTasks(); }
    engine::Task<> Run(meta::IAuthServiceSender& authServiceSender, std::function<void()> quit);
  };

  items::IItemsManager& ItemsManager() const;  // throws without one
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

  void OnItemChanged(const items::ItemChangedEventArgs& eventArgs);
  void UnlockItems(engine::UtcTime now);

  engine::Task<> Refresh(engine::Semaphore::Guard gate);
  void UpdateEquipmentSlotsOnly(const meta::EquipmentResponse& data);
  void UpdateInventoryConfiguration(const items::InventoryDto& data);
  void ApplyInventory(items::Item& inventory, const items::InventoryDto& dto);

  const items::IEquipmentSettingsRepository& _equipmentSettingsRepository;
  meta::IMetaServiceSender& _metaServiceSender;
  meta::IAuthServiceSender& _authServiceSender;
  core::EventManager& _eventManager;
  const std::function<void()> _quit;

  meta::Account* _account = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  items::MetaAccountItemStatusProvider _itemStatusProvider;
  std::unique_ptr<AccountItems> _accountItems;
  std::shared_ptr<meta::AccountContext> _accountContext;
  std::optional<items::EquipmentAutoRepairData> _equipmentAutoRepairData;  // came before the context
  std::optional<meta::RequestPartialWipeEventArgs> _partialWipeRequested;

  AccountReset _reset;
  engine::Stopwatch _sinceLastTick;
  engine::Semaphore _gate;  // one request about items or sessions at a time
  bool _updateEquipmentOnlyRequested = false;
  bool _updateAllRequested = false;

  std::vector<core::UniqueId> _lockedItems;  // by operations that take their time
  engine::UtcTime _nearestLockedItemEnds = engine::UtcTime::Max();

  engine::UtcTime _cancelSessionNextRefresh = engine::UtcTime::Max();
  int32_t _cancelSessionAttemptsLeft = 0;
  std::optional<engine::TaskSource<>> _cancelSession;
};

}  // namespace net
