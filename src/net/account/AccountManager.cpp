/*
 * Keeps one account in step with the meta server, along two paths. Callers start the loading tasks
 * directly, while event handlers only set flags, which Tick later turns into requests. The
 * semaphore _gate stops Tick's requests from overlapping each other or the loads that also take
 * it. InitializeFrom has to come before any loading, because the responses are written through
 * _account without a null check. Cancelling a session also goes through Tick: CancelLastSession
 * only sets a timer and returns a task, which completes when the polling ends.
 */
#include "net/account/AccountManager.h"

#include <algorithm>
#include <set>
#include <utility>

#include "core/config/ConfigVarManager.h"
#include "core/events/GameEvents.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/processing/NonAuthoritativeItemsOperationProcessor.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/account/AccountEvents.h"
#include "meta/account/LoginEvents.h"
#include "meta/api/IAuthServiceSender.h"
#include "meta/shelter/InventoryManagerUtils.h"
#include "meta/shelter/ShelterEvents.h"

namespace net {

using engine::Task;
using engine::UtcTime;
using Gate = engine::Semaphore::Guard;

namespace {

const engine::Logger kLog = engine::Logger::Get("AccountManager");

// Null until RegisterConfigVars has run; CancelLastSession and IsCancelDue read them.
core::ConfigVar* _cancelSessionRefreshTimeout;
core::ConfigVar* _cancelSessionAttemptsMax;

// Returns the times of the automatic repair from an answer about the equipment.
items::EquipmentAutoRepairData AutoRepairOf(const auto& answer) {
  // The times are matched by position, so their order has to follow that of
  // EquipmentAutoRepairData.
  return {answer.AutoRepairStartedAtUtc, answer.AutoRepairLastUpdatedAtUtc, answer.AutoRepairWillBeDoneAtUtc,
          answer.AutoRepairInitialWillBeDoneAtUtc};
}

}  // namespace

void AccountManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_cancelSessionRefreshTimeout, {"network.cancel_session_refresh_timeout", "5",
                                                        "Timeout between cancel session update requests"});
  vars.RegisterConfigVar(_cancelSessionAttemptsMax, {"network.cancel_session_attempts_max", "10",
                                                     "Max count of attempts to refresh cancel session process"});
}

// Members are initialized in the order of their declaration. Provider reads the two others, so it
// has to stay the last one in the struct.
AccountManager::AccountItems::AccountItems(items::IItemStatusProvider& itemStatusProvider,
                                           std::unique_ptr<items::Equipment> equipment, items::ItemPtr inventory)
    : Equipment(std::move(equipment)),
      Inventory(std::move(inventory)),
      Provider(itemStatusProvider, Equipment.get(), Inventory ? Inventory->Container() : nullptr) {}

// Defined here, where Equipment.h is included, because unique_ptr needs the complete type to
// delete it.
AccountManager::AccountItems::~AccountItems() = default;

AccountManager::AccountManager(const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                               meta::IMetaServiceSender& metaServiceSender, meta::IAuthServiceSender& authServiceSender,
                               core::EventManager& eventManager, std::function<void()> quit)
    : _equipmentSettingsRepository(equipmentSettingsRepository),
      _metaServiceSender(metaServiceSender),
      _authServiceSender(authServiceSender),
      _eventManager(eventManager),
      _quit(std::move(quit)) {
  // The handlers send nothing themselves, so many events between two ticks lead to one refresh.
  // Before the first InitializeFrom they change nothing, and `|=` keeps a request that is already
  // waiting. `this` is the key by which the destructor unsubscribes them all.
  _eventManager.Subscribe<core::RequestUpdateAutoRepairEventArgs>(
      [this](const auto&) { _updateEquipmentOnlyRequested |= _account != nullptr; }, this);
  _eventManager.Subscribe<meta::ShelterModuleChangedEventArgs>(
      [this](const auto&) { _updateAllRequested |= _account != nullptr; }, this);
  _eventManager.Subscribe<meta::InventoryPagesUpgradeEventArgs>(
      [this](const auto&) { _updateAllRequested |= _account != nullptr; }, this);
  _eventManager.Subscribe<items::ItemChangedEventArgs>([this](const auto& eventArgs) { OnItemChanged(eventArgs); },
                                                       this);
  _eventManager.Subscribe<meta::ResetAccountClickedEventArgs>(
      [this](const auto&) {
        // Runs as a task of _reset, not of the manager, so the EndTasks call in InitializeFrom
        // doesn't stop it.
        if (_account) _reset.Run(_authServiceSender, _quit);
      },
      this);
}

