/*
 * Describes the session's operations to the engine's type system: a type id, the base class and a
 * numeric key for each field. The operations that come from clients also carry the mark
 * kSentByClients, while the answers to them don't. Keys are counted from 0 in each class, and both
 * ends of a connection need the same ones.
 */
#include "battle/rules/session/BattleOperations.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

using core::AbstractOperation;

void GoInBattleRequest::Describe(engine::TypeBuilder<GoInBattleRequest>& t) {
  t.TypeId("GoInBattleRequest").Base<AbstractOperation>().Mark(core::kSentByClients);
  t.Field("AccountId", &GoInBattleRequest::AccountId).Key(0);
}

// Ties each value to a name, so a new refusal reason needs a line here too.
void Describe(engine::TypeBuilder<RaidRefusal>& t) {
  t.Value("Unknown", RaidRefusal::Unknown);
  t.Value("IsFinished", RaidRefusal::IsFinished);
  t.Value("IsTakenOver", RaidRefusal::IsTakenOver);
  t.Value("HostHasLeft", RaidRefusal::HostHasLeft);
}

// PlayerId has to be set because its default, 0, is a valid id in the shelter.
// Refuse(RaidRefusal::IsFinished, 90) gives PlayerId -1 and TimeLeft 90; the other fields keep
// their defaults, so AccountQuests is present but holds no data from the session.
GoInBattleResponse GoInBattleResponse::Refuse(RaidRefusal reason, float timeLeft) {
  GoInBattleResponse response;
  response.PlayerId = -1;
  response.Refusal = reason;
  response.TimeLeft = timeLeft;
  return response;
}

void GoInBattleResponse::Describe(engine::TypeBuilder<GoInBattleResponse>& t) {
  t.TypeId("GoInBattleResponse").Base<AbstractOperation>();
  t.Field("PlayerId", &GoInBattleResponse::PlayerId).Key(0);
  t.Field("EquipmentDto", &GoInBattleResponse::EquipmentDto).Key(1);
  t.Field("GameModeType", &GoInBattleResponse::GameModeType).Key(2);
  // Holds key 3 although it isn't sent, so the fields after it keep their keys.
  t.Field("ActiveQuest", &GoInBattleResponse::ActiveQuest).Key(3);
  t.Field("Notifications", &GoInBattleResponse::Notifications).Key(4);
  t.Field("AccountQuests", &GoInBattleResponse::AccountQuests).Key(5);
  t.Field("SessionCurrencies", &GoInBattleResponse::SessionCurrencies).Key(6);
  t.Field("Pricelist", &GoInBattleResponse::Pricelist).Key(7);
  t.Field("Refusal", &GoInBattleResponse::Refusal).Key(8);
  t.Field("TimeLeft", &GoInBattleResponse::TimeLeft).Key(9);
}

void BattleFinishedMessage::Describe(engine::TypeBuilder<BattleFinishedMessage>& t) {
  t.TypeId("BattleFinishedMessage").Base<AbstractOperation>();
  t.Field("Result", &BattleFinishedMessage::Result).Key(0);
  t.Field("Statistics", &BattleFinishedMessage::Statistics).Key(1);
  t.Field("ResultDataExists", &BattleFinishedMessage::ResultDataExists).Key(2);
  t.Field("EarnedExperience", &BattleFinishedMessage::EarnedExperience).Key(3);
  t.Field("KillerInfo", &BattleFinishedMessage::KillerInfo).Key(4);
  t.Field("UpdateExperienceResult", &BattleFinishedMessage::UpdateExperienceResult).Key(5);
}

void ApplySelfKill::Describe(engine::TypeBuilder<ApplySelfKill>& t) {
  t.TypeId("ApplySelfKill").Base<AbstractOperation>().Mark(core::kSentByClients);
  // There are no fields to describe: the handler finds the player through the sender's connection.
  t.Layout(0);
}

void UpdateConfigVarsMessage::Describe(engine::TypeBuilder<UpdateConfigVarsMessage>& t) {
  t.TypeId("UpdateConfigVarsMessage").Base<AbstractOperation>().Mark(core::kSentByClients);
  t.Field("ConfigVars", &UpdateConfigVarsMessage::ConfigVars).Key(0);
}

}  // namespace battle
