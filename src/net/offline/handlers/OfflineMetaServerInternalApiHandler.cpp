/*
 * Carries out what battle servers report about a raid: its start, its end for one account, and the
 * end of the session. The callbacks find the account through the id in the request and work on
 * that account's context. A start is refused unless AfterGotMatch succeeds; a finish runs in a
 * task, because the meta handler is awaited.
 */
#include "net/offline/handlers/OfflineMetaServerInternalApiHandler.h"

#include "core/time/DateTimeUtils.h"
#include "meta/calendars/EventCalendarManager.h"
#include "meta/missions/GlobalMapMissionManagerUtils.h"
#include "meta/session/AccountFinishedSessionHandler.h"
#include "meta/session/GameSessionManagerUtils.h"
#include "net/offline/OfflineAccount.h"
#include "net/session/ISessionServer.h"

namespace net {

using meta::AccountConnectedToSessionApi;
using meta::AccountFinishedSessionApi;
using meta::AccountStartedSessionApi;
using meta::CheckAccountCanceledSessionApi;
using meta::SessionFinishedApi;

void OfflineMetaServerInternalApiHandler::RegisterHandlers(HandlerRegistration& registration) {
  registration.Add<AccountStartedSessionApi::Request>(
      [this](const auto& request, const auto&) { return AccountStartedSession(request); });
  registration.Add<AccountFinishedSessionApi::Request>(
      [this](const auto& request, const auto&) { return AccountFinishedSession(request); });
  registration.Add<SessionFinishedApi::Request>([this, &registration](const auto& request, const auto&) {
    // Refers into the request, so the callback that captures it may only run while the request
    // exists.
    const items::SessionEquipmentDto& left = request.SessionEquipmentDto;
    // The player may be home long since: this doesn't overwrite what a client of another process has saved there.
    _metaServer.RequestSaveSoon(left.AccountId);
    return registration.AnswerForAccount(left.AccountId, request, [this, &left](auto& context, const auto&, auto&) {
      // Without a list of items left behind, the missions stay as they are and no error is set.
      if (!left.LeftInSessionItems) return;
      // The guests' items come first, then those of this report: 3 from guests and 2 from the
      // report make 5 items for the update below.
      std::vector<items::ItemDto> items = _metaServer.GetItemsOfGuests();
      items.insert(items.end(), left.LeftInSessionItems->begin(), left.LeftInSessionItems->end());
      // The last argument is true for a session with NullSessionId, the id that
      // OfflineMatchmakingServiceHandler passes when it creates a session.
      meta::GlobalMapMissionManagerUtils::UpdateInsuranceMissions(left.SessionId, items, context,
                                                                  left.SessionId == SessionInfo::NullSessionId);
    });
  });
  registration.Add<CheckAccountCanceledSessionApi::Request>([&registration](const auto& request, const auto&) {
    return registration.AnswerForAccount(request.AccountId, request, [](auto& context, const auto&, auto& response) {
      response.IsCancelationRequested = meta::GameSessionManagerUtils::CheckAccountCanceledSession(context);
    });
  });
  registration.Add<AccountConnectedToSessionApi::Request>([&registration](const auto& request, const auto&) {
    return registration.AnswerForAccount(request.AccountId, request, [](auto& context, const auto&, auto& response) {
      response.Success = meta::GameSessionManagerUtils::AccountConnectedToSession(context);
    });
  });
}

AccountStartedSessionApi::Response OfflineMetaServerInternalApiHandler::AccountStartedSession(
    const AccountStartedSessionApi::Request& request) {
  AccountStartedSessionApi::Response response;
  // Comes first, so a refused start neither requests a save nor refreshes the calendar.
  if (!_metaServer.AfterGotMatch(request.AccountId)) {
    HandlerRegistration::SetError(response, "Can't get session information");
    return response;
  }
  const auto context = _metaServer.GetAccountContext(request.AccountId);
  if (!context) {
    HandlerRegistration::SetError(response, "No context");
    return response;
  }
  _metaServer.RequestContextSave(request.AccountId);
  // The raid counts for the day's event even if the player hasn't been home today.
  _eventCalendarManager.Refresh(*context, core::DateTimeUtils::UtcNow());
  response = meta::GameSessionManagerUtils::AccountStartedSession(request.SessionInformation, *context);
  // Must follow the assignment above, which replaces the whole response, including AccountDto.
  response.AccountDto.SessionServerAccountId = "SESSION_SERVER_ACCOUNT_ID_" + request.AccountId.ToString();
  return response;
}

engine::Task<AccountFinishedSessionApi::Response> OfflineMetaServerInternalApiHandler::AccountFinishedSession(
    AccountFinishedSessionApi::Request request) {
  AccountFinishedSessionApi::Response response;
  // Copied before the parameter is moved out of the request, as it is needed again after the
  // await.
  const core::UniqueId accountId = request.Parameter.AccountId;
  const auto context = _metaServer.GetAccountContext(accountId);
  if (!context) {
    HandlerRegistration::SetError(response, "No context");
    co_return response;
  }
  _metaServer.RequestContextSave(accountId);
  const auto parameter = std::make_shared<meta::AccountFinishedSessionParameter>(std::move(request.Parameter));
  // The coroutine frame holds context and parameter until this has finished.
  response.UpdateExperienceResult =
      co_await meta::AccountFinishedSessionHandler::Handle(context, parameter, _metaServer.LeaderboardManager());
  // Called even if the result is empty, so the meta server also learns of a raid whose evaluation
  // failed; the error is set only afterwards.
  _metaServer.FinishedRaid(accountId);
  if (!response.UpdateExperienceResult) HandlerRegistration::SetError(response, "Account finished session failed");
  co_return response;
}

}  // namespace net
