#pragma once

#include <string>
#include <unordered_map>

#include "core/serial/JsonAbstractionSerializer.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "meta/api/AccountApi.h"
#include "meta/api/GameSessionApi.h"
#include "meta/api/LoginApi.h"

namespace net {

// The meta server of play without a network, inside this process. So far it answers logins and battle servers:
// everybody may play, always with the start equipment, and gains experience. It forgets the accounts with the process.
class OfflineMetaServer {
 public:
  OfflineMetaServer(const core::TypeResolver& typeResolver,
                    const items::IStartEquipmentDataRepository& startEquipmentDataRepository,
                    const meta::IExperienceCalculator& experienceCalculator)
      : _serializer(typeResolver),
        _startEquipmentDataRepository(startEquipmentDataRepository),
        _experienceCalculator(experienceCalculator) {}

  // The same entity token is the same account.
  meta::LoginResponse Login(const meta::LoginRequest& request);
  meta::LoginAsSessionServerResponse LoginAsSessionServer(const meta::LoginAsSessionServerRequest& request);

  meta::GetAccountInfoResponse GetAccountInfo(const core::UniqueId& accountId);
  meta::AccountStartedSessionApi::Response AccountStartedSession(
      const meta::AccountStartedSessionApi::Request& request);
  meta::AccountFinishedSessionApi::Response AccountFinishedSession(
      const meta::AccountFinishedSessionApi::Request& request);

 private:
  meta::ExperienceDto& ExperienceOf(const core::UniqueId& accountId);
  meta::AccountDto AccountOf(const core::UniqueId& accountId);

  const core::JsonAbstractionSerializer _serializer;
  const items::IStartEquipmentDataRepository& _startEquipmentDataRepository;
  const meta::IExperienceCalculator& _experienceCalculator;
  std::unordered_map<std::string, core::UniqueId> _entityTokenToAccountId;
  std::unordered_map<core::UniqueId, meta::ExperienceDto> _experiences;
};

}  // namespace net
