/*
 * Registers the fields and enum names of the contracts for login, token refresh, account reset and
 * content updates. Every response begins with BaseHttpResponse, which adds ErrorInfo to its own
 * fields. The result records have no base and list just their own. A member that isn't listed
 * stays out of the JSON and keeps its default value on receipt.
 */
#include "meta/api/LoginApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

// A new LoginStatus needs a line here, and LoginResult::IsLoggedIn has to change too if the status
// counts as a login.
void Describe(engine::TypeBuilder<LoginStatus>& t) {
  t.Value("Success", LoginStatus::Success);
  t.Value("ClientOutdated", LoginStatus::ClientOutdated);
  t.Value("ClosedBetaTestEnded", LoginStatus::ClosedBetaTestEnded);
  t.Value("Maintenance", LoginStatus::Maintenance);
  t.Value("SuccessUpdateAvailable", LoginStatus::SuccessUpdateAvailable);
  t.Value("UnknownError", LoginStatus::UnknownError);
  t.Value("ContentUpdateRequired", LoginStatus::ContentUpdateRequired);
}

void LoginResult::Describe(engine::TypeBuilder<LoginResult>& t) {
  t.Field("Token", &LoginResult::Token);
  t.Field("LoggedIdAtUtc", &LoginResult::LoggedIdAtUtc);
  t.Field("Status", &LoginResult::Status);
  // Both times are optional: either can be missing, also with the status Maintenance.
  t.Field("MaintenanceWillBeStartedAtUtc", &LoginResult::MaintenanceWillBeStartedAtUtc);
  t.Field("MaintenanceWillBeDoneAtUtc", &LoginResult::MaintenanceWillBeDoneAtUtc);
}

void LoginRequest::Describe(engine::TypeBuilder<LoginRequest>& t) {
  t.Field("ApiVersion", &LoginRequest::ApiVersion);
  t.Field("EntityToken", &LoginRequest::EntityToken);
  t.Field("ClientPlatform", &LoginRequest::ClientPlatform);
  t.Field("ClientVersion", &LoginRequest::ClientVersion);
  t.Field("ContentVersionId", &LoginRequest::ContentVersionId);
  t.Field("LoginId", &LoginRequest::LoginId);
  t.Field("LocalDateTime", &LoginRequest::LocalDateTime);
}

void LoginResponse::Describe(engine::TypeBuilder<LoginResponse>& t) {
  t.Base<BaseHttpResponse>();
  // This is the member LoginResult, not the type of that name. AccountId isn't registered, so
  // after the JSON is read it still has its default until the sender sets it.
  t.Field("LoginResult", &LoginResponse::LoginResult);
}

void RefreshTokenRequest::Describe(engine::TypeBuilder<RefreshTokenRequest>& t) {
  t.Field("ApiVersion", &RefreshTokenRequest::ApiVersion);
  t.Field("ContentVersionId", &RefreshTokenRequest::ContentVersionId);
}

void RefreshTokenResponse::Describe(engine::TypeBuilder<RefreshTokenResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("RefreshResult", &RefreshTokenResponse::RefreshResult);
}

void LoginAsSessionServerRequest::Describe(engine::TypeBuilder<LoginAsSessionServerRequest>& t) {
  t.Field("SessionServerKey", &LoginAsSessionServerRequest::SessionServerKey);
}

void LoginAsSessionServerResponse::Describe(engine::TypeBuilder<LoginAsSessionServerResponse>& t) {
  t.Base<BaseHttpResponse>();
  // There is no status beside it, so only ErrorInfo and Token tell how the login went.
  t.Field("Token", &LoginAsSessionServerResponse::Token);
}

void ResetAccountResponse::Describe(engine::TypeBuilder<ResetAccountResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("Success", &ResetAccountResponse::Success);
}

void CheckContentUpdateResult::Describe(engine::TypeBuilder<CheckContentUpdateResult>& t) {
  t.Field("ContentVersionId", &CheckContentUpdateResult::ContentVersionId);
  t.Field("ContentVersionUrl", &CheckContentUpdateResult::ContentVersionUrl);
}

// Request in the parameter is the nested class, because names after
// CheckContentUpdateApi::Request:: are looked up inside that class first.
void CheckContentUpdateApi::Request::Describe(engine::TypeBuilder<Request>& t) {
  t.Field("ClientVersion", &Request::ClientVersion);
  t.Field("ClientPlatform", &Request::ClientPlatform);
  t.Field("ContentVersionId", &Request::ContentVersionId);
  t.Field("LoginId", &Request::LoginId);
}

void CheckContentUpdateApi::Response::Describe(engine::TypeBuilder<Response>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("Result", &Response::Result);
}

}  // namespace meta