AccountManager::~AccountManager() {
  // Running tasks use the members, so they end before these are destroyed.
  EndTasks();
  _eventManager.UnsubscribeByKey(this);
}

void AccountManager::InitializeFrom(meta::Account& account, items::IItemsManager* itemsManager,
                                    items::NonAuthoritativeItemsOperationProcessor* operationProcessor) {
  // Comes before the pointers change, so that no late response is written into the new account.
  EndTasks();
  // With the same account, a cancellation that is under way goes on. With another one, its waiting
  // caller is released.
  if (_account != &account) ForgetCancelledSession();
  _account = &account;
  _itemsManager = itemsManager;
  _operationProcessor = operationProcessor;
  _itemStatusProvider = items::MetaAccountItemStatusProvider(itemsManager);
  // The ids belong to the previous items manager. The list and the time are reset together: an
  // empty list goes with Max, which keeps UnlockItems from looking up anything.
  _lockedItems.clear();
  _nearestLockedItemEnds = UtcTime::Max();
}

items::IItemsManager& AccountManager::ItemsManager() const {
  // ReceiveAccountInfo works without a manager because it makes no equipment or inventory and so
  // never gets here.
  if (!_itemsManager) throw engine::InvalidOperation("The account was initialized without items");
  return *_itemsManager;
}

// Applies an answer of the meta server without losing the player's latest operations, which the answer doesn't know
// yet.
void AccountManager::ApplyState(engine::FunctionRef<void()> change) const {
  // ModifyItemsInStorage passes a lambda that writes to its local variables, so `change` has to
  // run before this returns.
  _operationProcessor ? _operationProcessor->ApplyState(change) : change();
}

// --- Loading

Task<> AccountManager::ReceiveAccountInfo() {
  // Held until the coroutine ends. Meanwhile Tick can't get the gate and starts neither a refresh
  // nor a cancel request.
  const Gate gate = co_await _gate.Acquire();
  const meta::GetAccountInfoResponse info = co_await _metaServiceSender.Send(meta::GetAccountInfoRequest());
  if (info.ErrorInfo) {
    kLog.Error("Gan't get account info white recive account info (ErrorInfo={ErrorInfo})", info.ErrorInfo->ToString());
    co_return;
  }
  SetValuesFrom(info.AccountDto);
  // The two nulls also replace equipment and inventory of an earlier load.
  SetItems(info.AccountDto, nullptr, nullptr);
}

// Replaces only skills and experience, so equipment, inventory and their provider stay as they
// are. It takes no gate.
Task<> AccountManager::ReceiveExperience() {
  const meta::GetAccountInfoResponse info = co_await _metaServiceSender.Send(meta::GetAccountInfoRequest());
  if (info.ErrorInfo) {
    kLog.Error("Can't get account info while receive experience (ErrorInfo={ErrorInfo})", info.ErrorInfo->ToString());
    co_return;
  }
  _account->UpdateSkills(info.AccountDto.SkillsDto);
  _account->UpdateExperience(info.AccountDto.ExperienceDto);
}

