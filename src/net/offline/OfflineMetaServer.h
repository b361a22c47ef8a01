#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/prefs/AccountPreferences.h"
#include "core/values/UniqueId.h"
#include "engine/base/Clock.h"
#include "engine/base/OrderedMap.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Semaphore.h"
#include "engine/tasks/TaskOwner.h"
#include "meta/account/AccountContext.h"
#include "meta/account/OfflineAccountContextSource.h"
#include "meta/state/SessionInformation.h"
#include "net/PlayType.h"
#include "net/offline/OfflineAccountStorage.h"
#include "net/offline/OfflineLeaderboardManager.h"
#include "net/offline/OfflineMarket.h"

namespace net {

class OfflineAccountContext;

// The meta server for offline play, inside this process: has the accounts in use, which it updates, and the sessions of
// battle servers. All game loops share it; OfflineMetaServerHttpApi passes their requests. Main thread only.
//
// It answers one request at a time, and doesn't tick meanwhile.
class OfflineMetaServer final : public engine::ITickable, public engine::IDisposable, public engine::TaskOwner {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  // The options for quests and others, which clients use, too.
  static meta::AccountContext::Options GetContextOptions(bool isAuthoritative);

  struct Services {
    net::PlayType PlayType;
    const core::TypeResolver& TypeResolver;
    meta::AccountContext::Repositories Repositories;
    const items::IUnclassifiedGameParametersDataRepository& UnclassifiedGameParameters;
    const meta::market::IMarketConfigurationDataRepository& MarketConfiguration;
    const meta::IExperienceCalculator& ExperienceCalculator;
    std::function<std::string()> GetCurrentMapName;
    std::function<bool()> IsServerBattleState;  // whether the battle server of this process is in a raid
  };
  // All services have to outlive the server. Load the design data before the first account is made.
  explicit OfflineMetaServer(Services services);
  ~OfflineMetaServer() override;

  // Locks the server for one request. Throws when the previous request takes longer than a minute.
  engine::Task<engine::Semaphore::Guard> LockContext();
  void Tick() override;
  // Saves the player's changes since the last raid.
  void Dispose() override;

  // --- Accounts

  // Makes an account, with a random id unless one is given. Nothing, with a log entry, on an error or for a used id.
  std::optional<core::UniqueId> CreateContextAndGetAccountId(core::ExternalLoginProvider externalLoginProvider,
                                                             const std::optional<core::UniqueId>& accountId);
  // Whether a damaged save has prevented the login, and the way to continue without that save.
  bool IsSaveDamaged() const { return _storage.IsSaveDamaged(); }
  void GiveUpDamagedSave() { _storage.GiveUpSave(); }
  bool HasContext(const core::UniqueId& accountId) const { return _accounts.Has(accountId); }
  // The updated context. Null, with an error in the log, when the account isn't in use.
  std::shared_ptr<OfflineAccountContext> GetAccountContext(const core::UniqueId& accountId) const;
  // Call it when the account comes home. Loads the account again if the battle server of another process has saved it.
  void TakeOverRaidResults(const core::UniqueId& accountId);
  // Puts a letter into the account's mailbox. It has to be in use.
  void SendLetter(const core::UniqueId& accountId, items::LetterToSendDescription letter);
  // Begins the account anew, under its id. The old save is kept under another name. The account has to be in use.
  bool ResetAccount(const core::UniqueId& accountId);
  // For a partial wipe: removes the account until its next login, which makes it anew.
  void SaveAndDeleteContext(const core::UniqueId& accountId);
  // The products that the account has bought permanently, which are stored with the account. It has to be in use.
  std::vector<std::string>& PurchasedSkus(const core::UniqueId& accountId);
  // Save the account: RequestContextSave at once, for changes by raids, and RequestSaveSoon for all others.
  void RequestContextSave(const core::UniqueId& accountId) { _storage.RequestContextSave(accountId); }
  void RequestSaveSoon(const core::UniqueId& accountId) { _storage.RequestSaveSoon(accountId); }
  // For a player who goes into a raid: a battle server in another process of this machine reads the save.
  void RequestSaveNow(const core::UniqueId& accountId) { _storage.RequestSaveNow(accountId); }
  // Call it when the account's client is gone for good. Removes the account, but not before the end of its raid.
  void AccountLeft(const core::UniqueId& accountId);

  // Call it when the account's raid is over, and its results are counted.
  void FinishedRaid(const core::UniqueId& accountId);
  // What guests have brought out of their last raid. They keep none of it, so it can be returned to those who have lost
  // it.
  std::vector<items::ItemDto> GetItemsOfGuests() const;

  // The response to that request, if it was the account's last one. Null for other requests.
  const std::string* GetLastProcessedResponse(const core::UniqueId& accountId, const std::string& requestId) const;
  void SetLastProcessedResponse(const core::UniqueId& accountId, const std::string& requestId, std::string response);

  OfflineLeaderboardManager& LeaderboardManager() { return _leaderboardManager; }
  OfflineMarketService& Market() { return _market; }

  // --- Raids: battle servers only accept accounts that were sent to them

  static const std::string& GetOfflineServerAddress();
  static const std::string& GetEditorOfflineMapName();
  bool IsServerBattleState() const { return _services.IsServerBattleState(); }
  // Makes a session on the port of this process's battle server.
  static meta::SessionInformation CreateSession(std::string address, std::string mapName, std::string sessionId);
  // Call it when the account was sent to that session.
  void GotMatch(const core::UniqueId& accountId, meta::SessionInformation sessionInformation);
  // The session to which the account was sent. The battle server of this process also accepts accounts that weren't
  // sent. Null when the account isn't accepted.
  const meta::SessionInformation* AfterGotMatch(const core::UniqueId& accountId);

 private:
  using AccountPtr = std::shared_ptr<OfflineAccount>;

  AccountPtr CreateAccount(core::ExternalLoginProvider externalLoginProvider,
                           const std::optional<core::UniqueId>& accountId);
  void FillAccount(OfflineAccount& account, core::ExternalLoginProvider externalLoginProvider,
                   items::Item* specialSafeStash);
  void CatchUp(const AccountPtr& account);
  void TickAccount(OfflineAccount& account, float elapsed, engine::UtcTime now);
  void ForgetWhoHasLeft();
  void RemoveAccount(const core::UniqueId& accountId);
  void PrepareForSessionOnDirectConnection(const core::UniqueId& accountId);

  const Services _services;
  OfflineMarketService _market;
  OfflineAccountStorage _storage;
  engine::OrderedMap<core::UniqueId, AccountPtr> _accounts;
  engine::OrderedMap<core::UniqueId, meta::OfflineAccountContextSource> _deletedAccounts;  // for a wipe
  engine::OrderedMap<core::UniqueId, meta::SessionInformation> _accountGotMatch;
  OfflineLeaderboardManager _leaderboardManager;
  engine::Semaphore _requests;
  engine::Stopwatch _sinceLastTick;
  engine::Stopwatch _sinceBattleBegan;
  bool _wasServerBattleState = false;
  engine::UtcTime _lastQuestTimeChanged;
};

}  // namespace net
