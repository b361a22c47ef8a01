/*
 * Moves an account's raid through its states and derives from them what the player may do next.
 * AccountStartedSession stores the raid in AccountContext::CurrentSession, and
 * AccountConnectedToSession puts it into ConnectedAfterStarted. From that state CancelLastSession
 * can request the end, which CheckAccountCanceledSession then reports, and GetSessionForReconnect
 * can lead the player back, while CanCreateMatchmakingTicket refuses a new search. The two
 * coroutines ask the platform whether the session is still active, and CurrentSession can change
 * while they wait.
 */
#include "meta/session/GameSessionManagerUtils.h"

#include "core/data/LoadableRepositoryManager.h"
#include "engine/log/Log.h"
#include "items/data/GameplayConstantsData.h"
#include "items/dto/ItemFactory.h"
#include "items/events/CurrencyEvents.h"
#include "items/model/Requirement.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/equipment/EquipmentManagerUtils.h"
#include "meta/maps/MapSettingsData.h"
#include "meta/matchmaking/MatchmakingManagerUtils.h"
#include "meta/quests/QuestManagerUtils.h"

namespace meta::GameSessionManagerUtils {

static const engine::Logger kLog = engine::Logger::Get("GameSessionManagerUtils");

AccountStartedSessionApi::Response AccountStartedSession(const std::optional<SessionInformation>& sessionInformation,
                                                         AccountContext& accountContext) {
  const Account& account = accountContext.Account();
  kLog.Info(
      "Account started session (sessionId={sessionId};sessionDuration={sessionDuration};sessionNumber={sessionNumber};"
      "accountLevel={accountLevel});credits={credits}",
      sessionInformation ? std::optional(sessionInformation->SessionId) : std::nullopt,
      sessionInformation ? std::optional(sessionInformation->SessionDuration) : std::nullopt,
      account.GetCounters().GetValue(items::CounterType::SessionNumber), account.GetLevel(),
      items::CurrencyTypeUtils::GetCurrencyAmount(account, items::CurrencyType::Zazoru));
  if (!sessionInformation) kLog.Error("No session information for started session");
  // Replaces the previous raid in any case, so an empty sessionInformation leaves the account
  // without one. The response is still built then.
  accountContext.CurrentSession = sessionInformation;

  AccountStartedSessionApi::Response response;
  response.AccountDto = accountContext.GetAccountDto();
  response.EquipmentDto =
      EquipmentManagerUtils::GetEquipmentDto(accountContext, accountContext.GetRepositories().LoadableRepositoryManager)
          .EquipmentDto;
  response.AccountQuests = QuestManagerUtils::GetAccountQuestsAndRefresh(accountContext);
  response.AccountNotifications = accountContext.GetNotifications();
  // The list is optional and must exist before the loop appends to it. An account without
  // currencies gets an empty list rather than none.
  response.SessionCurrencies.emplace();
  for (const items::Item* currency : account.GetCurrencies())
    response.SessionCurrencies->push_back(items::ItemFactory::CreateDtoFrom(*currency));
  return response;
}

bool AccountConnectedToSession(AccountContext& accountContext) {
  if (!accountContext.CurrentSession) {
    kLog.Error("Can't process account-connected-to-session, no session");
    return false;
  }
  // A reference, so the assignment below changes the session held by the account.
  SessionState& state = accountContext.CurrentSession->State;
  // A repeated report of the arrival is accepted and changes nothing. After a cancelation request
  // it is refused, so a late report can't turn the request back into a running raid.
  if (state != SessionState::Started && state != SessionState::ConnectedAfterStarted) {
    kLog.Error("Can't process account-connected-to-session, incorrect session state (state={state})", state);
    return false;
  }
  state = SessionState::ConnectedAfterStarted;
  return true;
}

bool CheckAccountCanceledSession(const AccountContext& accountContext) {
  if (!accountContext.CurrentSession) {
    kLog.Error("Check account canceled session failed, current session is null");
    return false;
  }
  // Holds for a pending request only: once the state is CancelationCompleted, the answer is false
  // again.
  return accountContext.CurrentSession->State == SessionState::CancelationRequested;
}

engine::Task<std::optional<SessionState>> CancelLastSession(std::shared_ptr<AccountContext> accountContext,
                                                            std::shared_ptr<ISessionServerPlatformManager> platform) {
  // Refers into the account context, which the coroutine's own shared_ptr parameter keeps alive
  // across the wait below.
  std::optional<SessionInformation>& session = accountContext->CurrentSession;
  if (!session) {
    kLog.Error("Cancel last session failed, current session is null");
    co_return std::nullopt;
  }
  // Only ConnectedAfterStarted goes on to ask the platform. The other states are answered at once
  // and stay unchanged.
  switch (session->State) {
    case SessionState::Started:
      kLog.Info("Session started, but account didn't coonected");
      co_return std::nullopt;
    // Asking again while the request is pending gives the same answer, without another call to the
    // platform.
    case SessionState::CancelationRequested:
      kLog.Info("Waiting session completition");
      co_return session->State;
    case SessionState::CancelationCompleted:
      kLog.Info("Cancelation of session is completed");
      co_return session->State;
    case SessionState::Finished:
      kLog.Info("Session already finished");
      co_return std::nullopt;
    case SessionState::ConnectedAfterStarted:
      break;
    default:
      kLog.Error("Incorrect session state (state={state})", session->State);
      co_return std::nullopt;
  }
  const bool isActive = co_await platform->IsSessionActive(session->SessionId, session->BuildId);
  // The raid may have been removed during the wait, and accessing an empty optional below would be
  // undefined behavior.
  if (!session) co_return std::nullopt;
  // An active session has to end by itself, so the state only records the request, which the
  // battle server can query. An inactive one has no server left to react, so the cancelation is
  // complete immediately.
  if (isActive) {
    kLog.Info("Session cancelation requested");
    session->State = SessionState::CancelationRequested;
  } else {
    kLog.Error("Can't cancel inactive session, maybe session crashed (SessionId={SessionId})", session->SessionId);
    session->State = SessionState::CancelationCompleted;
  }
  co_return session->State;
}

engine::Task<std::optional<SessionServerInformationDto>> GetSessionForReconnect(
    std::shared_ptr<AccountContext> accountContext, std::shared_ptr<ISessionServerPlatformManager> platform) {
  std::optional<SessionInformation>& current = accountContext->CurrentSession;
  // A raid that was given up or has finished can't be returned to, nor one where the player's
  // arrival was never reported.
  if (!current || current->State != SessionState::ConnectedAfterStarted) co_return std::nullopt;
  // A copy, so the ids and the server information used after the wait belong to the session that
  // was asked about, even if CurrentSession changes meanwhile.
  const SessionInformation session = *current;
  const bool isActive = co_await platform->IsSessionActive(session.SessionId, session.BuildId);
  if (isActive) co_return session.SessionServerInformation;
  kLog.Warn("Session finished incorrect, maybe crashed, check session logs (SessionId={SessionId};State={State})",
            session.SessionId, session.State);
  // Without this, the state would stay ConnectedAfterStarted and CanCreateMatchmakingTicket would
  // go on refusing a new search.
  current.reset();
  co_return std::nullopt;
}

static bool CanStartByEquipment(std::span<items::Item* const> accountItems, const AccountContext& accountContext) {
  const items::ItemsFilterPtr& filter =
      accountContext.GetRepositories().GameplayConstants.GetData().BattleSessionSettings.EntranceRestrictionFilter;
  // Without a configured filter, any equipment is accepted.
  return !filter || filter->IsCompatible(accountItems, items::FilterPolicy::WithNone);
}

static bool CanAccessMap(std::span<items::Item* const> accountItems, const AccountContext& accountContext,
                         const std::string& mapName) {
  const auto& maps =
      *accountContext.GetRepositories().LoadableRepositoryManager.GetRepository<IMapSettingsDataRepository>();
  const MapSettingsData* map = maps.TryGetDataByMapName(mapName);
  if (!map) kLog.Warn("Use default MapSettingsData (mapName={mapName})", mapName);
  // A map without settings is open to everybody, with just a warning in the log. For a known map,
  // the account's items must meet its unlock requirements.
  return !map || items::IsMet(map->UnlockRequirements, accountItems);
}

bool CanCreateMatchmakingTicket(AccountContext& accountContext, const std::string& mapName) {
  const std::optional<SessionInformation>& session = accountContext.CurrentSession;
  // Other states don't block the search. An account leaves this one through CancelLastSession, or
  // through GetSessionForReconnect when the platform reports the session as inactive.
  if (session && session->State == SessionState::ConnectedAfterStarted) {
    kLog.Error("Can't create ticket, previous session does not complete correctly (SessionId={SessionId})",
               session->SessionId);
    return false;
  }
  // Built once for both checks. They take spans, which own nothing, so this local has to outlive
  // them.
  const MatchmakingManagerUtils::AccountItems accountItems =
      MatchmakingManagerUtils::CreateAccountItems(accountContext);
  if (!CanStartByEquipment(accountItems.Items, accountContext)) {
    kLog.Error("Can't create ticket due to EntranceRestrictionFilter");
    return false;
  }
  if (!CanAccessMap(accountItems.Items, accountContext, mapName)) {
    kLog.Error("Can't create ticket, account does not have access to the requested map (MapName={MapName})", mapName);
    return false;
  }
  return true;
}

}  // namespace meta::GameSessionManagerUtils