Task<> AccountManager::ReceiveLosses() {
  std::set<core::UniqueId> known;  // the answer may lack what comes after the question
  if (const items::IItemsContainer* inventory = _account->GetInventory())
    for (const items::Item& item : inventory->GetItems(true)) known.insert(item.Id());
  const meta::GetInventoryResponse response = co_await _metaServiceSender.Send(meta::GetInventoryRequest());
  if (response.ErrorInfo) {
    kLog.Error("Can't get inventory (ErrorInfo={ErrorInfo})", response.ErrorInfo->ToString());
    co_return;
  }
  // Asks again, since the inventory may have been replaced while the request was running.
  const items::IItemsContainer* inventory = _account->GetInventory();
  const auto& items = response.Inventory.ItemsContainerDto.Items;
  if (!inventory || !items) co_return;
  // Items at the top level have the inventory itself as parent. Without its id in the set, the
  // parent test below would never find them lost.
  std::set<core::UniqueId> left{inventory->OwnerId()};
  for (const items::ItemDto& item : *items) left.insert(item.Id);
  ApplyState([&] {
    std::vector<core::UniqueId> lost;  // without the contents of lost containers
    // Suppose the inventory has A, B and a container C with D inside, and the answer lists only A.
    // B and C are lost, as their parent is left. D is skipped, because its parent C is gone and
    // takes it along. An item that arrived during the request isn't in `known` and stays.
    for (const items::Item& item : inventory->GetItems(true))
      if (known.contains(item.Id()) && !left.contains(item.Id()) && left.contains(item.Parent()->Id()))
        lost.push_back(item.Id());
    items::ItemsContainerUtils::ModifyItemsInStorage(lost, *items, ItemsManager(), *_account, &_eventManager, kLog);
  });
}

Task<AccountManager::InitializeResult> AccountManager::InitializeAccountWithEquipment() {
  // LoadAccountWithEquipment relies on this gate and mustn't acquire it again: the gate admits one
  // holder, so it would wait for itself.
  const Gate gate = co_await _gate.Acquire();
  InitializeResult result;
  try {
    result = co_await LoadAccountWithEquipment();
  } catch (const std::exception& exception) {
    // An exception leaves `result` as it was made, so the caller sees Success false without an
    // Error.
    kLog.Error(exception, "Failed to initialize account");
  }
  co_return result;
}

Task<AccountManager::InitializeResult> AccountManager::LoadAccountWithEquipment() {
  InitializeResult result;
  const meta::GetAccountInfoResponse info = co_await _metaServiceSender.Send(meta::GetAccountInfoRequest());
  if (info.ErrorInfo) {
    kLog.Error("Can't get account info while initialize account (ErrorInfo={ErrorInfo})", info.ErrorInfo->ToString());
    result.Error = info.ErrorInfo;
    co_return result;
  }
  // Overwritten by every successful answer, so a wipe request from an earlier load doesn't linger.
  _partialWipeRequested = info.AccountDto.PartialWipeRequested;
  // When a wipe is due, the result is still a success although nothing was loaded. Callers have to
  // look at PartialWipeRequested as well.
  if (!_partialWipeRequested) {
    const meta::GetEquipmentResponse equipment = co_await _metaServiceSender.Send(meta::GetEquipmentRequest());
    if (equipment.ErrorInfo) {
      kLog.Error("Can't get equipment while initialize account (ErrorInfo={ErrorInfo})",
                 equipment.ErrorInfo->ToString());
      result.Error = equipment.ErrorInfo;
      co_return result;
    }
    // Made before the account is touched, so if this throws, the account keeps its old values and
    // items.
    auto loadout = CreateEquipment(equipment.Equipment, AutoRepairOf(equipment));
    SetValuesFrom(info.AccountDto);
    SetItems(info.AccountDto, std::move(loadout), nullptr);
    // Published after SetItems, so handlers find the equipment in place. InitializeAccount
    // publishes no such event.
    _eventManager.Publish(meta::AccountInitializedEventArgs());
  }
  result.Success = true;
  co_return result;
}

bool AccountManager::InitializeAccount(const meta::GetAllDataForShelterApi::Result& data) {
  _partialWipeRequested = data.AccountDto.PartialWipeRequested;
  if (_partialWipeRequested) return true;
  const items::ItemDto& inventoryItem = data.InventoryDto.ItemDto;
  // An item that the manager already has under this id is reused, so the inventory doesn't exist
  // twice.
  items::Item* known = ItemsManager().Find(inventoryItem.Id);
  const items::ItemPtr inventory =
      known ? known->shared_from_this() : ItemsManager().Create(inventoryItem.Id, inventoryItem.TemplateId);
  // Up to here the account is unchanged, so a failure leaves the earlier data in use.
  if (!inventory || !inventory->IsContainer()) {
    kLog.Error("Can't create inventory from Dto (ItemDto={ItemDto})", inventoryItem);
    return false;
  }
  auto loadout = CreateEquipment(data.EquipmentDto.EquipmentDto, AutoRepairOf(data.EquipmentDto));
  SetValuesFrom(data.AccountDto);
  kLog.Debug("Applying changes to inventory while initialize account (inventoryId={inventoryId})", inventory->Id());
  meta::InventoryManagerUtils::ApplyInventory(*inventory, data.InventoryDto, ItemsManager());
  SetItems(data.AccountDto, std::move(loadout), inventory);
  // Replaces the list of an earlier load, also when the new data has none.
  MoveItemsToInventoryAfterSessionIds = data.MoveItemsToInventoryAfterSessionIds;
  return true;
}

