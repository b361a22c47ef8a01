#include "net/offline/OfflineLoginService.h"

#include "core/config/ConfigVarManager.h"
#include "core/values/UniqueId.h"
#include "engine/types/EnumInfo.h"
#include "net/offline/OfflineUtils.h"

namespace net {

using core::ExternalLoginProvider;
using engine::Task;

namespace {

// Values of the variable "offline.login_service.login_failed_error_code".
enum ErrorCode : int32_t { None = 0, Unknown = 1, ApiClientRequestRateLimitExceeded = 2, UserNotFound = 3 };

core::ConfigVar* _checkLoginLinkResult;
core::ConfigVar* _loginFailedErrorCode;

}  // namespace

void OfflineLoginService::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_checkLoginLinkResult,
                         {"offline.login_service.check_login_without_link_result", "NoLink",
                          "Available values:\nNoLink\nUnknownExternalLoginProvider\nUnknownError\nLinkedWithFacebook\n"
                          "LinkedWithGooglePlayGamesServices"});
  vars.RegisterConfigVar(_loginFailedErrorCode, {"offline.login_service.login_failed_error_code", "0",
                                                 "Fail first login with error:\n0 == None\n1 == Unknown\n"
                                                 "2 == APIClientRequestRateLimitExceeded\n3 == UserNotFound"});
}

ExternalLoginProvider OfflineLoginService::FindProvider(std::string_view token) {
  if (token == kSocialNetworkToken) return ExternalLoginProvider::Facebook;
  if (token == kGamesServiceToken) return ExternalLoginProvider::GooglePlayGamesServices;
  return ExternalLoginProvider::None;
}

// --- Logins

Task<ILoginService::LoginResult> OfflineLoginService::LoginWithCustomId(std::string customId, bool) {
  co_await _loginThrottler.ThrottleIfNeeded();
  if (!_firstLoginId) _firstLoginId = customId;
  co_await OfflineUtils::RandomDelay(50);
  const int32_t errorCode = _loginFailedErrorCode->IntValue();
  if (_loginFailedProcessed || errorCode == ErrorCode::None || errorCode == ErrorCode::UserNotFound)
    co_return Succeed(customId);
  _loginFailedProcessed = true;
  if (errorCode == ErrorCode::ApiClientRequestRateLimitExceeded) _loginThrottler.Enable();
  co_return Fail("Login failed", LoginErrorCodes::UnknownError);
}

Task<ILoginService::LoginResult> OfflineLoginService::LoginWithToken(std::string token,
                                                                     std::string_view acceptedToken) {
  co_await _loginThrottler.ThrottleIfNeeded();
  co_await OfflineUtils::RandomDelay(50);
  const int32_t errorCode = _loginFailedErrorCode->IntValue();
  if (errorCode == ErrorCode::None && token == acceptedToken) co_return Succeed(token);
  if (errorCode == ErrorCode::UserNotFound) co_return Fail("User not found", LoginErrorCodes::UserNotFound);
  co_return Fail("Unknown error", LoginErrorCodes::UnknownError);
}

Task<ILoginService::LoginResult> OfflineLoginService::LoginWithFacebook(std::string tokenString, bool) {
  return LoginWithToken(std::move(tokenString), kSocialNetworkToken);
}

Task<ILoginService::LoginResult> OfflineLoginService::LoginWithGooglePlayGamesServices(std::string tokenString, bool) {
  return LoginWithToken(std::move(tokenString), kGamesServiceToken);
}

ILoginService::LoginResult OfflineLoginService::Succeed(std::string entityToken) {
  LoginResult result;
  result.EntityToken = std::move(entityToken);
  result.PlayFabId = core::UniqueId::New().ToString();
  result.EntityTokenExpiration = engine::UtcTime::Max();
  _isLoggedIn = true;
  _lastLoginResult = result;
  return result;
}

ILoginService::LoginResult OfflineLoginService::Fail(std::string error, LoginErrorCodes errorCode) {
  LoginResult result;
  result.Error = std::move(error);
  result.ErrorCode = errorCode;
  _isLoggedIn = false;
  _lastLoginResult.reset();
  return result;
}

void OfflineLoginService::Logoff() {
  _isLoggedIn = false;
  _lastLoginResult.reset();
  _loginFailedProcessed = false;
}

// --- Links

Task<ILoginService::LinkAccountCompleted> OfflineLoginService::Link(std::string token, std::string_view acceptedToken) {
  co_await OfflineUtils::RandomDelay(50);
  LinkAccountCompleted completed;
  completed.Success = completed.FirstLink = token == acceptedToken;
  co_return completed;
}

Task<ILoginService::LinkAccountCompleted> OfflineLoginService::LinkFacebookAccount(std::string tokenString) {
  return Link(std::move(tokenString), kSocialNetworkToken);
}

Task<ILoginService::LinkAccountCompleted> OfflineLoginService::LinkGooglePlayGamesServicesAccount(
    std::string tokenString) {
  return Link(std::move(tokenString), kGamesServiceToken);
}

Task<ILoginService::CheckLoginLinkResult> OfflineLoginService::CheckLoginLink() {
  co_await OfflineUtils::RandomDelay(50);
  if (!_lastLoginResult || _firstLoginId != _lastLoginResult->EntityToken) co_return CheckLoginLinkResult::NoLink;
  co_return engine::ParseEnum<CheckLoginLinkResult>(_checkLoginLinkResult->Value())
      .value_or(CheckLoginLinkResult::UnknownError);
}

}  // namespace net
