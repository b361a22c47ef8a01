/*
 * Registers the bodies of the account, equipment and inventory requests with the engine's type
 * system. Responses name BaseHttpResponse as their base and then add their own payload, while
 * requests list just their fields. Requests without fields, such as GetInventoryRequest, have no
 * description here. The names are plain text beside the member pointers, so a change to a struct
 * has to be repeated here by hand.
 */
#include "meta/api/AccountApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void GetAccountInfoResponse::Describe(engine::TypeBuilder<GetAccountInfoResponse>& t) {
  // The base named here is BaseHttpResponse, although the struct is declared from the
  // AbstractHttpResponse template. The other responses do the same.
  t.Base<BaseHttpResponse>();
  t.Field("AccountDto", &GetAccountInfoResponse::AccountDto);
}

// A plain record without a base: it travels inside SetAccountNicknameResponse as Result and isn't
// a response itself.
void SetAccountNicknameResult::Describe(engine::TypeBuilder<SetAccountNicknameResult>& t) {
  t.Field("Status", &SetAccountNicknameResult::Status);
  t.Field("NextPossibleNicknameChange", &SetAccountNicknameResult::NextPossibleNicknameChange);
  t.Field("MinNicknameLength", &SetAccountNicknameResult::MinNicknameLength);
  t.Field("MaxNicknameLength", &SetAccountNicknameResult::MaxNicknameLength);
}

void SetAccountNicknameRequest::Describe(engine::TypeBuilder<SetAccountNicknameRequest>& t) {
  t.Field("Nickname", &SetAccountNicknameRequest::Nickname);
}

void SetAccountNicknameResponse::Describe(engine::TypeBuilder<SetAccountNicknameResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("Result", &SetAccountNicknameResponse::Result);
}

void SkillLevelIncreaseRequest::Describe(engine::TypeBuilder<SkillLevelIncreaseRequest>& t) {
  t.Field("SkillLevelIncreaseList", &SkillLevelIncreaseRequest::SkillLevelIncreaseList);
}

void SkillLevelIncreaseResponse::Describe(engine::TypeBuilder<SkillLevelIncreaseResponse>& t) {
  t.Base<BaseHttpResponse>();
  // Skills is optional, so an answer can come without it.
  t.Field("Skills", &SkillLevelIncreaseResponse::Skills);
}

void CancelLastSessionResponse::Describe(engine::TypeBuilder<CancelLastSessionResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("State", &CancelLastSessionResponse::State);
}

void GetSessionForReconnectHttpResponse::Describe(engine::TypeBuilder<GetSessionForReconnectHttpResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("SessionServerInformation", &GetSessionForReconnectHttpResponse::SessionServerInformation);
}

void FirstLinkToExternalLoginProviderRequest::Describe(
    engine::TypeBuilder<FirstLinkToExternalLoginProviderRequest>& t) {
  t.Field("EntityToken", &FirstLinkToExternalLoginProviderRequest::EntityToken);
}

void FirstLinkToExternalLoginProviderResponse::Describe(
    engine::TypeBuilder<FirstLinkToExternalLoginProviderResponse>& t) {
  // The request brings a token and the answer names the provider, which is None unless it was set.
  t.Base<BaseHttpResponse>();
  t.Field("ExternalLoginProvider", &FirstLinkToExternalLoginProviderResponse::ExternalLoginProvider);
}

// Serves both GetEquipmentResponse and GetEquipmentSlotsOnlyResponse, which derive from this
// struct and add no members. A field added here therefore shows up in both answers.
void EquipmentResponse::Describe(engine::TypeBuilder<EquipmentResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("Equipment", &EquipmentResponse::Equipment);
  t.Field("AutoRepairStartedAtUtc", &EquipmentResponse::AutoRepairStartedAtUtc);
  t.Field("AutoRepairLastUpdatedAtUtc", &EquipmentResponse::AutoRepairLastUpdatedAtUtc);
  t.Field("AutoRepairWillBeDoneAtUtc", &EquipmentResponse::AutoRepairWillBeDoneAtUtc);
  t.Field("AutoRepairInitialWillBeDoneAtUtc", &EquipmentResponse::AutoRepairInitialWillBeDoneAtUtc);
}

void GetInventoryResponse::Describe(engine::TypeBuilder<GetInventoryResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("Inventory", &GetInventoryResponse::Inventory);
  // Sent beside the inventory rather than inside it, since it isn't part of InventoryDto.
  t.Field("MoveItemsToInventoryAfterSessionIds", &GetInventoryResponse::MoveItemsToInventoryAfterSessionIds);
}

// Gives each status its name. A status added to the enum needs a line here as well, or it has no
// registered name.
void Describe(engine::TypeBuilder<SetAccountNicknameStatus>& t) {
  t.Value("Success", SetAccountNicknameStatus::Success);
  t.Value("Failed", SetAccountNicknameStatus::Failed);
  t.Value("AlreadyTaken", SetAccountNicknameStatus::AlreadyTaken);
  t.Value("InvalidContent", SetAccountNicknameStatus::InvalidContent);
  t.Value("InvalidCharset", SetAccountNicknameStatus::InvalidCharset);
  t.Value("RateLimitExceeded", SetAccountNicknameStatus::RateLimitExceeded);
  t.Value("LengthLimitsViolated", SetAccountNicknameStatus::LengthLimitsViolated);
}

}  // namespace meta