std::unique_ptr<items::Equipment> AccountManager::CreateEquipment(const items::EquipmentDto& equipmentDto,
                                                                  const items::EquipmentAutoRepairData& autoRepair) {
  auto equipment = items::EquipmentFactory::CreateEquipment(ItemsManager(), _equipmentSettingsRepository, equipmentDto);
  // Follows the creation, so an exception from the factory leaves the known repair times alone.
  SetAutoRepair(autoRepair);
  return equipment;
}

void AccountManager::SetValuesFrom(const meta::AccountDto& accountDto) {
  _account->SetNickname(accountDto.Nickname);
  _account->SetNextPossibleNicknameChangeAtUtc(accountDto.NextPossibleNicknameChangeAtUtc);
  _account->SetAuthChipTemplateId(accountDto.AuthChipTemplateId);
  _account->ExternalLoginProvider = accountDto.ExternalLoginProvider;
}

void AccountManager::SetItems(const meta::AccountDto& accountDto, std::unique_ptr<items::Equipment> equipment,
                              items::ItemPtr inventory) {
  auto accountItems = std::make_unique<AccountItems>(_itemStatusProvider, std::move(equipment), std::move(inventory));
  // The account has to switch to the new provider before the next assignment destroys the old
  // AccountItems, which own the previous provider, equipment and inventory.
  _account->InitializeFrom(accountDto.ExperienceDto, accountDto.SkillsDto, accountItems->Provider,
                           &accountDto.Counters);
  _accountItems = std::move(accountItems);
}

void AccountManager::RemoveEquipment() {
  if (_account) _account->RemoveEquipment();
}

// --- AccountContext

void AccountManager::SetAccountContext(std::shared_ptr<meta::AccountContext> context) {
  // `context` mustn't be null. At most one of the two sources below applies: SetAutoRepair fills
  // _equipmentAutoRepairData only while there is no context, and this method empties it. The old
  // context is read here, so it is replaced last.
  items::EquipmentAutoRepairData& autoRepairData = context->GetAutoRepairData();
  if (_accountContext) autoRepairData.SetFrom(_accountContext->GetAutoRepairData());
  if (const auto received = std::exchange(_equipmentAutoRepairData, std::nullopt)) autoRepairData.SetFrom(*received);
  _accountContext = std::move(context);
}

void AccountManager::SetAutoRepair(const items::EquipmentAutoRepairData& data) {
  if (_accountContext) {
    _accountContext->GetAutoRepairData().SetFrom(data);
  } else {
    // Only the latest data is kept until SetAccountContext collects it.
    _equipmentAutoRepairData = data;
  }
}

// --- Battle sessions

void AccountManager::OnAccountConnectedMessageSent() {
  // A new battle makes the old cancellation pointless, so whoever waits for it is released.
  ForgetCancelledSession();
  if (_accountContext) _accountContext->CurrentSession.emplace();
}

Task<meta::GetSessionForReconnectHttpResponse> AccountManager::CheckLastSession() {
  const meta::GetSessionForReconnectHttpResponse response =
      co_await _metaServiceSender.Send(meta::GetSessionForReconnectHttpRequest());
  if (response.ErrorInfo) {
    kLog.Error("Got error while check last session (report={report})", response.ErrorInfo->ToString());
  } else if (response.SessionServerInformation) {
    kLog.Trace("Got last session (information={information})", response.SessionServerInformation->ToString());
  } else if (_accountContext) {
    // Only an answer without error and without a server proves that no session is left. After an
    // error CurrentSession stays, as nothing is known.
    _accountContext->CurrentSession.reset();
  }
  co_return response;
}

