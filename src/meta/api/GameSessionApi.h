/*
 * Defines the requests that a battle server makes during a session, from an account's connecting
 * and starting to its result and the end of the whole session. Each API is a struct that serves as
 * a scope for one Request and one Response, bound to each other and to a route at compile time.
 * Four of them concern a single account and carry its id; the last one concerns the session as a
 * whole. Every request also carries ClientVersion.
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "meta/account/AccountDto.h"
#include "meta/api/HttpContracts.h"
#include "meta/experience/IExperienceCalculator.h"
#include "meta/experience/PlayerExperienceEarned.h"
#include "meta/session/BattlePlayerStatistics.h"
#include "meta/state/AccountNotifications.h"
#include "meta/state/AccountQuests.h"
#include "meta/state/SessionInformation.h"

// Requests of battle servers about their sessions. They are sent by IAuthServiceSender.
namespace meta {

namespace Routes::Auth {
// Each route is the template argument of one Request below, so the route follows from the
// request's type.
inline constexpr std::string_view kAccountConnectedToSession = "internal/game-session/account-connected-to-session";
inline constexpr std::string_view kAccountStartedSession = "internal/game-session/account-started-session";
inline constexpr std::string_view kAccountFinishedSession = "internal/game-session/account-finished-session";
inline constexpr std::string_view kCheckAccountCanceledSession = "internal/game-session/check-account-canceled-session";
inline constexpr std::string_view kSessionFinished = "internal/game-session/session-finished";
}  // namespace Routes::Auth

struct AccountConnectedToSessionApi {
  // Declared ahead because Request names it as a template argument before it is defined. The other
  // APIs need this line for the same reason.
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kAccountConnectedToSession> {
    ENGINE_TYPE(Request)
    core::UniqueId AccountId;
    std::string ClientVersion;
  };
  // Success starts as false, so an answer has to confirm the connection explicitly.
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    bool Success = false;
  };
};

// Asks whether an account may join, and for the account's data that the raid needs.
struct AccountStartedSessionApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kAccountStartedSession> {
    ENGINE_TYPE(Request)
    core::UniqueId AccountId;
    // The type is written with meta:: because the member has the same name. Without it, the name
    // would change its meaning within the struct, which C++ doesn't allow.
    std::optional<meta::SessionInformation> SessionInformation;
    std::string ClientVersion;
  };
  struct Response : AbstractHttpResponse<Request> {
    ENGINE_TYPE(Response)
    items::EquipmentDto EquipmentDto;
    meta::AccountNotifications AccountNotifications;
    meta::AccountDto AccountDto;
    meta::AccountQuests AccountQuests;
    // Being optional, a missing list can be told apart from an empty one.
    std::optional<std::vector<items::ItemDto>> SessionCurrencies;
  };
};

// The result of a raid for one account.
struct AccountFinishedSessionParameter {
  ENGINE_RECORD(AccountFinishedSessionParameter)
  core::UniqueId AccountId;
  std::optional<std::vector<items::ItemDto>> LastSeenItemsStates;
  // The equipment is sent as it was before and after the raid, so the receiver can compare the two
  // without a copy of its own.
  items::EquipmentDto EquipmentBeforeSession;
  items::EquipmentDto EquipmentAfterSession;
  std::vector<QuestStateCompressed> QuestStates;
  AccountNotifications Notifications;  // that the raid has added
  // Just the ids, whereas added notifications are sent in full.
  std::vector<core::UniqueId> RemovedNotifications;
  PlayerExperienceEarned EarnedExperience;
  std::optional<std::vector<SkillExperienceEarned>> SkillsExperience;
  std::optional<BattleKillerInfo> KillerInfo;  // if the player has died
  // The default is a successful escape. Whoever fills in the result must set this for any other
  // outcome; setting KillerInfo doesn't change it.
  BattleResultType BattleResult = BattleResultType::EscapedSuccessfully;
  std::string SessionId;
  std::string MapName;
  std::optional<std::vector<items::ItemDto>> SessionCurrencies;
  // As with the currencies above, absent and empty are different values.
  std::optional<std::vector<core::UniqueId>> BoughtItemIds;
  BattlePlayerStatistics::Data Statistics;
};

// The account's id is inside Parameter here, not directly in the request.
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

// Whether the player has given up the session after losing the connection.
struct CheckAccountCanceledSessionApi {
  struct Response;
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kCheckAccountCanceledSession> {
    ENGINE_TYPE(Request)
    core::UniqueId AccountId;
    std::string ClientVersion;
  };
  struct Response : AbstractHttpResponse<Request> {
    // False by default: an answer that doesn't set it means that the player hasn't given up.
    ENGINE_TYPE(Response)
    bool IsCancelationRequested = false;
  };
};

// Sent after the reports of all accounts.
struct SessionFinishedApi {
  struct Response;
  // The only request here without an account id, since it reports the equipment for the session as
  // a whole.
  struct Request : AbstractHttpRequest<Response, Routes::Auth::kSessionFinished> {
    ENGINE_TYPE(Request)
    items::SessionEquipmentDto SessionEquipmentDto;
    std::string ClientVersion;
  };
  // Adds nothing to the base response and has no ENGINE_TYPE, so it needs no Describe.
  struct Response : AbstractHttpResponse<Request> {};
};

}  // namespace meta
