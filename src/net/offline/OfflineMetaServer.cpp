/*
 * Keeps the accounts of the offline server in memory and drives them. CreateAccount loads an
 * account, FillAccount builds its parts, CatchUp makes up for missed time, and after that the
 * account is entered in the storage, the account table and the market. Tick advances the accounts,
 * delivers their events, saves what is due, runs the market and about once a second drops players
 * who have left. Requests take the same semaphore through LockContext, so a tick doesn't run in
 * the middle of one. Removing an account also takes its lots off the market.
 */
#include "net/offline/OfflineMetaServer.h"

#include <algorithm>
#include <vector>

#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "items/account/LeaderboardAccountCounters.h"
#include "items/attributes/AttributeData.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/data/GameplayConstantsData.h"
#include "items/data/UnclassifiedGameParametersData.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/mailbox/MailboxUtils.h"
#include "meta/account/AccountManagerUtils.h"
#include "meta/equipment/EquipmentManagerUtils.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/missions/GlobalMapMissionManagerUtils.h"
#include "meta/notifications/NotificationManagerUtils.h"
#include "meta/quests/QuestEventHandler.h"
#include "meta/quests/objectives/QuestObjective.h"
#include "meta/session/AccountFinishedSessionHandler.h"
#include "meta/shelter/InventoryManagerUtils.h"
#include "meta/shelter/ShelterModuleManagerUtils.h"
#include "meta/shops/ShoppingManagerUtils.h"
#include "net/NetworkConfigVars.h"
#include "net/offline/OfflineAccount.h"
#include "net/session/ISessionServer.h"