Task<> AccountManager::CancelLastSession() {
  if (_accountContext) _accountContext->CurrentSession.reset();
  _cancelSessionAttemptsLeft = _cancelSessionAttemptsMax->IntValue();
  // Nothing is sent here. Min lies before any current time, so the next Tick that gets the gate
  // sends the first request.
  _cancelSessionNextRefresh = UtcTime::Min();
  return _cancelSession.emplace().GetTask();
}

bool AccountManager::IsCancelDue(UtcTime now) {
  // The time is Max while there is nothing to cancel, which makes this the usual exit.
  if (_cancelSessionNextRefresh >= now) return false;
  // Tested before the count goes down, so 10 allows the first request and ten repeats. The next
  // due call finds -1 and gives up, which completes the caller's task.
  if (_cancelSessionAttemptsLeft < 0) {
    kLog.Error("Can't cancel session due to hang");
    CompleteCancel();
    return false;
  }
  --_cancelSessionAttemptsLeft;
  // The pause counts from sending, not from the answer. A slow answer still can't overlap with the
  // next request, because SendCancel holds the gate.
  _cancelSessionNextRefresh = now + _cancelSessionRefreshTimeout->FloatValue();
  return true;
}

// The unnamed parameter lives as long as the coroutine and keeps the gate closed until the answer
// has been handled.
Task<> AccountManager::SendCancel(Gate /*gate*/) {
  const meta::CancelLastSessionResponse response = co_await _metaServiceSender.Send(meta::CancelLastSessionRequest());
  if (response.ErrorInfo) {
    kLog.Error("Got error while cancel last session (ErrorInfo={ErrorInfo})", response.ErrorInfo->ToString());
    // An error ends the polling at once, without using up the remaining attempts.
    co_return CompleteCancel();
  }
  // An answer without a state compares unequal, so it counts as not waiting.
  _awaitsCancelledSession = response.State == meta::SessionState::CancelationRequested;
  if (_awaitsCancelledSession) co_return;  // Tick asks again later
  if (!response.State) {
    kLog.Warn("Maybe session already finished");
  } else if (response.State != meta::SessionState::CancelationCompleted) {
    kLog.Error("Unexpected state (state={state})", *response.State);
  }
  // Missing and unexpected states end the polling too, so that the caller of CancelLastSession
  // doesn't wait for an answer that may never come.
  CompleteCancel();
}

// Does nothing harmful when nobody waits. The timer and the source are cleared before TrySet, so
// code that resumes from it can start a new cancellation without having it wiped here.
void AccountManager::CompleteCancel() {
  _cancelSessionNextRefresh = UtcTime::Max();
  if (auto cancelSession = std::exchange(_cancelSession, std::nullopt)) cancelSession->TrySet();
}

void AccountManager::ForgetCancelledSession() {
  // CompleteCancel alone leaves this flag, so after giving up, AwaitsCancelledSession still tells
  // that the session is unfinished.
  _awaitsCancelledSession = false;
  CompleteCancel();
}

// --- Changes that the player asks for

Task<meta::SetAccountNicknameResult> AccountManager::ChangeNickname(std::string changedNickname) {
  meta::SetAccountNicknameRequest request;
  request.Nickname = changedNickname;
  const meta::SetAccountNicknameResponse response = co_await _metaServiceSender.Send(request);
  meta::SetAccountNicknameResult result;
  if (response.Result) result = *response.Result;
  // Overrides even a Success in the result when an error came with it. This also guards the use of
  // _account below.
  if (!response.Result || response.ErrorInfo || !_account) result.Status = meta::SetAccountNicknameStatus::Failed;
  if (result.Status == meta::SetAccountNicknameStatus::Success) {
    _account->SetNickname(std::move(changedNickname));
    _eventManager.Publish(meta::AccountNicknameChangedEventArgs());
  }
  co_return result;
}

