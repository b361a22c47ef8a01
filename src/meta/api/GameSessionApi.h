#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "meta/account/AccountDto.h"
#include "meta/api/HttpContracts.h"
#include "meta/api/Routes.h"
#include "meta/experience/IExperienceCalculator.h"
#include "meta/experience/PlayerExperienceEarned.h"
#include "meta/notifications/AccountNotifications.h"
#include "meta/quests/AccountQuests.h"
#include "meta/session/BattlePlayerStatistics.h"
#include "meta/session/SessionInformation.h"

// What a battle server reports of its session. All of it goes through IAuthServiceSender.
namespace meta {

struct AccountConnectedToSessionApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kAccountConnectedToSession> {
    ENGINE_TYPE(Request)
    core::UniqueId AccountId;
    std::string ClientVersion;
  };
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    bool Success = false;
  };
};

// Asks to let an account in, and for all that the battle needs of it.
struct AccountStartedSessionApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kAccountStartedSession> {
    ENGINE_TYPE(Request)
    core::UniqueId AccountId;
    std::optional<meta::SessionInformation> SessionInformation;
    std::string ClientVersion;
  };
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    items::EquipmentDto EquipmentDto;
    meta::AccountNotifications AccountNotifications;
    meta::AccountDto AccountDto;
    meta::AccountQuests AccountQuests;
    std::optional<std::vector<items::ItemDto>> SessionCurrencies;
  };
};

// How the raid ended for one account.
struct AccountFinishedSessionParameter {
  ENGINE_RECORD(AccountFinishedSessionParameter)
  core::UniqueId AccountId;
  std::optional<std::vector<items::ItemDto>> LastSeenItemsStates;
  items::EquipmentDto EquipmentBeforeSession;
  items::EquipmentDto EquipmentAfterSession;
  std::vector<QuestStateCompressed> QuestStates;
  AccountNotifications Notifications;  // of the raid
  std::vector<core::UniqueId> RemovedNotifications;
  PlayerExperienceEarned EarnedExperience;
  std::optional<std::vector<SkillExperienceEarned>> SkillsExperience;
  std::optional<BattleKillerInfo> KillerInfo;  // of a death
  BattleResultType BattleResult = BattleResultType::EscapedSuccessfully;
  std::string SessionId;
  std::string MapName;
  std::optional<std::vector<items::ItemDto>> SessionCurrencies;
  std::optional<std::vector<core::UniqueId>> BoughtItemIds;
  BattlePlayerStatistics::Data Statistics;
};

struct AccountFinishedSessionApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kAccountFinishedSession> {
    ENGINE_TYPE(Request)
    AccountFinishedSessionParameter Parameter;
    std::string ClientVersion;
  };
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    std::optional<meta::UpdateExperienceResult> UpdateExperienceResult;
  };
};

// Whether the player has given up a session that the connection to him was lost in.
struct CheckAccountCanceledSessionApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kCheckAccountCanceledSession> {
    ENGINE_TYPE(Request)
    core::UniqueId AccountId;
    std::string ClientVersion;
  };
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    bool IsCancelationRequested = false;
  };
};

// After the reports of all accounts.
struct SessionFinishedApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kSessionFinished> {
    ENGINE_TYPE(Request)
    items::SessionEquipmentDto SessionEquipmentDto;
    std::string ClientVersion;
  };
  struct Response : AbstractHttpResponse<Request> {};
};

}  // namespace meta
