/*
 * Defines the contracts by which players and session servers log in, tokens are refreshed,
 * accounts are reset and newer content is found. The answer to a player's login passes two checks:
 * LoginResponse::IsLoggedIn looks for an error and a present result, then LoginResult::IsLoggedIn
 * decides by the status. A refresh brings the same LoginResult without such a wrapper, so its
 * caller has to make the first check itself.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "core/values/ClientPlatform.h"
#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "meta/api/HttpContracts.h"

namespace meta {

namespace Routes::Auth {
inline constexpr std::string_view kLogin = "auth/login";
inline constexpr std::string_view kRefreshToken = "auth/refresh-token";
inline constexpr std::string_view kResetAccountRelativeUrl = "auth/reset-account";
inline constexpr std::string_view kCheckContentUpdate = "auth/check-content-update";
inline constexpr std::string_view kLoginAsSessionServer = "auth/login-as-session-server";
}  // namespace Routes::Auth

// The values count from 0, so Success is 0 and ContentUpdateRequired is 6. Inserting a status in
// the middle would change the numbers of those after it.
enum class LoginStatus : int32_t {
  Success,
  ClientOutdated,
  ClosedBetaTestEnded,
  Maintenance,
  SuccessUpdateAvailable,
  UnknownError,
  ContentUpdateRequired
};
void Describe(engine::TypeBuilder<LoginStatus>& t);

struct LoginResult {
  ENGINE_RECORD(LoginResult)
  std::string Token;
  engine::UtcTime LoggedIdAtUtc;
  LoginStatus Status = LoginStatus::Success;
  std::optional<engine::UtcTime> MaintenanceWillBeStartedAtUtc;
  std::optional<engine::UtcTime> MaintenanceWillBeDoneAtUtc;

  // SuccessUpdateAvailable is a login too, not a refusal. A default LoginResult also gives true,
  // as Status starts at Success, so the answer has meaning only for a result that was received.
  bool IsLoggedIn() const { return Status == LoginStatus::Success || Status == LoginStatus::SuccessUpdateAvailable; }
};

// ApiVersion belongs to the request type: it is 5 here and 3 in RefreshTokenRequest, and raising
// one leaves the other as it is.
struct LoginRequest : AbstractHttpRequest<struct LoginResponse, Routes::Auth::kLogin> {
  ENGINE_TYPE(LoginRequest)
  int32_t ApiVersion = 5;
  std::string EntityToken;  // identifies the player; from the login provider
  core::ClientPlatform ClientPlatform = core::ClientPlatform::Unknown;
  std::string ClientVersion;
  std::string ContentVersionId;
  std::string LoginId;
  engine::LocalTime LocalDateTime;
};
struct LoginResponse : AbstractHttpResponse<LoginRequest> {
  ENGINE_TYPE(LoginResponse)
  std::optional<meta::LoginResult> LoginResult;
  core::UniqueId AccountId;  // not sent: the sender takes it from the token

  // The order matters: with an error the other fields are invalid, and an empty LoginResult must
  // not be dereferenced. For example, without ErrorInfo the status Maintenance gives false and
  // SuccessUpdateAvailable gives true.
  bool IsLoggedIn() const { return !ErrorInfo && LoginResult && LoginResult->IsLoggedIn(); }
};

struct RefreshTokenRequest : AbstractHttpRequest<struct RefreshTokenResponse, Routes::Auth::kRefreshToken> {
  ENGINE_TYPE(RefreshTokenRequest)
  int32_t ApiVersion = 3;
  std::string ContentVersionId;
};
struct RefreshTokenResponse : AbstractHttpResponse<RefreshTokenRequest> {
  ENGINE_TYPE(RefreshTokenResponse)
  std::optional<LoginResult> RefreshResult;
};

struct LoginAsSessionServerRequest
    : AbstractHttpRequest<struct LoginAsSessionServerResponse, Routes::Auth::kLoginAsSessionServer> {
  ENGINE_TYPE(LoginAsSessionServerRequest)
  std::string SessionServerKey;
};
struct LoginAsSessionServerResponse : AbstractHttpResponse<LoginAsSessionServerRequest> {
  ENGINE_TYPE(LoginAsSessionServerResponse)
  std::string Token;
};

// Carries no fields, so the account to reset isn't named in the body.
struct ResetAccountRequest : AbstractHttpRequest<struct ResetAccountResponse, Routes::Auth::kResetAccountRelativeUrl> {
};
struct ResetAccountResponse : AbstractHttpResponse<ResetAccountRequest> {
  ENGINE_TYPE(ResetAccountResponse)
  bool Success = false;
};

struct CheckContentUpdateResult {
  ENGINE_RECORD(CheckContentUpdateResult)
  std::string ContentVersionId;
  std::string ContentVersionUrl;

  // For example, the id 7 and the URL u give (Id=7;Url=u).
  std::string ToString() const { return "(Id=" + ContentVersionId + ";Url=" + ContentVersionUrl + ")"; }
};

// Asks whether there is newer content. Has shorter time limits than other requests.
struct CheckContentUpdateApi {
  // Declared first so that Request can name it as its response. Writing struct Response inside the
  // template arguments, as the contracts above do with theirs, would declare meta::Response
  // instead of this nested class.
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kCheckContentUpdate> {
    ENGINE_TYPE(Request)
    std::string ClientVersion;
    core::ClientPlatform ClientPlatform = core::ClientPlatform::Unknown;
    std::string ContentVersionId;
    std::string LoginId;
  };
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    std::optional<CheckContentUpdateResult> Result;
  };
};

}  // namespace meta