bool AccountManager::IsMoveItemsToInventoryAfterSessionEnabled(std::optional<DeclinedEvent>& eventWithReason) const {
  eventWithReason.reset();
  const items::Equipment* equipment = _account ? _account->GetEquipment() : nullptr;
  int found = 0;
  if (MoveItemsToInventoryAfterSessionIds)
    for (const core::UniqueId& itemId : *MoveItemsToInventoryAfterSessionIds) {
      if (equipment && equipment->ContainsItem(itemId)) {
        ++found;
      } else {
        kLog.Error("Can't find item in equipment for moving (itemId={itemId})", itemId);
      }
    }
  // One item that is still equipped is enough: of three ids with two missing, `found` is 1 and the
  // offer stands. It also proves that `equipment` isn't null.
  if (found > 0) {
    const auto& requirements = equipment->Settings().MoveItemsToInventoryAfterSessionSettings.UiUnlockRequirements;
    if (!requirements) return true;
    // Without a context the requirements can't be checked, so the answer falls through to
    // NothingToShow.
    if (_accountContext) {
      const auto accountItems = _accountContext->GetAccountItemsForUnlockRequirementsCheck();
      if (requirements->IsCompatible(accountItems.Items, items::FilterPolicy::WithAny)) return true;
      eventWithReason.emplace(DeclinedEvent::Reasons::BlockedByRequirements);
      return false;
    }
  }
  eventWithReason.emplace(DeclinedEvent::Reasons::NothingToShow);
  return false;
}

bool AccountManager::ModifyItemsInStorage(std::span<const core::UniqueId> removedItemIds,
                                          std::span<const items::ItemDto> changedItems) {
  // Stays false unless the change runs and reports success.
  bool isApplied = false;
  ApplyState([&] {
    isApplied = items::ItemsContainerUtils::ModifyItemsInStorage(removedItemIds, changedItems, ItemsManager(),
                                                                 *_account, &_eventManager, kLog);
  });
  return isApplied;
}

Task<> AccountManager::AccountReset::Run(meta::IAuthServiceSender& authServiceSender, std::function<void()> quit) {
  const meta::ResetAccountResponse response = co_await authServiceSender.Send(meta::ResetAccountRequest());
  if (!response.Success) {
    kLog.Error("Can't reset account (ErrorInfo={ErrorInfo})",
               response.ErrorInfo ? response.ErrorInfo->ToString() : std::string());
    co_return;
  }
  // Comes before quit, which ends the program. After a refused reset neither happens, and the
  // player goes on with the account.
  core::AccountPreferences::Shared().Reset();
  quit();
}

// --- Items that operations have locked

void AccountManager::OnItemChanged(const items::ItemChangedEventArgs& eventArgs) {
  const items::Item* item = _itemsManager ? _itemsManager->Find(eventArgs.ItemId) : nullptr;
  const auto* base = item ? item->GetComponent<items::BaseComponent>() : nullptr;
  if (!base || !base->ParticipateInOperation()) return;
  // The same id may be added several times. That does no harm: UnlockItems releases the item at
  // the first entry and drops the others, as they no longer find an operation.
  _lockedItems.push_back(eventArgs.ItemId);
  _nearestLockedItemEnds = std::min(_nearestLockedItemEnds, base->ParticipateInOperation()->GetEndDateTime());
}

void AccountManager::UnlockItems(UtcTime now) {
  // Lets most ticks skip the list. If operations end at 10 and 20, nothing happens until the time
  // passes 10; at 15 the first item is released and the nearest end becomes 20.
  if (_nearestLockedItemEnds >= now) return;
  _nearestLockedItemEnds = UtcTime::Max();
  std::erase_if(_lockedItems, [&](const core::UniqueId& itemId) {
    items::Item* item = _itemsManager->Find(itemId);
    auto* base = item ? item->GetComponent<items::BaseComponent>() : nullptr;
    // Items that are gone, or that something else has released, just leave the list.
    if (!base || !base->ParticipateInOperation()) return true;
    const UtcTime end = base->ParticipateInOperation()->GetEndDateTime();
    if (end >= now) {
      _nearestLockedItemEnds = std::min(_nearestLockedItemEnds, end);
      return false;
    }
    // The lock is removed locally, without waiting for the meta server. An equipped item also asks
    // for fresh equipment, which the same Tick requests right after this method.
    base->SetParticipateInContinuousOperation(std::nullopt);
    const items::Equipment* equipment = _account->GetEquipment();
    _updateEquipmentOnlyRequested |= equipment && equipment->IsEquipped(itemId);
    return true;
  });
}

// --- Updates from the meta server

