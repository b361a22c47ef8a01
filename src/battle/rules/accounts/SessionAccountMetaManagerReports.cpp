/*
 * Sends a raid's events for accounts to the meta services and logs what fails. The three reports
 * go through Deliver, which repeats a request while the network is down and gives up after about
 * five minutes, so callers still have to look at the response. AccountFinishedSession also records
 * each result in _finishedSessions, and SessionFinished later uses that list to find the equipment
 * to report. An account whose result isn't recorded by then is therefore missing from the list
 * that SessionFinished passes on.
 */
#include "battle/rules/accounts/ISessionAccountEquipmentRepository.h"
#include "battle/rules/accounts/SessionAccountMetaManager.h"
#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"
#include "engine/tasks/FrameWaits.h"
#include "meta/api/IAuthServiceSender.h"

// Reports a raid to the meta services. Reports are sent until they arrive.
namespace battle {

using core::UniqueId;

static const engine::Logger kLog = engine::Logger::Get("SessionAccountMetaManager");

template <class Request>
engine::Task<typename Request::Response> SessionAccountMetaManager::Deliver(Request report) {
  // When each send fails at once, pauses of 10 s in 300 s of patience come to about 30 sends.
  constexpr double kPause = 10;  // seconds, like kPatience
  constexpr double kPatience = 300;
  const double giveUpAt = engine::FrameClock::Get().SinceStart() + kPatience;
  for (;;) {
    // The report is passed without a move, because the next round of the loop may have to send it
    // again.
    const engine::Task<typename Request::Response> answer = _authServiceSender.Send(report);
    typename Request::Response response = co_await answer;
    // Only a network error leads to another try. Any other error is an answer of the services and
    // goes back to the caller at once.
    const bool isUnreachable =
        response.ErrorInfo && response.ErrorInfo->ErrorCode == meta::ErrorInfo::Code::NetworkError;
    // The time is checked only after an answer, so a send that has begun is never cut short. On
    // giving up, the caller gets the last response with its network error, not an exception.
    if (!isUnreachable || engine::FrameClock::Get().SinceStart() > giveUpAt) co_return response;
    kLog.Warn("The meta services can't be reached, the report is sent again in {Seconds} s", kPause);
    co_await engine::RealSeconds(kPause);
  }
}

engine::Task<> SessionAccountMetaManager::AccountConnectedToSession(UniqueId accountId) {
  meta::AccountConnectedToSessionApi::Request request;
  request.AccountId = accountId;
  request.ClientVersion = GetClientVersion(accountId);
  const engine::Task<meta::AccountConnectedToSessionApi::Response> answer = Deliver(std::move(request));
  const meta::AccountConnectedToSessionApi::Response response = co_await answer;
  if (!response.Success)
    kLog.Error("Can't send account-connected-to-session (accountId={accountId};ErrorInfo=({ErrorInfo}))", accountId,
               response.ErrorInfo ? response.ErrorInfo->ToString() : std::string());
}

engine::Task<std::optional<meta::UpdateExperienceResult>> SessionAccountMetaManager::AccountFinishedSession(
    meta::AccountFinishedSessionParameter parameter) {
  // Copied first, because parameter is moved into the request below while the version lookup and
  // the log still need the id.
  const UniqueId accountId = parameter.AccountId;
  _finishedSessions.push_back(parameter);  // SessionFinished needs it even when this report fails
  meta::AccountFinishedSessionApi::Request request;
  request.Parameter = std::move(parameter);
  request.ClientVersion = GetClientVersion(accountId);
  const engine::Task<meta::AccountFinishedSessionApi::Response> answer = Deliver(std::move(request));
  const meta::AccountFinishedSessionApi::Response response = co_await answer;
  // A missing result counts as a failure even without ErrorInfo; the log then shows an empty
  // message and code. The caller gets an empty optional in both cases.
  if (!response.UpdateExperienceResult)
    kLog.Error(
        "account-finished-session returns null result "
        "(AccountId={AccountId};errorMessage={errorMessage};errorCode={errorCode})",
        accountId, response.ErrorInfo ? response.ErrorInfo->Message : std::string(),
        response.ErrorInfo ? std::to_string(static_cast<int>(response.ErrorInfo->ErrorCode)) : std::string());
  co_return response.UpdateExperienceResult;
}

engine::Task<> SessionAccountMetaManager::SessionFinished(std::string sessionId) {
  // The reports wait side by side, so an account whose report is being repeated doesn't hold up
  // the others.
  std::vector<engine::Task<>> reports;
  for (items::SessionEquipmentDto& equipment : _equipments.GetFinishedSessionEquipments(sessionId, _finishedSessions))
    reports.push_back(ReportLeftItems(std::move(equipment)));
  const engine::Task<> all = engine::WhenAll(reports);
  co_await all;
}

engine::Task<> SessionAccountMetaManager::ReportLeftItems(items::SessionEquipmentDto equipment) {
  const UniqueId accountId = equipment.AccountId;
  // A standard exception ends here in the log, so one account's failure doesn't reach WhenAll in
  // SessionFinished.
  try {
    meta::SessionFinishedApi::Request request;
    request.SessionEquipmentDto = std::move(equipment);
    request.ClientVersion = GetClientVersion(accountId);
    const engine::Task<meta::SessionFinishedApi::Response> answer = Deliver(std::move(request));
    const meta::SessionFinishedApi::Response response = co_await answer;
    if (response.ErrorInfo)
      kLog.Error("Can't process session finished equipment (AccountId={AccountId};ErrorInfo=({ErrorInfo}))", accountId,
                 *response.ErrorInfo);
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Can't process session finished equipment (AccountId={AccountId})", accountId);
  }
}

engine::Task<bool> SessionAccountMetaManager::CheckAccountCanceledSession(std::optional<UniqueId> accountId) {
  if (!accountId) co_return false;
  meta::CheckAccountCanceledSessionApi::Request request;
  request.AccountId = *accountId;
  request.ClientVersion = GetClientVersion(*accountId);
  // Sent once and not through Deliver: the caller waits for an answer, and repeated sends could
  // keep it waiting for minutes.
  const engine::Task<meta::CheckAccountCanceledSessionApi::Response> answer =
      _authServiceSender.Send(std::move(request));
  const meta::CheckAccountCanceledSessionApi::Response response = co_await answer;
  if (response.ErrorInfo) kLog.Error("Failed to check session cancelation (ErroInfo={ErrorInfo})", *response.ErrorInfo);
  // A failed check counts as not canceled, just like a missing account id.
  co_return !response.ErrorInfo && response.IsCancelationRequested;
}

}  // namespace battle
