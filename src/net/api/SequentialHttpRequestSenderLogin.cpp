/*
 * Turns a login answer into a usable login: the token is read, the addresses of three services are
 * taken from it, and only then is it stored. The first logins go out through
 * IAuthServiceSender::Send, the renewals through Post, and both kinds end in ProcessJwtToken.
 * LoginAsSessionServer must have succeeded once before a battle server can renew, because the
 * renewal needs the key stored there. A renewal reports failure by returning a text instead of
 * throwing.
 */
#include <utility>

#include "core/events/EventBus.h"
#include "core/events/NetworkProblems.h"
#include "core/serial/JwtPayload.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "net/NetworkConfigVars.h"
#include "net/api/SequentialHttpRequestSender.h"

// The part of SequentialHttpRequestSender that logs in and renews the login's token.
namespace net {

using core::CommonNetworkProblemEventArgs;
using engine::Format;
using engine::Task;
using meta::LoginStatus;
using meta::UrlType;

namespace {

const engine::Logger kLog = engine::Logger::Get("SequentialHttpRequestSender");

}

// A token that can't be read doesn't throw to the caller: the response comes back with ErrorInfo
// set, while the former token and addresses stay in place.
Task<meta::LoginResponse> SequentialHttpRequestSender::Login(meta::LoginRequest loginRequest) {
  meta::LoginResponse response = co_await IAuthServiceSender::Send(std::move(loginRequest));
  if (!response.IsLoggedIn()) co_return response;
  try {
    response.AccountId = ProcessJwtToken(response.LoginResult->Token).AccountId;
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Can't read the token of the login");
    response.ErrorInfo.emplace().Message = exception.what();
  }
  co_return response;
}

// A refused login is only logged, and the task then ends normally. An unreadable token, in
// contrast to Login, throws out of the task.
Task<> SequentialHttpRequestSender::LoginAsSessionServer(std::string sessionServerKey) {
  meta::LoginAsSessionServerRequest request;
  request.SessionServerKey = sessionServerKey;
  const meta::LoginAsSessionServerResponse response = co_await IAuthServiceSender::Send(std::move(request));
  if (response.ErrorInfo) {
    kLog.Error("Failed to login as session server (Message={Message})", response.ErrorInfo->Message);
    co_return;
  }
  ProcessJwtToken(response.Token);
  // Stored only after ProcessJwtToken has succeeded, so LoginWithKeyAgain repeats only a key that
  // has worked. The request above got a copy, which leaves this one to be moved.
  _sessionServerKey = std::move(sessionServerKey);
  if (!NetworkConfigVars::IsMetaServerOffline())
    kLog.Info("Logged in as session server (AuthServiceBaseUrl={AuthServiceBaseUrl})",
              _baseUrls[static_cast<size_t>(UrlType::Auth)]);
}

// ResetLogin comes here too, with an empty token, so the time is that of the last change,
// including a logout.
void SequentialHttpRequestSender::SetLastToken(std::string token) {
  _lastToken = std::move(token);
  _lastTokenUpdatedAtUtc = core::DateTimeUtils::UtcNow();
}

core::JwtPayload SequentialHttpRequestSender::ProcessJwtToken(const std::string& token) {
  if (token.empty()) throw engine::Error("The answer has no Token");
  // A token without a dot isn't parsed and keeps the empty payload; one with a dot must parse, or
  // the next check throws.
  std::optional<core::JwtPayload> payload = core::JwtPayload::Empty();
  if (token.find('.') != std::string::npos) payload = core::JwtPayloadUtils::ParseToken(token, _jsonSerializer);
  if (!payload) throw engine::Error("The payload of the token can't be read");
  // Both checks must stay ahead of these assignments, or a bad token would leave new addresses
  // beside the old token. An address that the payload lacks becomes empty, so none from the former
  // token stays in use.
  _baseUrls[static_cast<size_t>(UrlType::Market)] = payload->MarketServiceBaseUrl.value_or("");
  _baseUrls[static_cast<size_t>(UrlType::Matchmaking)] = payload->MatchmakingServiceBaseUrl.value_or("");
  _baseUrls[static_cast<size_t>(UrlType::Meta)] = payload->MetaServiceBaseUrl.value_or("");
  SetLastToken(token);
  return *payload;
}

// --- Renewal of the token. The queue waits for it, so the requests for it bypass the queue.

Task<std::optional<std::string>> SequentialHttpRequestSender::RenewToken() {
  return _isSessionServer ? LoginWithKeyAgain() : RefreshToken();
}

Task<std::optional<std::string>> SequentialHttpRequestSender::LoginWithKeyAgain() {
  if (_sessionServerKey.empty()) co_return "Got unauthorized status for session server";
  meta::LoginAsSessionServerRequest request;
  request.SessionServerKey = _sessionServerKey;
  const std::string json = _jsonSerializer.SerializeObject(request);
  const std::string url = GetAbsoluteUrl(UrlType::Auth, request.GetRelativeUrl());
  const auto createResponse = []() -> std::unique_ptr<meta::BaseHttpResponse> {
    return std::make_unique<meta::LoginAsSessionServerResponse>();
  };
  try {
    const auto headers = core::JwtPayloadUtils::CreateHeaders("", core::JwtPayloadUtils::CreateRequestId());
    // Makes one attempt with the first time limit, whereas RefreshToken goes through all of them.
    // The list of limits must not be empty here.
    const Answer answer = co_await Post(url, json, headers, _timeouts.Auth().front(), createResponse);
    const auto* response = static_cast<const meta::LoginAsSessionServerResponse*>(answer.Response.get());
    // A status such as 500 leaves the response null. ErrorInfo can also come with a success
    // status, so the StatusCode in the text doesn't prove a failed request.
    if (!response || response->ErrorInfo)
      co_return Format("Failed to login as session server again (StatusCode={0})", answer.Http.StatusName());
    ProcessJwtToken(response->Token);
    kLog.Info("Logged in as session server again");
    co_return std::nullopt;
  } catch (const std::exception& exception) {
    // An unreadable token from ProcessJwtToken ends here as well and becomes a returned reason.
    co_return Format("Failed to login as session server again, got exception ({0})", exception.what());
  }
}

Task<std::optional<std::string>> SequentialHttpRequestSender::RefreshToken() {
  if (engine::TrimBlanks(_lastToken).empty()) co_return "Fail to refresh token, no token to refresh, relogin required";
  // Returned unchanged only if there are no time limits, since each failed attempt that leads to
  // another replaces it.
  std::string error = "Fail to refresh token, unknown error";
  const std::string json = _jsonSerializer.SerializeObject(meta::RefreshTokenRequest());
  const std::string url = GetAbsoluteUrl(UrlType::Auth, meta::Routes::Auth::kRefreshToken);
  const auto createResponse = []() -> std::unique_ptr<meta::BaseHttpResponse> {
    return std::make_unique<meta::RefreshTokenResponse>();
  };
  // A failed status or an exception leads to the next attempt; an answer that could be read ends
  // the loop, whatever it says. With three limits and status 500 each time, the caller gets the
  // text with RetryNumber=2.
  for (size_t i = 0; i < _timeouts.Auth().size(); ++i) {
    try {
      const auto headers = core::JwtPayloadUtils::CreateHeaders(_lastToken, core::JwtPayloadUtils::CreateRequestId());
      const Answer answer = co_await Post(url, json, headers, _timeouts.Auth()[i], createResponse);
      if (!answer.Http.IsSuccess()) {
        error = Format("Fail to refresh token, no http success status (RetryNumber={0};Url={1};StatusCode={2})", i, url,
                       answer.Http.StatusName());
        continue;
      }
      // The cast isn't checked at run time: `createResponse` above must create this same type.
      const auto* response = static_cast<const meta::RefreshTokenResponse*>(answer.Response.get());
      if (!response || !response->RefreshResult)
        co_return Format("Fail to refresh token, empty response (RetryNumber={0};Url={1})", i, url);
      const meta::LoginResult& result = *response->RefreshResult;
      // Comes before the event, so the new token is in place when the event is published. If the
      // token can't be read, the exception skips the event and the next attempt starts.
      if (result.IsLoggedIn()) ProcessJwtToken(result.Token);
      PublishEventAfterRefreshToken(result);
      if (result.IsLoggedIn()) co_return std::nullopt;
      co_return Format("Fail to refresh token, no login success status (RetryNumber={0};Url={1};LoginStatus={2})", i,
                       url, engine::EnumText(result.Status));
    } catch (const std::exception& exception) {
      error = Format("Fail to refresh token, got exception (RetryNumber={0};Url={1};ExceptionMessage={2})", i, url,
                     exception.what());
      kLog.Warn(exception, error);
    }
  }
  co_return error;
}

// Publishes at most one event. A plain success without a planned maintenance publishes none, and
// neither do statuses not named here.
void SequentialHttpRequestSender::PublishEventAfterRefreshToken(const meta::LoginResult& loginResult) {
  using Types = CommonNetworkProblemEventArgs::Types;
  const auto& startsAt = loginResult.MaintenanceWillBeStartedAtUtc;
  if (loginResult.Status == LoginStatus::Success && startsAt) {
    _eventPublisher.Publish(CommonNetworkProblemEventArgs(Types::NoProblem, startsAt));
  } else if (loginResult.Status == LoginStatus::SuccessUpdateAvailable) {
    _eventPublisher.Publish(CommonNetworkProblemEventArgs(Types::UpdateAvailable, startsAt));
  } else if (loginResult.Status == LoginStatus::Maintenance) {
    // Clears the token before publishing, so IsLoggedIn is already false when the event goes out.
    ResetLogin();
    _eventPublisher.Publish(CommonNetworkProblemEventArgs(Types::Maintenance, loginResult.MaintenanceWillBeDoneAtUtc));
  }
}

}  // namespace net