void AccountManager::Tick() {
  const auto deltaTime = static_cast<float>(_sinceLastTick.Seconds());
  _sinceLastTick.Restart();
  const UtcTime now = core::DateTimeUtils::UtcNow();
  // Runs before the gate is tried, so the context keeps its time while a request is under way.
  if (_accountContext) _accountContext->Tick(deltaTime, now);

  Gate gate = _gate.TryAcquire();
  // Doesn't wait for the gate. The flags and times remain, so a later tick catches up.
  if (!gate) return;
  if (IsCancelDue(now)) {
    // Cancelling goes first; unlocking and updates wait for a later tick. The gate moves into the
    // task, which releases it when it ends.
    SendCancel(std::move(gate));
    return;
  }
  UnlockItems(now);
  if (_updateEquipmentOnlyRequested || _updateAllRequested) Refresh(std::move(gate));
}

Task<> AccountManager::Refresh(Gate /*gate*/) {
  // Cleared before the request, so an event that arrives during it sets the flag again and leads
  // to another refresh.
  _updateEquipmentOnlyRequested = false;
  const meta::GetEquipmentSlotsOnlyResponse equipment =
      co_await _metaServiceSender.Send(meta::GetEquipmentSlotsOnlyRequest());
  if (equipment.ErrorInfo) {
    kLog.Error("Can't get slots only equipment (ErrorInfo={ErrorInfo})", equipment.ErrorInfo->ToString());
  } else {
    UpdateEquipmentSlotsOnly(equipment);
  }
  _eventManager.Publish(core::ResponseUpdateAutoRepairEventArgs());  // even after an error, as others wait for it
  // Read only after the equipment answer, so a full update asked for in the meantime is still
  // served by this run.
  if (!std::exchange(_updateAllRequested, false)) co_return;
  co_await RefreshInventoryPages();
}

// Takes no gate, because Refresh already holds it when it calls this and would otherwise wait for
// itself.
Task<> AccountManager::RefreshInventoryPages() {
  const meta::GetInventoryConfigurationUpdateResponse inventory =
      co_await _metaServiceSender.Send(meta::GetInventoryConfigurationUpdateRequest());
  if (inventory.ErrorInfo) {
    kLog.Error("Can't get inventory configuration (ErrorInfo={ErrorInfo})", inventory.ErrorInfo->ToString());
  } else {
    UpdateInventoryConfiguration(inventory.Inventory);
  }
}

void AccountManager::UpdateEquipmentSlotsOnly(const meta::EquipmentResponse& data) {
  // Stored even when the account has no equipment to update.
  SetAutoRepair(AutoRepairOf(data));
  if (items::Equipment* equipment = _account->GetEquipment()) {
    kLog.Debug("Applying changes to equipment while update equipment configuration (equipmentId={equipmentId})",
               equipment->Id());
    ApplyState([&] { items::EquipmentFactory::ApplyChanges(ItemsManager(), *equipment, data.Equipment); });
    // These events also reach OnItemChanged, which puts body parts that are part of an operation
    // back on the list of locked items.
    for (const items::EquipmentSlotType slotType : equipment->Settings().BodyPartSlots)
      if (const items::Item* bodyPart = equipment->GetItemFromSlot(slotType)) {
        items::ItemChangedEventArgs changed;
        changed.ItemId = bodyPart->Id();
        _eventManager.Publish(std::move(changed));
      }
    _eventManager.Publish(core::AccountHealthChangedEventArgs());
  }
}

void AccountManager::UpdateInventoryConfiguration(const items::InventoryDto& data) {
  const items::IItemsContainer* container = _account->GetInventory();
  if (!container) {
    kLog.Error("Can't find inventory to update");
    return;
  }
  items::Item& inventory = *container->Owner();
  kLog.Debug("Applying changes to inventory while update inventory configuration (inventoryId={inventoryId})",
             inventory.Id());
  // The events follow the change, so their handlers read the new pages.
  ApplyState([&] { meta::InventoryManagerUtils::ApplyInventory(inventory, data, ItemsManager()); });
  _eventManager.Publish(meta::AccountInventoryChangedEventArgs());
  _eventManager.Publish(items::ContainerChangedEventArgs(inventory.Id()));
}

}  // namespace net
