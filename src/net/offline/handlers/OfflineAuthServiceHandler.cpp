/*
 * Answers logins inside the process and maps entity tokens to account ids. Login waits, takes the
 * status from the config variables and, if that status counts as logged in, gets an account from
 * FindOrCreateAccount. Linking a provider writes to the same map, which is how a later login with
 * that token reaches the linked account. RegisterConfigVars has to run before the first login,
 * because Login dereferences both variable pointers.
 */
#include "net/offline/handlers/OfflineAuthServiceHandler.h"

#include "core/config/ConfigVarManager.h"
#include "core/serial/JwtPayload.h"
#include "core/time/DateTimeUtils.h"
#include "engine/types/EnumInfo.h"
#include "meta/api/AccountApi.h"
#include "meta/quests/QuestManagerUtils.h"
#include "net/NetworkConfigVars.h"
#include "net/offline/OfflineAccount.h"
#include "net/offline/OfflineLoginService.h"
#include "net/offline/OfflineUtils.h"

namespace net {

using core::UniqueId;
using meta::LoginStatus;

namespace {

// Null until RegisterConfigVars has run; shared by all instances of the handler.
core::ConfigVar* _loginStatus;
core::ConfigVar* _isMaintenanceSoon;

const engine::Duration kMaintenanceDelay = engine::Duration::FromDays(2);

}  // namespace

void OfflineAuthServiceHandler::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_loginStatus,
                         {"offline.login_status", "Success",
                          "Login Statuses:\nUnknownError\nSuccess\nClientOutdated\nClosedBetaTestEnded\nMaintenance\n"
                          "SuccessUpdateAvailable"});
  vars.RegisterConfigVar(_isMaintenanceSoon,
                         {"offline.is_maintenance_soon", "false", "true = show soon maintenance message on login"});
}

void OfflineAuthServiceHandler::RegisterHandlers(HandlerRegistration& registration) {
  registration.Add<meta::LoginAsSessionServerRequest>(
      [this](const auto& request, const auto&) { return LoginAsSessionServer(request); });
  registration.Add<meta::LoginRequest>([this](const auto& request, const auto&) { return Login(request); });
  registration.AddForAccount<meta::ResetAccountRequest>([this](auto& context, const auto&, auto& response) {
    response.Success = _metaServer.ResetAccount(context.GetAccountId());
  });
  registration.Add<meta::CheckContentUpdateApi::Request>(
      [this](const auto&, const auto&) { return CheckContentUpdate(); });
  registration.AddForAccount<meta::FirstLinkToExternalLoginProviderRequest>(
      [this](auto& context, const auto& request, auto& response) {
        const auto provider = OfflineLoginService::FindProvider(request.EntityToken);
        // Refuses before the map or the account is changed.
        if (provider == core::ExternalLoginProvider::None)
          return HandlerRegistration::SetError(response, "Unexpected external login provider");
        // Replaces an earlier entry for this token, so its next login leads to this account and
        // not to the one it gave before.
        _entityTokenToAccountId[request.EntityToken] = context.GetAccountId();
        meta::QuestManagerUtils::FirstLinkToExternalLoginProvider(provider, context);
        response.ExternalLoginProvider = context.Account().ExternalLoginProvider;
      });
}

// Takes the request by value: the coroutine is suspended before it reads the token, and by then
// the caller's request may be gone.
engine::Task<meta::LoginResponse> OfflineAuthServiceHandler::Login(meta::LoginRequest request) {
  co_await OfflineUtils::RandomDelay(1000);
  meta::LoginResult result;
  // Read at each login, so a changed variable counts from the next login on. Text that names no
  // status gives UnknownError.
  result.Status = engine::ParseEnum<LoginStatus>(_loginStatus->Value()).value_or(LoginStatus::UnknownError);
  result.LoggedIdAtUtc = core::DateTimeUtils::UtcNow();
  // At most one of the two times is set: for Maintenance its end, two days after the login,
  // otherwise its start at the same distance if the flag is on.
  if (result.Status == LoginStatus::Maintenance) {
    result.MaintenanceWillBeDoneAtUtc = result.LoggedIdAtUtc + kMaintenanceDelay;
  } else if (_isMaintenanceSoon->BoolValue()) {
    result.MaintenanceWillBeStartedAtUtc = result.LoggedIdAtUtc + kMaintenanceDelay;
  }
  meta::LoginResponse response;
  // A refused login gets a new id that isn't stored, so the check for an empty id below catches
  // only a failed account creation.
  response.AccountId = result.IsLoggedIn() ? FindOrCreateAccount(request.EntityToken) : UniqueId::New();
  if (response.AccountId.IsEmpty()) {
    HandlerRegistration::SetError(response, "Can't create offline context");
    co_return response;
  }
  result.Token = core::JwtPayloadUtils::CreateTokenWithSuffix("OFFLINE_CLIENT", response.AccountId, _serializer);
  response.LoginResult = std::move(result);
  co_return response;
}

UniqueId OfflineAuthServiceHandler::FindOrCreateAccount(const std::string& entityToken) {
  // For an unknown token this adds an empty id, and the reference lets the new id be stored in
  // place. If creation fails, the entry stays as it was and the next login tries again.
  UniqueId& accountId = _entityTokenToAccountId[entityToken];
  if (!accountId.IsEmpty() && _metaServer.HasContext(accountId)) return accountId;
  const auto provider = entityToken == OfflineLoginService::kSocialNetworkToken ? core::ExternalLoginProvider::Facebook
                                                                                : core::ExternalLoginProvider::None;
  // An id that the map knows but that has no context is passed on, so the account isn't requested
  // as a new one.
  const auto created =
      _metaServer.CreateContextAndGetAccountId(provider, accountId.IsEmpty() ? std::nullopt : std::optional(accountId));
  if (created) accountId = *created;
  return created.value_or(UniqueId::Empty);
}

meta::LoginAsSessionServerResponse OfflineAuthServiceHandler::LoginAsSessionServer(
    const meta::LoginAsSessionServerRequest& request) const {
  meta::LoginAsSessionServerResponse response;
  if (request.SessionServerKey == NetworkConfigVars::SessionServerKey()) {
    // Made for the empty id, as the token stands for a server and not for an account.
    response.Token = core::JwtPayloadUtils::CreateTokenWithSuffix("OFFLINE_SERVER", UniqueId::Empty, _serializer);
  } else {
    HandlerRegistration::SetError(response, "Not the key of a battle server");
  }
  return response;
}

engine::Task<meta::CheckContentUpdateApi::Response> OfflineAuthServiceHandler::CheckContentUpdate() {
  co_await OfflineUtils::RandomDelay(50);
  co_return meta::CheckContentUpdateApi::Response();
}

}  // namespace net
