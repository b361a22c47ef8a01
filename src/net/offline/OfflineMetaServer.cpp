#include "net/offline/OfflineMetaServer.h"

#include "core/serial/JwtPayload.h"
#include "core/time/DateTimeUtils.h"
#include "net/NetworkConfigVars.h"

namespace net {

meta::LoginResponse OfflineMetaServer::Login(const meta::LoginRequest& request) {
  core::UniqueId& accountId = _entityTokenToAccountId[request.EntityToken];
  if (accountId.IsEmpty()) accountId = core::UniqueId::New();
  meta::LoginResponse response;
  response.LoginResult = {
      .Token = core::JwtPayloadUtils::CreateTokenWithSuffix("OFFLINE_CLIENT", accountId, _serializer),
      .LoggedIdAtUtc = core::DateTimeUtils::UtcNow()};
  return response;
}

meta::LoginAsSessionServerResponse OfflineMetaServer::LoginAsSessionServer(
    const meta::LoginAsSessionServerRequest& request) {
  meta::LoginAsSessionServerResponse response;
  if (request.SessionServerKey == NetworkConfigVars::SessionServerKey()) {
    response.Token = core::JwtPayloadUtils::CreateTokenWithSuffix("OFFLINE_SERVER", core::UniqueId::Empty, _serializer);
  } else {
    response.ErrorInfo.emplace().Message = "Not the key of a battle server";
  }
  return response;
}

meta::ExperienceDto& OfflineMetaServer::ExperienceOf(const core::UniqueId& accountId) {
  const auto [entry, isNew] = _experiences.try_emplace(accountId);
  if (isNew) _experienceCalculator.CalculateCurrentExperience({.ExperiencePoints = 0, .Level = 1}, entry->second);
  return entry->second;
}

meta::AccountDto OfflineMetaServer::AccountOf(const core::UniqueId& accountId) {
  meta::AccountDto account;
  account.AccountId = accountId;
  account.SessionServerAccountId = accountId.ToString();
  account.ExperienceDto = ExperienceOf(accountId);
  return account;
}

meta::GetAccountInfoResponse OfflineMetaServer::GetAccountInfo(const core::UniqueId& accountId) {
  meta::GetAccountInfoResponse response;
  response.AccountDto = AccountOf(accountId);
  return response;
}

meta::AccountStartedSessionApi::Response OfflineMetaServer::AccountStartedSession(
    const meta::AccountStartedSessionApi::Request& request) {
  meta::AccountStartedSessionApi::Response response;
  response.AccountDto = AccountOf(request.AccountId);
  response.EquipmentDto = _startEquipmentDataRepository.GetData().CreateDto();
  return response;
}

meta::AccountFinishedSessionApi::Response OfflineMetaServer::AccountFinishedSession(
    const meta::AccountFinishedSessionApi::Request& request) {
  meta::ExperienceDto& experience = ExperienceOf(request.Parameter.AccountId);
  const meta::CalculateNewExperienceResult result = _experienceCalculator.CalculateNewExperience(
      experience, request.Parameter.EarnedExperience.GetOverallExperience());
  experience = result.NewExperience;
  meta::AccountFinishedSessionApi::Response response;
  response.UpdateExperienceResult = {.NewExperience = result.NewExperience,
                                     .IsLevelIncreased = result.IsLevelIncreased,
                                     .ExperiencePointsActualIncreased = result.ExperiencePointsActualIncreased};
  return response;
}

}  // namespace net
