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
#include "meta/session/SessionInformation.h"
#include "net/PlayType.h"
#include "net/offline/OfflineAccountStorage.h"
#include "net/offline/OfflineLeaderboardManager.h"

namespace net {

class OfflineAccountContext;

// The meta server of play without a network, inside this process: the accounts in use, which it ticks, and what battle
// servers may know of them. All game loops share it; OfflineMetaServerHttpApi brings their requests. Main thread only.
//
// One request at a time is answered, and nothing is ticked meanwhile.
class OfflineMetaServer final : public engine::ITickable, public engine::IDisposable, public engine::TaskOwner {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  // With the switches for quests, which clients share.
  static meta::AccountContext::Options GetContextOptions(bool isAuthoritative);

  struct Services {
    net::PlayType PlayType;
    const core::TypeResolver& TypeResolver;
    meta::AccountContext::Repositories Repositories;
    const meta::IExperienceCalculator& ExperienceCalculator;
    std::function<std::string()> GetCurrentMapName;
    std::function<bool()> IsServerBattleState;  // whether the battle server of this process is in a raid
  };
  // All of them outlive it. The design data has to be loaded before the first account is made.
  explicit OfflineMetaServer(Services services);
  ~OfflineMetaServer() override;

  // Lets one request past. Throws when the one before takes longer than a minute.
  engine::Task<engine::Semaphore::Guard> LockContext();
  void Tick() override;
  // Keeps what the player has done since the last raid.
  void Dispose() override;

  // --- Accounts

  // With that id, or one of its own. Nothing when the account can't be made, or is there already; the log tells.
  std::optional<core::UniqueId> CreateContextAndGetAccountId(core::ExternalLoginProvider externalLoginProvider,
                                                             const std::optional<core::UniqueId>& accountId);
  // What was wrong when the player's account couldn't be made, and the way on from there.
  bool IsSaveDamaged() const { return _storage.IsSaveDamaged(); }
  void GiveUpDamagedSave() { _storage.GiveUpDamagedSave(); }
  bool HasContext(const core::UniqueId& accountId) const { return _accounts.Has(accountId); }
  // Up to date. Null, and an Error in the log, when the account isn't in use.
  std::shared_ptr<OfflineAccountContext> GetAccountContext(const core::UniqueId& accountId) const;
  // After a partial wipe was asked for: the account is gone until its next login makes it anew.
  void SaveAndDeleteContext(const core::UniqueId& accountId);
  // The products that the account has bought for good, which are stored with it. It has to be in use.
  std::vector<std::string>& PurchasedSkus(const core::UniqueId& accountId);
  // The account is worth saving: at once for what a raid brings, soon for all else.
  void RequestContextSave(const core::UniqueId& accountId) { _storage.RequestContextSave(accountId); }
  void RequestSaveSoon(const core::UniqueId& accountId) { _storage.RequestSaveSoon(accountId); }
  // Its client is gone for good. So is the account, when its raid is over.
  void AccountLeft(const core::UniqueId& accountId);

  // What that request of the account was answered with, if it was its last one. Null for all others.
  const std::string* GetLastProcessedResponse(const core::UniqueId& accountId, const std::string& requestId) const;
  void SetLastProcessedResponse(const core::UniqueId& accountId, const std::string& requestId, std::string response);

  OfflineLeaderboardManager& LeaderboardManager() { return _leaderboardManager; }

  // --- Raids: battle servers let in who was sent to them

  static const std::string& GetOfflineServerAddress();
  static const std::string& GetEditorOfflineMapName();
  bool IsServerBattleState() const { return _services.IsServerBattleState(); }
  // On the port of this process's battle server.
  static meta::SessionInformation CreateSession(std::string address, std::string mapName, std::string sessionId);
  // The account was sent to that session.
  void GotMatch(const core::UniqueId& accountId, meta::SessionInformation sessionInformation);
  // Where the account was sent to. Who comes to the battle server of this process without that is made welcome. Null
  // when the account may not come in.
  const meta::SessionInformation* AfterGotMatch(const core::UniqueId& accountId);

 private:
  using AccountPtr = std::shared_ptr<OfflineAccount>;

  AccountPtr CreateAccount(core::ExternalLoginProvider externalLoginProvider,
                           const std::optional<core::UniqueId>& accountId);
  void FillAccount(OfflineAccount& account, core::ExternalLoginProvider externalLoginProvider,
                   items::Item* specialSafeStash);
  void TickAccount(OfflineAccount& account, float elapsed, engine::UtcTime now);
  void ForgetWhoHasLeft();
  void PrepareForSessionOnDirectConnection(const core::UniqueId& accountId);

  const Services _services;
  OfflineAccountStorage _storage;
  engine::OrderedMap<core::UniqueId, AccountPtr> _accounts;
  engine::OrderedMap<core::UniqueId, AccountPtr> _deletedAccounts;
  engine::OrderedMap<core::UniqueId, meta::SessionInformation> _accountGotMatch;
  OfflineLeaderboardManager _leaderboardManager;
  engine::Semaphore _requests;
  engine::Stopwatch _sinceLastTick;
  engine::Stopwatch _sinceBattleBegan;
  bool _wasServerBattleState = false;
  engine::UtcTime _lastQuestTimeChanged;
};

}  // namespace net