namespace net {

using core::UniqueId;

namespace {

const engine::Logger kLog = engine::Logger::Get("OfflineMetaServer");

constexpr int32_t kOpponentsCount = 200;    // in the leaderboards
constexpr double kRequestTimeout = 60'000;  // milliseconds
// The time for which an account stays after its last use once its player has left, so that late
// reports of a raid still find it.
constexpr double kSecondsForReports = 30;
// One second. ForgetWhoHasLeft runs at the same pace.
constexpr engine::Duration kQuestTimeChangedFrequency = engine::Duration::FromTicks(engine::Duration::kTicksPerSecond);

// These pointers are null until RegisterConfigVars has run, and the code below uses them without a
// check, so the variables have to be registered before the first account is made.
core::ConfigVar* _disableTutorialQuests;
core::ConfigVar* _alwaysAvailableQuests;
core::ConfigVar* _forceBuildShelterModuleFirstLevel;
core::ConfigVar* _emulateSessionForReconnect;
core::ConfigVar* _offlineServerAddress;
core::ConfigVar* _offlineMapName;

// Subscribes everything that handles events of an account.
void SubscribeToEvents(OfflineAccount& account, core::ILoadableRepositoryManager& repositories) {
  OfflineAccountContext& context = *account.Context;
  // Kept in the account, because its subscription is still in use after this function has
  // returned.
  auto& deathGifts = account.DeathGifts.emplace(context, *repositories.GetRepository<meta::IDeathGiftDataRepository>(),
                                                context.GetRepositories().ItemTemplates);
  core::MetaEventManagerUtils::SubscribeToEvents(
      account.EventManager,
      {.DeathGift = [&](core::MetaEventManager& eventManager) { deathGifts.SubscribeToEvents(eventManager); },
       .Quest =
           [&](core::MetaEventManager& eventManager, std::function<void()> onUpdate) {
             // Shared, so that the subscriptions can keep the handler alive after this function.
             // The context is captured by reference and therefore has to live as long as they do;
             // it is in the same account as the event manager.
             const auto handler = std::make_shared<meta::QuestEventHandler>(
                 context, [&context] { return meta::QuestManagerUtils::CreateStageProgressChecker(context); });
             meta::QuestEventHandler::SubscribeToEvents(
                 handler, eventManager, eventManager, [onUpdate](const core::SharedEvent&) { onUpdate(); }, &context);
           },
       .Inventory =
           [&](core::MetaEventManager& eventManager) {
             meta::InventoryManagerUtils::SubscribeToEvents(eventManager, context);
           },
       .Notification =
           [&](core::MetaEventManager& eventManager) {
             meta::NotificationManagerUtils::SubscribeToEvents(eventManager, context);
           },
       .Equipment =
           [&](core::MetaEventManager& eventManager) {
             meta::EquipmentManagerUtils::SubscribeToEvents(eventManager, context, repositories);
           }});
}

// Finds another place in the stash for stored items that no longer fit into their old ones: a new version of the game
// can have larger items. Those without any place come by letter. They stay in the items manager, where the storage
// looks for items that are lost.
void PlaceAgain(OfflineAccount& account, const items::GameplayConstantsData& constants) {
  items::IItemsManager& manager = account.ItemsManager;
  std::vector<items::ItemPtr> homeless;
  for (const auto* stored :
       {&account.Source.InventoryDto.ItemsContainerDto.Items, &account.Source.EquipmentDto.Items}) {
    if (!*stored) continue;
    // Works on a copy, because the parent may be cleared below and the stored data should keep its
    // own.
    for (items::ItemDto dto : **stored) {  // containers come before their content
      // Skips items that the equipment or the stash has already made. For the others it first
      // tries the old place, which needs the parent to exist.
      if (manager.Find(dto.Id) || (manager.Find(dto.ParentId) && manager.Create(dto))) continue;
      // Without a parent the item needs no place. A bag that no longer fits is made this way, and
      // its content, which comes later in the list, then finds the bag as its parent and goes back
      // into it.
      dto.ParentId = UniqueId::Empty;
      if (items::ItemPtr item = manager.Create(dto)) homeless.push_back(std::move(item));
    }
  }
  const auto reward = std::make_shared<items::ItemsReward>();
  // Runs after the items have been made, so that a container moves into the stash, or into the
  // letter, together with its content.
  for (const items::ItemPtr& item : homeless)
    if (!items::ItemsContainerUtils::AddItemInNestedContainer(*account.Inventory->Container(), *item))
      reward->Items.push_back(items::ItemFactory::CreateDtoWithContainerFrom(*item));
  if (reward->Items.empty()) return;
  const items::LetterDescription& letter = constants.ItemSettings.LetterWithItemsAfterRebalance;
  // The letter goes into the stored mailbox, since FillAccount makes the live one from it later.
  account.Source.MailboxDto.Letters.push_back(items::MailboxUtils::CreateLetter(
      {{reward}, items::MailboxUtils::CreateEternalLetter(letter.From, letter.Message)}));
}

}  // namespace

void OfflineMetaServer::RegisterConfigVars(core::ConfigVarManager& vars) {
  OfflineAccountStorage::RegisterConfigVars(vars);
  vars.RegisterConfigVar(_disableTutorialQuests, {"offline.disable_tutorial_quests", "false",
                                                  "Disable tutorial quests to accept automatically"});
  vars.RegisterConfigVar(_alwaysAvailableQuests,
                         {"offline.all_quests_active_on_start", "false", "All quests becomes active from start"});
  vars.RegisterConfigVar(_forceBuildShelterModuleFirstLevel,
                         {"offline.shelter.force_build_shelter_module_first_level", "false",
                          "Force build first level of all modules (ignore requirements)"});
  vars.RegisterConfigVar(_emulateSessionForReconnect, {"matchmaker.offline_emulate_session_for_reconnect", "false",
                                                       "Emulate reconnect after restart"});
  vars.RegisterConfigVar(_offlineServerAddress, {"matchmaker.offline_server_address", "127.0.0.1", ""});
  vars.RegisterConfigVar(_offlineMapName, {"matchmaker.offline_map_name", "NetworkSampleScene",
                                           "Name of map scene for battle session for offline mode"});
}

// Reads the variables on each call, so a changed value counts for contexts that are made
// afterwards.
meta::AccountContext::Options OfflineMetaServer::GetContextOptions(bool isAuthoritative) {
  return {isAuthoritative, _disableTutorialQuests->BoolValue(), _alwaysAvailableQuests->BoolValue()};
}

// The members take their references from _services, not from the parameter, which has been moved
// from by then.
OfflineMetaServer::OfflineMetaServer(Services services)
    : _services(std::move(services)),
      _market(_services.Repositories.ItemTemplates, _services.UnclassifiedGameParameters, _services.MarketConfiguration,
              _services.TypeResolver),
      _storage(_services.Repositories.LoadableRepositoryManager, _services.TypeResolver, _market),
      _lastQuestTimeChanged(core::DateTimeUtils::UtcNow()) {
  _leaderboardManager.GenerateTop(kOpponentsCount);
}

OfflineMetaServer::~OfflineMetaServer() {
  // The body runs before the members are destroyed, so EndTasks still finds the accounts, the
  // market and the storage.
  EndTasks();
}

void OfflineMetaServer::Dispose() {
  for (const auto& [accountId, account] : _accounts) _storage.SaveAtEnd(*account);
}

// The caller keeps the guard for the whole request, as its end frees the semaphore. After 60
// seconds of waiting this throws, so a returned guard does hold the lock.
engine::Task<engine::Semaphore::Guard> OfflineMetaServer::LockContext() {
  engine::Semaphore::Guard lock = co_await _requests.AcquireFor(kRequestTimeout);
  if (!lock) throw engine::Error("Can not get semaphore");
  co_return lock;
}

void OfflineMetaServer::Tick() {
  // Doesn't wait: a request may keep the lock over several frames, and waiting here would hold up
  // the thread that has to finish it.
  const engine::Semaphore::Guard lock = _requests.TryAcquire();
  if (!lock) return;
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  // The stopwatch restarts only in ticks that got the lock, so no time is lost: if a request
  // blocks the ticks for half a second, the next one passes on about 0.5.
  const auto elapsed = static_cast<float>(_sinceLastTick.Seconds());
  _sinceLastTick.Restart();
  const bool hasQuestTimeChanged = now - _lastQuestTimeChanged > kQuestTimeChangedFrequency;
  if (hasQuestTimeChanged) _lastQuestTimeChanged = now;
  for (const auto& [accountId, account] : _accounts) {
    TickAccount(*account, elapsed, now);
    // Published before ProcessEvents, so that quests hear of it in this tick, and before the save,
    // which then includes what the events changed.
    if (hasQuestTimeChanged) meta::QuestManagerUtils::PublishQuestTimeChanged(account->EventManager, now);
    account->Context->ProcessEvents();
    _storage.SaveIfDue(*account);
  }
  // An account can't be made without design data, so with one loaded the market may count its
  // lots. The lots belong to loaded accounts, which is why SendLetter finds the receiver.
  if (!_accounts.IsEmpty()) {
    _market.Tick([this](const UniqueId& accountId, items::LetterToSendDescription letter) {
      SendLetter(accountId, std::move(letter));
    });
  }
  // Comes after the loop, because it erases entries of the table that the loop goes through.
  if (hasQuestTimeChanged) ForgetWhoHasLeft();
}

// Asks for a save when a craft or the automatic repair has ended. Both are counted together: two
// busy benches and a repair make 3, and if one bench finishes in this tick, 2 is less than 3. A
// finished bench is no longer in the state Crafting, and a finished repair has no end time any
// more.
void OfflineMetaServer::TickAccount(OfflineAccount& account, float elapsed, engine::UtcTime now) {
  const auto countRunning = [&] {
    return std::ranges::count(account.Context->CraftBenches(), meta::CraftBenchStatus::Crafting,
                              &meta::CraftBenchDto::Status) +
           account.AutoRepairData.AutoRepairWillBeDoneAtUtc.has_value();
  };
  const auto before = countRunning();
  account.Context->Tick(elapsed, now);
  if (countRunning() < before) RequestSaveSoon(account.Account->GetId());
}

// Sets a mark and no more, since a raid may still need the account; ForgetWhoHasLeft removes it
// later. An unknown id is ignored.
void OfflineMetaServer::AccountLeft(const UniqueId& accountId) {
  if (const AccountPtr* account = _accounts.Find(accountId)) (*account)->HasLeft = true;
}

void OfflineMetaServer::FinishedRaid(const UniqueId& accountId) {
  if (const AccountPtr* account = _accounts.Find(accountId)) (*account)->HasFinishedRaid = true;
}

// Guests keep nothing, and begin each raid anew.
static bool HasRaidOfGuestEnded(const OfflineAccount& account) {
  // Leaving isn't enough: a guest who left without finishing the raid keeps his account for now,
  // and with it what he carries.
  return account.HasLeft && !account.IsKept && account.HasFinishedRaid;
}

// Gathers the equipment of guests whose raid is over into one flat list. The accounts stay loaded,
// so further calls give the same items again until the accounts are removed.
std::vector<items::ItemDto> OfflineMetaServer::GetItemsOfGuests() const {
  std::vector<items::ItemDto> items;
  for (const auto& [accountId, account] : _accounts) {
    if (!HasRaidOfGuestEnded(*account)) continue;
    const items::EquipmentDto equipment = account->Context->GetEquipmentDto(false);
    if (equipment.Items) items.insert(items.end(), equipment.Items->begin(), equipment.Items->end());
  }
  return items;
}

// Removes accounts of players who have left, except those of a raid: its battle server needs them until shortly after
// the end.
void OfflineMetaServer::ForgetWhoHasLeft() {
  // Compares the battle state with that of the last call. A battle that has just begun restarts
  // its stopwatch, and one that has just ended gives the loaded accounts a fresh 30 seconds.
  const bool isInBattle = IsServerBattleState();
  if (isInBattle && !_wasServerBattleState) _sinceBattleBegan.Restart();
  if (!isInBattle && _wasServerBattleState)
    for (const auto& [accountId, account] : _accounts) account->SinceLastUse.Restart();  // the last reports will come
  _wasServerBattleState = isInBattle;
  // Collected first, because RemoveAccount erases from the table that the loop below reads.
  std::vector<UniqueId> left;
  for (const auto& [accountId, account] : _accounts) {
    const double unused = account->SinceLastUse.Seconds();
    // During a battle, an account used since its beginning counts as part of it. With a battle of
    // 600 seconds, an account last used 700 seconds ago can go, and one used 500 seconds ago
    // stays. Changes that are not yet saved also keep an account loaded.
    if (account->HasLeft && unused > kSecondsForReports && !_storage.IsUnsaved(accountId) &&
        (!isInBattle || unused > _sinceBattleBegan.Seconds()))
      left.push_back(accountId);
  }
  for (const UniqueId& accountId : left) {
    RemoveAccount(accountId);
    // Without this, a player who comes back would be given the session of his old match.
    _accountGotMatch.Erase(accountId);
  }
}

// Also takes the account's lots off the market, because only loaded accounts can be paid.
void OfflineMetaServer::RemoveAccount(const UniqueId& accountId) {
  // Contexts handed out by GetAccountContext share ownership, so the account itself lives on until
  // the last of them is released.
  _accounts.Erase(accountId);
  _market.RemoveTrader(accountId);
}

// --- Accounts

std::optional<UniqueId> OfflineMetaServer::CreateContextAndGetAccountId(
    core::ExternalLoginProvider externalLoginProvider, const std::optional<UniqueId>& accountId) {
  // Callers get one kind of failure: an exception and a missing account both end as an empty
  // result, with the reason in the log.
  try {
    const AccountPtr account = CreateAccount(externalLoginProvider, accountId);
    if (account) return account->Account->GetId();
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Got error while CreateContextInternal");
  }
  return std::nullopt;
}

OfflineMetaServer::AccountPtr OfflineMetaServer::CreateAccount(core::ExternalLoginProvider externalLoginProvider,
                                                               const std::optional<UniqueId>& accountId) {
  const core::ILoadableRepositoryManager& repositories = _services.Repositories.LoadableRepositoryManager;
  if (repositories.GetRepository<items::IUnclassifiedGameParametersDataRepository>()
          ->GetData()
          .DefaultShelterItemTemplateId.IsEmpty()) {
    kLog.Error("Default shelter template ID is empty");
    return nullptr;
  }
  const auto account = std::make_shared<OfflineAccount>(_services.Repositories.ItemTemplates,
                                                        *repositories.GetRepository<items::IAttributeDataRepository>());

  // An account deleted earlier in this run is still held in memory, and the storage gets that
  // state too. The pointer is valid until the entry is erased at the end.
  const meta::OfflineAccountContextSource* deleted = accountId ? _deletedAccounts.Find(*accountId) : nullptr;
  const items::ItemPtr specialSafeStash = _storage.Load(*account, accountId, deleted);
  _storage.AddLetterFromFile(*account);
  // Checked after loading, because the id comes from the loaded data and accountId may be empty. A
  // second copy of a loaded account would compete with the first one.
  if (_accounts.Has(account->Source.AccountDto.AccountId)) throw engine::Argument("accountId");
  FillAccount(*account, externalLoginProvider, specialSafeStash.get());
  CatchUp(account);

  // The account is entered from here on, so an exception in the steps above leaves no unfinished
  // account in the table or on the market.
  _storage.Keep(*account);
  _accounts.Add(account->Account->GetId(), account);
  _market.AddTrader(account->Source);
  // Erased last: if a step above fails, the deleted state is still there for another try.
  _deletedAccounts.Erase(account->Account->GetId());
  return account;
}

// Builds the parts in the order in which they need each other: shelter, equipment and stash make
// the items, the items provider needs equipment and stash, the account needs the provider, and the
// context needs them all. Events are connected at the end.
void OfflineMetaServer::FillAccount(OfflineAccount& account, core::ExternalLoginProvider externalLoginProvider,
                                    items::Item* specialSafeStash) {
  const auto& repositories = _services.Repositories;
  core::ILoadableRepositoryManager& manager = repositories.LoadableRepositoryManager;
  meta::OfflineAccountContextSource& source = account.Source;
  const meta::AccountDto& stored = source.AccountDto;

  account.Shelter = meta::ShelterModuleManagerUtils::Initialize(stored.AccountId, source.ShelterItemDto, manager,
                                                                account.EventManager, account.ItemsManager,
                                                                _forceBuildShelterModuleFirstLevel->BoolValue());
  account.Equipment = items::EquipmentFactory::CreateEquipment(
      account.ItemsManager, *manager.GetRepository<items::IEquipmentSettingsRepository>(), source.EquipmentDto);
  account.Inventory = meta::InventoryManagerUtils::GetInventoryItem(source.InventoryDto, account.ItemsManager);
  if (!account.Inventory) throw engine::Error("The stash of the account can't be made");
  // Needs the equipment and the stash, since only after both are made does a missing item show
  // that it lost its place. It also has to come before the mailbox is made, for the sake of its
  // letter.
  PlaceAgain(account, repositories.GameplayConstants.GetData());
  items::EquipmentUtils::TryToReplaceDefaultSafeStash(*account.Equipment, specialSafeStash);
  items::EquipmentUtils::TryToReplaceCraftedItemsToOrigin(
      stored.PartialWipeRequested && stored.PartialWipeRequested->EquipmentIgnoresPartialWipe, *account.Equipment,
      account.ItemsManager);
  account.ItemsProvider.emplace(account.ItemStatusProvider, account.Equipment.get(), account.Inventory->Container());
  account.Account = meta::AccountManagerUtils::InitializeAccount(
      {.AccountId = stored.AccountId,
       .Nickname = stored.Nickname,
       .NextPossibleNicknameChangeAtUtc = stored.NextPossibleNicknameChangeAtUtc,
       .Experience = {stored.ExperienceDto.ExperiencePoints, stored.ExperienceDto.Level},
       .Skills = {stored.SkillsDto.SkillPointsCount, stored.SkillsDto.Skills},
       .Counters = stored.Counters},
      _services.ExperienceCalculator, repositories.ItemTemplates, *account.ItemsProvider);
  if (!account.Account) throw engine::InvalidOperation("The design data lacks what accounts need");
  // A call without a provider, such as the one in ResetAccount, keeps the stored one.
  account.Account->ExternalLoginProvider =
      externalLoginProvider == core::ExternalLoginProvider::None ? stored.ExternalLoginProvider : externalLoginProvider;
  _leaderboardManager.UpdateNickname(stored.AccountId, stored.Nickname);
  // Made from the stored mailbox after PlaceAgain, which may have added a letter to it.
  account.Mailbox = items::Mailbox(source.MailboxDto);

  OfflineAccountContext& context = account.Context.emplace(
      meta::AccountContext::Parts{*account.Account, account.AttributeHost, *account.Shelter, account.AutoRepairData,
                                  account.ItemsManager, account.EventManager, account.Mailbox,
                                  source.AccountNotifications, source.AccountQuests, source.AccountShops,
                                  source.AccountPricelists, source.Missions, nullptr},
      repositories, _services.ExperienceCalculator, GetContextOptions(true), account.EventManager);
  context.InitializeCraftBenches(source.CraftBenchDataList);
  context.SetMoveItemsToInventoryAfterSessionIds(source.MoveItemsToInventoryAfterSessionIds);
  context.DailyCountersCheckedAtUtc = source.DailyCountersCheckedAtUtc;
  context.LastLoginLocalDateTimeDelta = engine::LocalOffset();
  context.RefreshActiveQuestsProgress = true;  // design data of quests may have changed since the account was stored
  meta::ShoppingManagerUtils::GetShops(context, context.ShopTemplateRepositoryUpdatedAtUtc);
  context.RefreshAttributeHost();
  // Handlers are connected before ProcessEvents, so that events waiting from the steps above can
  // reach them.
  SubscribeToEvents(account, manager);
  context.ProcessEvents();
  if (!_emulateSessionForReconnect->BoolValue()) return;
  // For trying out a reconnect: the account looks as if it were already connected to a running
  // session, under an id made up anew each time.
  context.CurrentSession =
      CreateSession(GetOfflineServerAddress(), GetEditorOfflineMapName(), "SESSION_" + UniqueId::New().ToString());
  context.CurrentSession->State = meta::SessionState::ConnectedAfterStarted;
}

// Makes up for the time in which the program was closed: finishes crafts, ends a raid that the player left early, and
// resets weekly counters.
void OfflineMetaServer::CatchUp(const AccountPtr& account) {
  OfflineAccountContext& context = *account->Context;
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  // The time of the last daily check stands for the time of the last use. Without one, the account
  // counts as not having been away.
  const engine::Duration away = now - context.DailyCountersCheckedAtUtc.value_or(now);
  // If the clock was set back an hour, the difference is -3600 seconds, and the context gets 0
  // instead of a negative time.
  context.Tick(std::max(static_cast<float>(away.Seconds()), 0.0f), now);
  context.ProcessEvents();
  meta::GlobalMapMissionManagerUtils::FinishAbandonedSession(std::string(SessionInfo::NullSessionId), context);
  // Comes before the report, so that the leaderboards don't receive counters of a period that has
  // ended.
  items::LeaderboardAccountCountersUtils::ResetCountersIfNeeded(
      account->Account->Counters().GetOrCreateCounters<items::LeaderboardAccountCounters>());
  meta::AccountFinishedSessionHandler::ReportToLeaderboards({account, &context}, _leaderboardManager);
}

// More than a lookup: it counts as a use of the account, which puts off its removal, and brings
// the attributes up to date. An unknown account gives nullptr and an error in the log.
std::shared_ptr<OfflineAccountContext> OfflineMetaServer::GetAccountContext(const UniqueId& accountId) const {
  const AccountPtr* account = _accounts.Find(accountId);
  if (!account) {
    kLog.Error("No context (accountId={accountId})", accountId);
    return nullptr;
  }
  (*account)->SinceLastUse.Restart();
  (*account)->Context->RefreshAttributeHost();
  // Points to the context but shares ownership of the whole account, because the context works
  // with parts that lie in the account.
  return {*account, &*(*account)->Context};
}

// When another process has saved the account, a client drops its own state and loads the account
// anew. Contexts fetched before belong to the dropped account, so callers have to fetch them
// again.
void OfflineMetaServer::TakeOverRaidResults(const UniqueId& accountId) {
  if (_services.PlayType != PlayType::Client || !_storage.IsSavedByOthers(accountId)) return;
  // Read now, as the account is gone after RemoveAccount.
  const core::ExternalLoginProvider provider = _accounts.At(accountId)->Account->ExternalLoginProvider;
  RemoveAccount(accountId);
  CreateContextAndGetAccountId(provider, accountId);
}

// The account has to be loaded. A save is requested at once, since the goods or money in the
// letter may have left the market already.
void OfflineMetaServer::SendLetter(const UniqueId& accountId, items::LetterToSendDescription letter) {
  meta::MailboxManagerUtils::SendLetter(std::move(letter), *_accounts.At(accountId)->Context);
  RequestSaveSoon(accountId);
}

bool OfflineMetaServer::ResetAccount(const UniqueId& accountId) {
  OfflineAccount& account = *_accounts.At(accountId);
  if (account.IsKept) {
    _storage.SaveAtEnd(account);
    _storage.GiveUpSave();
  }
  // Has to come first, because CreateAccount refuses an id that is still loaded. The reference to
  // the account must not be used after it.
  RemoveAccount(accountId);
  return CreateContextAndGetAccountId(core::ExternalLoginProvider::None, accountId).has_value();
}

void OfflineMetaServer::SaveAndDeleteContext(const UniqueId& accountId) {
  OfflineAccount& account = *_accounts.At(accountId);
  _storage.SaveAtEnd(account);  // the player may end the program before the next login
  // The copy below is taken from the source, so the live state has to be written into it first.
  // CreateAccount finds that copy at the next login.
  _storage.UpdateSource(account);
  _deletedAccounts.Set(accountId, account.Source);
  RemoveAccount(accountId);
}

// Gives access to the stored list itself: changes apply directly, without a request to save, and
// the reference is valid while the account is loaded.
std::vector<std::string>& OfflineMetaServer::PurchasedSkus(const UniqueId& accountId) {
  return _accounts.At(accountId)->Source.PurchasedSkus;
}

// Lets a repeated request get its old response instead of being carried out twice. One response is
// kept per account, so just the latest request is recognized, and a request without an id is not.
// The pointer is valid until the next response is set or the account goes.
const std::string* OfflineMetaServer::GetLastProcessedResponse(const UniqueId& accountId,
                                                               const std::string& requestId) const {
  const AccountPtr* account = requestId.empty() ? nullptr : _accounts.Find(accountId);
  if (!account || (*account)->Context->LastProcessedRequest.RequestId != requestId) return nullptr;
  return &(*account)->Context->LastProcessedRequest.Response;
}

void OfflineMetaServer::SetLastProcessedResponse(const UniqueId& accountId, const std::string& requestId,
                                                 std::string response) {
  const AccountPtr* account = requestId.empty() ? nullptr : _accounts.Find(accountId);
  if (account) (*account)->Context->LastProcessedRequest = {requestId, std::move(response)};
}

// --- Raids

const std::string& OfflineMetaServer::GetOfflineServerAddress() {
  return _offlineServerAddress->Value();
}

const std::string& OfflineMetaServer::GetEditorOfflineMapName() {
  return _offlineMapName->Value();
}

meta::SessionInformation OfflineMetaServer::CreateSession(std::string address, std::string mapName,
                                                          std::string sessionId) {
  return {.SessionServerInformation = {std::move(address), NetworkConfigVars::SessionServerPort()},
          .MapName = std::move(mapName),
          .SessionId = std::move(sessionId)};
}

void OfflineMetaServer::GotMatch(const UniqueId& accountId, meta::SessionInformation sessionInformation) {
  _accountGotMatch.Set(accountId, std::move(sessionInformation));
}

// On a client without a recorded match this returns nullptr, because no session is made up there.
// The pointer leads into the table and is valid until the entry is changed or erased.
const meta::SessionInformation* OfflineMetaServer::AfterGotMatch(const UniqueId& accountId) {
  PrepareForSessionOnDirectConnection(accountId);
  return _accountGotMatch.Find(accountId);
}

void OfflineMetaServer::PrepareForSessionOnDirectConnection(const UniqueId& accountId) {
  const AccountPtr* known = _accounts.Find(accountId);
  // A player of this machine who left before he came into the raid has saved at home what he brings now.
  if (known && (HasRaidOfGuestEnded(**known) || ((*known)->HasLeft && _storage.IsSavedByOthers(accountId)))) {
    // Dropped so that a server loads the account anew below. The match has to go too, or the next
    // check would return early and leave the player without an account.
    RemoveAccount(accountId);
    _accountGotMatch.Erase(accountId);
  }
  // A client doesn't prepare a session, and a match that is already known keeps its session, so
  // repeated calls change nothing.
  if (_services.PlayType == PlayType::Client || _accountGotMatch.Has(accountId)) return;
  if (!_accounts.Has(accountId)) {
    if (!CreateContextAndGetAccountId(core::ExternalLoginProvider::None, accountId)) {
      kLog.Error("Can't create context (accountId={accountId})", accountId);
      return;
    }
    // Marked as left from the start, so that ForgetWhoHasLeft can remove the account after the
    // raid; during the raid, its use protects it.
    AccountLeft(accountId);  // its client runs in another process
  }
  GotMatch(accountId,
           CreateSession("127.0.0.1", _services.GetCurrentMapName(), std::string(SessionInfo::NullSessionId)));
}

}  // namespace net
