/*
 * Defines the routes and the bodies with which the account, its equipment and its inventory are
 * requested. Each request type is bound at compile time to its response type and its route, and
 * the response names its request in turn, so the pair can be found from either side. Requests that
 * carry data, and the responses with a payload of their own, have ENGINE_TYPE and a Describe in
 * the source file. The two equipment requests share one payload, EquipmentResponse.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/prefs/AccountPreferences.h"
#include "engine/base/Time.h"
#include "items/dto/ItemDto.h"
#include "meta/account/AccountDto.h"
#include "meta/api/HttpContracts.h"
#include "meta/state/SessionInformation.h"

// Requests for the account, its equipment and its inventory.
namespace meta {

namespace Routes::Meta {
// All routes but the last are template arguments of a request below. They are relative paths
// without a leading slash.
inline constexpr std::string_view kGetAccountInfo = "account/get-account-info";
inline constexpr std::string_view kSetAccountNickname = "account/set-account-nickname";
inline constexpr std::string_view kSkillLevelIncrease = "account/account-skill-level-increase";
inline constexpr std::string_view kCancelLastSession = "account/cancel-last-session";
inline constexpr std::string_view kGetSessionForReconnect = "account/get-session-for-reconnect";
inline constexpr std::string_view kFirstLinkToExternalLoginProvider = "account/first-link-to-external-login-provider";
inline constexpr std::string_view kGetEquipment = "equipment/get-equipment";
inline constexpr std::string_view kGetEquipmentSlotsOnly = "equipment/get-equipment-slots-only";
inline constexpr std::string_view kGetInventory = "inventory/get-inventory";
inline constexpr std::string_view kGetUpdates = "account/get-updates";  // never requested
}  // namespace Routes::Meta

// The values are implicit and count up from Success = 0 to LengthLimitsViolated = 6. Inserting one
// in the middle shifts the numbers after it, so a new status belongs at the end.
enum class SetAccountNicknameStatus : int32_t {
  Success,
  Failed,
  AlreadyTaken,
  InvalidContent,
  InvalidCharset,
  RateLimitExceeded,
  LengthLimitsViolated
};
// A free function, because an enum can't have a member Describe as the structs do.
void Describe(engine::TypeBuilder<SetAccountNicknameStatus>& t);

// Status starts as Success, so code that builds a result for a refused name has to set it
// explicitly.
struct SetAccountNicknameResult {
  ENGINE_RECORD(SetAccountNicknameResult)
  SetAccountNicknameStatus Status = SetAccountNicknameStatus::Success;
  std::optional<engine::UtcTime> NextPossibleNicknameChange;
  // Being optional, an absent limit can be told apart from a limit of 0.
  std::optional<int32_t> MinNicknameLength;
  std::optional<int32_t> MaxNicknameLength;
};

// Writing `struct` before the response's name declares it on the spot, so the request can refer to
// a type that is defined only afterwards. The other requests here use the same form.
struct GetAccountInfoRequest : AbstractHttpRequest<struct GetAccountInfoResponse, Routes::Meta::kGetAccountInfo> {};
// Names its request as the template argument, which closes the link between the two types.
struct GetAccountInfoResponse : AbstractHttpResponse<GetAccountInfoRequest> {
  ENGINE_TYPE(GetAccountInfoResponse)
  meta::AccountDto AccountDto;
};

struct SetAccountNicknameRequest
    : AbstractHttpRequest<struct SetAccountNicknameResponse, Routes::Meta::kSetAccountNickname> {
  ENGINE_TYPE(SetAccountNicknameRequest)
  std::string Nickname;
};
// A missing Result differs from a Result whose Status is a failure, so check that it is there
// before reading the status.
struct SetAccountNicknameResponse : AbstractHttpResponse<SetAccountNicknameRequest> {
  ENGINE_TYPE(SetAccountNicknameResponse)
  std::optional<SetAccountNicknameResult> Result;
};

// Takes a list, so several increases can go in one request.
struct SkillLevelIncreaseRequest
    : AbstractHttpRequest<struct SkillLevelIncreaseResponse, Routes::Meta::kSkillLevelIncrease> {
  ENGINE_TYPE(SkillLevelIncreaseRequest)
  std::vector<SkillLevelIncreaseDto> SkillLevelIncreaseList;
};
struct SkillLevelIncreaseResponse : AbstractHttpResponse<SkillLevelIncreaseRequest> {
  ENGINE_TYPE(SkillLevelIncreaseResponse)
  std::optional<SkillsDto> Skills;
};

// Has no fields, and so doesn't say which account it is about.
struct CancelLastSessionRequest
    : AbstractHttpRequest<struct CancelLastSessionResponse, Routes::Meta::kCancelLastSession> {};
struct CancelLastSessionResponse : AbstractHttpResponse<CancelLastSessionRequest> {
  ENGINE_TYPE(CancelLastSessionResponse)
  std::optional<SessionState> State;
};

struct GetSessionForReconnectHttpRequest
    : AbstractHttpRequest<struct GetSessionForReconnectHttpResponse, Routes::Meta::kGetSessionForReconnect> {};
// The server information is optional: an answer without it offers no session to return to.
struct GetSessionForReconnectHttpResponse : AbstractHttpResponse<GetSessionForReconnectHttpRequest> {
  ENGINE_TYPE(GetSessionForReconnectHttpResponse)
  std::optional<SessionServerInformationDto> SessionServerInformation;
};

// Takes a token of the same name as the one in FirstLinkToExternalLoginProviderOnClientEventArgs.
struct FirstLinkToExternalLoginProviderRequest : AbstractHttpRequest<struct FirstLinkToExternalLoginProviderResponse,
                                                                     Routes::Meta::kFirstLinkToExternalLoginProvider> {
  ENGINE_TYPE(FirstLinkToExternalLoginProviderRequest)
  std::string EntityToken;
};
struct FirstLinkToExternalLoginProviderResponse : AbstractHttpResponse<FirstLinkToExternalLoginProviderRequest> {
  ENGINE_TYPE(FirstLinkToExternalLoginProviderResponse)
  core::ExternalLoginProvider ExternalLoginProvider = core::ExternalLoginProvider::None;
};

// --- The equipment

struct EquipmentResponse : BaseHttpResponse {
  // The payload of both equipment answers. It derives from BaseHttpResponse directly, since it
  // isn't tied to one request.
  ENGINE_TYPE(EquipmentResponse)
  items::EquipmentDto Equipment;
  // These are absent when the body needs no repair.
  std::optional<engine::UtcTime> AutoRepairStartedAtUtc;
  // These three are optional on their own as well, so test each one before use; the type doesn't
  // tie them to each other.
  std::optional<engine::UtcTime> AutoRepairLastUpdatedAtUtc;
  std::optional<engine::UtcTime> AutoRepairWillBeDoneAtUtc;
  std::optional<engine::UtcTime> AutoRepairInitialWillBeDoneAtUtc;
};

struct GetEquipmentRequest : AbstractHttpRequest<struct GetEquipmentResponse, Routes::Meta::kGetEquipment> {};
// The second template argument puts EquipmentResponse in as the base, so the fields are inherited
// and no Describe of its own is needed.
struct GetEquipmentResponse : AbstractHttpResponse<GetEquipmentRequest, EquipmentResponse> {};

// The answer lacks the contents of containers.
struct GetEquipmentSlotsOnlyRequest
    : AbstractHttpRequest<struct GetEquipmentSlotsOnlyResponse, Routes::Meta::kGetEquipmentSlotsOnly> {};
// The same payload type as the full answer. Only the request type tells the two apart, so don't
// take missing contents here for empty containers.
struct GetEquipmentSlotsOnlyResponse : AbstractHttpResponse<GetEquipmentSlotsOnlyRequest, EquipmentResponse> {};

// --- The inventory

struct GetInventoryRequest : AbstractHttpRequest<struct GetInventoryResponse, Routes::Meta::kGetInventory> {};
struct GetInventoryResponse : AbstractHttpResponse<GetInventoryRequest> {
  ENGINE_TYPE(GetInventoryResponse)
  items::InventoryDto Inventory;
  // Absent and empty are different values here, whereas OfflineAccountContextSource keeps the same
  // ids in a plain vector.
  std::optional<std::vector<core::UniqueId>> MoveItemsToInventoryAfterSessionIds;
};

}  // namespace meta
