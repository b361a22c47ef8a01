/*
 * Registers what battle servers send and receive about their sessions with the engine's type
 * system. Each API struct has a nested Request and Response, described separately; inside a member
 * function, the short names mean the types of that same API. Responses add BaseHttpResponse as
 * their base, requests have none. The large result of a raid is a record of its own, which its
 * request embeds as a single field.
 */
#include "meta/api/GameSessionApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

// The parameter can be written as plain Request because the name is looked up within
// AccountConnectedToSessionApi once the function's qualified name has been read.
void AccountConnectedToSessionApi::Request::Describe(engine::TypeBuilder<Request>& t) {
  t.Field("AccountId", &Request::AccountId);
  t.Field("ClientVersion", &Request::ClientVersion);
}

void AccountConnectedToSessionApi::Response::Describe(engine::TypeBuilder<Response>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("Success", &Response::Success);
}

void AccountStartedSessionApi::Request::Describe(engine::TypeBuilder<Request>& t) {
  t.Field("AccountId", &Request::AccountId);
  // Optional in the struct, so the request can be made without it.
  t.Field("SessionInformation", &Request::SessionInformation);
  t.Field("ClientVersion", &Request::ClientVersion);
}

void AccountStartedSessionApi::Response::Describe(engine::TypeBuilder<Response>& t) {
  t.Base<BaseHttpResponse>();
  // The account's state at the start of the raid. The result sent later has matching parts, such
  // as EquipmentBeforeSession and SessionCurrencies.
  t.Field("EquipmentDto", &Response::EquipmentDto);
  t.Field("AccountNotifications", &Response::AccountNotifications);
  t.Field("AccountDto", &Response::AccountDto);
  t.Field("AccountQuests", &Response::AccountQuests);
  t.Field("SessionCurrencies", &Response::SessionCurrencies);
}

// A record without a base, used as a value inside AccountFinishedSessionApi::Request. A member
// added to the struct needs a line here too, or it stays out of the description.
void AccountFinishedSessionParameter::Describe(engine::TypeBuilder<AccountFinishedSessionParameter>& t) {
  t.Field("AccountId", &AccountFinishedSessionParameter::AccountId);
  t.Field("LastSeenItemsStates", &AccountFinishedSessionParameter::LastSeenItemsStates);
  t.Field("EquipmentBeforeSession", &AccountFinishedSessionParameter::EquipmentBeforeSession);
  t.Field("EquipmentAfterSession", &AccountFinishedSessionParameter::EquipmentAfterSession);
  t.Field("QuestStates", &AccountFinishedSessionParameter::QuestStates);
  t.Field("Notifications", &AccountFinishedSessionParameter::Notifications);
  t.Field("RemovedNotifications", &AccountFinishedSessionParameter::RemovedNotifications);
  t.Field("EarnedExperience", &AccountFinishedSessionParameter::EarnedExperience);
  t.Field("SkillsExperience", &AccountFinishedSessionParameter::SkillsExperience);
  t.Field("KillerInfo", &AccountFinishedSessionParameter::KillerInfo);
  t.Field("BattleResult", &AccountFinishedSessionParameter::BattleResult);
  t.Field("SessionId", &AccountFinishedSessionParameter::SessionId);
  t.Field("MapName", &AccountFinishedSessionParameter::MapName);
  t.Field("SessionCurrencies", &AccountFinishedSessionParameter::SessionCurrencies);
  t.Field("BoughtItemIds", &AccountFinishedSessionParameter::BoughtItemIds);
  t.Field("Statistics", &AccountFinishedSessionParameter::Statistics);
}

void AccountFinishedSessionApi::Request::Describe(engine::TypeBuilder<Request>& t) {
  // The whole result sits one level down under this name, while ClientVersion stays beside it at
  // the top, as in the other requests.
  t.Field("Parameter", &Request::Parameter);
  t.Field("ClientVersion", &Request::ClientVersion);
}

void AccountFinishedSessionApi::Response::Describe(engine::TypeBuilder<Response>& t) {
  t.Base<BaseHttpResponse>();
  // The one piece of data that comes back for a finished raid; it is optional.
  t.Field("UpdateExperienceResult", &Response::UpdateExperienceResult);
}

void CheckAccountCanceledSessionApi::Request::Describe(engine::TypeBuilder<Request>& t) {
  t.Field("AccountId", &Request::AccountId);
  t.Field("ClientVersion", &Request::ClientVersion);
}

void CheckAccountCanceledSessionApi::Response::Describe(engine::TypeBuilder<Response>& t) {
  t.Base<BaseHttpResponse>();
  // The registered name is spelled exactly like the member. Both sides of the exchange have to
  // agree on that spelling.
  t.Field("IsCancelationRequested", &Response::IsCancelationRequested);
}

// Only the request is described: the response of this API has no fields of its own.
void SessionFinishedApi::Request::Describe(engine::TypeBuilder<Request>& t) {
  t.Field("SessionEquipmentDto", &Request::SessionEquipmentDto);
  t.Field("ClientVersion", &Request::ClientVersion);
}

}  // namespace meta
