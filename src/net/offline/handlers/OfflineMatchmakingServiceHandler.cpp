/*
 * Imitates matchmaking for one raid: creating a ticket fills _currentMatch, polling it compares
 * its age with the waiting time of the map, and fetching the match turns it into a session and
 * clears it. Cancelling clears it too. This one slot is shared by all callers, and nothing runs in
 * the background: the state changes only when a request comes in.
 */
#include "net/offline/handlers/OfflineMatchmakingServiceHandler.h"

#include "core/random/RandomUtils.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "items/model/Requirement.h"
#include "meta/matchmaking/MatchmakingManagerUtils.h"
#include "meta/session/GameSessionManagerUtils.h"
#include "net/offline/OfflineAccount.h"
#include "net/session/ISessionServer.h"

namespace net {

namespace {

const engine::Logger kLog = engine::Logger::Get("OfflineMatchmakingServiceHandler");

// The same for each raid, so GetMatch also needs _currentMatch to know whether a match is still to
// be fetched.
const std::string kMatchId = "offline_match_id";
constexpr const char* kNoContext = "No account context";
// Used when the map has no settings, and also when no entry's requirement is met.
constexpr float kDefaultWait = 2.5f;  // seconds

}  // namespace

void OfflineMatchmakingServiceHandler::RegisterHandlers(HandlerRegistration& registration) {
  registration.AddForAccount<meta::CreateMatchmakingTicketHttpRequest>(
      [this](auto& context, const auto& request, auto& response) {
        if (!meta::GameSessionManagerUtils::CanCreateMatchmakingTicket(context, request.MapName))
          return HandlerRegistration::SetError(response, "Can't create ticket");
        // While a ticket exists, another request gets the same one. Its creation time stays, so
        // asking again doesn't restart the wait.
        if (!_currentMatch)
          _currentMatch = {"offline_ticket_" + std::to_string(core::RandomUtils::Next(100)), request.MapName,
                           core::DateTimeUtils::UtcNow()};
        response.TicketId = _currentMatch->TicketId;
        _metaServer.RequestSaveNow(context.GetAccountId());
      },
      kNoContext);
  registration.AddForAccount<meta::GetMatchmakingTicketHttpRequest>(
      [this](auto& context, const auto& request, auto& response) {
        // This check also guarantees that _currentMatch is set, which WaitEnough relies on.
        if (!IsCurrent(request.TicketId))
          return HandlerRegistration::SetError(response, "Wrong ticket id: " + request.TicketId);
        response.TicketId = request.TicketId;
        response.MatchId = kMatchId;
        response.QueueName = request.QueueName;
        response.CurrentStatus = WaitEnough(context) ? meta::MatchmakingTicketStatus::Matched
                                                     : meta::MatchmakingTicketStatus::WaitingForMatch;
      },
      kNoContext);
  registration.Add<meta::GetMatchHttpRequest>(
      [this](const auto& request, const OfflineCaller& caller) { return GetMatch(request, caller.AccountId); });
  registration.Add<meta::CancelMatchmakingTicketHttpRequest>(
      [this](const auto& request, const auto&) { return Cancel(request); });
  registration.Add<meta::GetQosServersRequest>([](const auto&, const auto&) {
    meta::GetQosServersResponse response;
    response.QosPlatform = meta::SessionServerPlatform::Null;
    // emplace creates the empty list first, then one fixed beacon is added.
    response.PingBeacons.emplace().push_back({.LocationName = "TEST_REGION", .Domain = "TEST_QOS_URL"});
    return response;
  });
}

// Takes the middle of the range in the map's settings as the wait. With a minimum of 10 and a
// maximum of 20 it is 15 seconds, so a ticket made at 12:00:00 counts as matched from 12:00:15 on.
// Requires _currentMatch to be set.
bool OfflineMatchmakingServiceHandler::WaitEnough(const OfflineAccountContext& context) const {
  float wait = kDefaultWait;
  if (const auto* settings = _mapSettings.TryGetData(_currentMatch->MapName)) {
    const auto account =
        meta::MatchmakingManagerUtils::CreateAccountItems(context.GetAccountDto(), context.GetAccountQuests());
    for (const auto& duration : settings->WaitDurations) {
      // The first entry whose requirement the account meets decides, so the order of the settings
      // matters.
      if (!items::IsMet(duration.UnlockRequirement, account.Items)) continue;
      wait = (duration.MinWaitInQueueDuration + duration.MaxWaitInQueueDuration) * 0.5f;
      break;
    }
  } else {
    kLog.Warn("No settings for map, will use defaults (mapName={mapName})", _currentMatch->MapName);
  }
  return _currentMatch->CreatedAtUtc + engine::Duration::FromSeconds(wait) <= core::DateTimeUtils::UtcNow();
}

meta::GetMatchHttpResponse OfflineMatchmakingServiceHandler::GetMatch(const meta::GetMatchHttpRequest& request,
                                                                      const core::UniqueId& accountId) {
  meta::GetMatchHttpResponse response;
  if (!_currentMatch || request.MatchId != kMatchId) {
    HandlerRegistration::SetError(response, "Wrong match id (requestMatchId=" + request.MatchId + ")");
    return response;
  }
  // Built before the reset, because it reads the map name from _currentMatch.
  const meta::SessionInformation session = OfflineMetaServer::CreateSession(
      OfflineMetaServer::GetOfflineServerAddress(), _currentMatch->MapName, std::string(SessionInfo::NullSessionId));
  // From here a second fetch or a cancellation is refused, and the next ticket starts a new wait.
  _currentMatch.reset();
  _metaServer.GotMatch(accountId, session);
  response.MatchId = kMatchId;
  response.SessionId = session.SessionId;
  response.ServerDetails = session.SessionServerInformation;
  return response;
}

meta::CancelMatchmakingTicketHttpResponse OfflineMatchmakingServiceHandler::Cancel(
    const meta::CancelMatchmakingTicketHttpRequest& request) {
  meta::CancelMatchmakingTicketHttpResponse response;
  if (IsCurrent(request.TicketId)) {
    _currentMatch.reset();
    response.Status = meta::CancelMatchmakingTicketStatus::Canceled;
  } else {
    response.Status = meta::CancelMatchmakingTicketStatus::Failed;
    HandlerRegistration::SetError(response, "Wrong ticket id (requestTicketId=" + request.TicketId + ")");
  }
  return response;
}

}  // namespace net
