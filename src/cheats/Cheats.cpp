/*
 * Describes the catalogue entry and its cheats to the type builder, and lets each cheat create the
 * operation it stands for. Control comes from CheatOperationData::CreateCheatOperation, which
 * passes the entry's localized name to the cheat it holds. The cheat makes a new operation, copies
 * its own settings into it and returns it as a CheatOperationPtr. Cheats are never changed by
 * this, so one entry can be used again and again, and the caller may alter the operation it
 * receives.
 */
#include "cheats/Cheats.h"

#include "cheats/AccountCheatOperations.h"
#include "cheats/QuestCheatOperations.h"
#include "engine/types/TypeBuilder.h"

namespace cheats {

using core::LocalizedReference;

// There is no TypeId here, unlike for the cheats: an entry is a plain record, and the part that
// varies is the object behind Cheat.
void CheatOperationData::Describe(engine::TypeBuilder<CheatOperationData>& t) {
  t.Field("Id", &CheatOperationData::Id);
  t.Field("Alias", &CheatOperationData::Alias);
  t.Field("LocalizedName", &CheatOperationData::LocalizedName);
  t.Field("Order", &CheatOperationData::Order);
  t.Field("UiStyle", &CheatOperationData::UiStyle);
  // Points to some implementation of ICheat. The implementations below have type ids of their own,
  // since the pointer's static type does not tell which one it is.
  t.Field("Cheat", &CheatOperationData::Cheat);
}

void BoostBuildingCheat::Describe(engine::TypeBuilder<BoostBuildingCheat>& t) {
  // Implements links the class to the interface that CheatOperationData::Cheat points to. A new
  // cheat needs the same link and an id that no other type uses.
  t.TypeId("BoostBuildingCheat").Implements<ICheat>();
  t.Field("DurationLeft", &BoostBuildingCheat::DurationLeft);
}
// The name parameter is unnamed because this operation has no use for the cheat's name; only the
// two mailbox cheats pass it on.
CheatOperationPtr BoostBuildingCheat::CreateCheatOperation(const LocalizedReference&) const {
  // Kept as the concrete type so that its fields can be set; the return converts it to the base
  // pointer.
  auto operation = std::make_shared<BoostBuildingCheatOperationRequest>();
  operation->DurationLeft = DurationLeft;
  return operation;
}

void BoostCraftingCheat::Describe(engine::TypeBuilder<BoostCraftingCheat>& t) {
  t.TypeId("BoostCraftingCheat").Implements<ICheat>();
  t.Field("DurationLeft", &BoostCraftingCheat::DurationLeft);
}
// The recipe ids of the request are not touched, as the catalogue has no setting for them.
CheatOperationPtr BoostCraftingCheat::CreateCheatOperation(const LocalizedReference&) const {
  auto operation = std::make_shared<BoostCraftingCheatOperationRequest>();
  operation->DurationLeft = DurationLeft;
  return operation;
}

void BoostStartedMissionsCheat::Describe(engine::TypeBuilder<BoostStartedMissionsCheat>& t) {
  t.TypeId("BoostStartedMissionsCheat").Implements<ICheat>();
  t.Field("DurationLeft", &BoostStartedMissionsCheat::DurationLeft);
}
CheatOperationPtr BoostStartedMissionsCheat::CreateCheatOperation(const LocalizedReference&) const {
  auto operation = std::make_shared<BoostStartedMissionsCheatOperationRequest>();
  // Copied as it is, without a check or a conversion, so the cheat and the request must mean the
  // same unit.
  operation->DurationLeft = DurationLeft;
  return operation;
}

void CompleteDynamicQuestsCheat::Describe(engine::TypeBuilder<CompleteDynamicQuestsCheat>& t) {
  t.TypeId("CompleteDynamicQuestsCheat").Implements<ICheat>();
  t.Field("GetNewDynamicQuestInstantly", &CompleteDynamicQuestsCheat::GetNewDynamicQuestInstantly);
}
// The flag travels with the request; nothing here looks at quests or completes them.
CheatOperationPtr CompleteDynamicQuestsCheat::CreateCheatOperation(const LocalizedReference&) const {
  auto operation = std::make_shared<CompleteDynamicQuestsCheatOperationRequest>();
  operation->GetNewDynamicQuestInstantly = GetNewDynamicQuestInstantly;
  return operation;
}

void CompleteActiveQuestsCheat::Describe(engine::TypeBuilder<CompleteActiveQuestsCheat>& t) {
  t.TypeId("CompleteActiveQuestsCheat").Implements<ICheat>();
}
// Has no settings to copy, so a request in its initial state is enough.
CheatOperationPtr CompleteActiveQuestsCheat::CreateCheatOperation(const LocalizedReference&) const {
  return std::make_shared<CompleteActiveQuestsCheatOperationRequest>();
}

void CompleteActiveQuestsAndGetRewardsCheat::Describe(engine::TypeBuilder<CompleteActiveQuestsAndGetRewardsCheat>& t) {
  t.TypeId("CompleteActiveQuestsAndGetRewardsCheat").Implements<ICheat>();
}
// Uses a request type of its own rather than a flag on CompleteActiveQuestsCheatOperationRequest,
// so the two cheats can be told apart by type.
CheatOperationPtr CompleteActiveQuestsAndGetRewardsCheat::CreateCheatOperation(const LocalizedReference&) const {
  return std::make_shared<CompleteActiveQuestsAndGetRewardsCheatOperationRequest>();
}

void CompleteActiveEventCheat::Describe(engine::TypeBuilder<CompleteActiveEventCheat>& t) {
  t.TypeId("CompleteActiveEventCheat").Implements<ICheat>();
}
CheatOperationPtr CompleteActiveEventCheat::CreateCheatOperation(const LocalizedReference&) const {
  return std::make_shared<CompleteActiveEventCheatOperationRequest>();
}

void ForceUpdateShopCheat::Describe(engine::TypeBuilder<ForceUpdateShopCheat>& t) {
  t.TypeId("ForceUpdateShopCheat").Implements<ICheat>();
}
// The cheat's name has "Shop" while the request has "Shops"; their type ids differ in the same
// way.
CheatOperationPtr ForceUpdateShopCheat::CreateCheatOperation(const LocalizedReference&) const {
  return std::make_shared<ForceUpdateShopsCheatOperationRequest>();
}

void InvokePartialWipeCheat::Describe(engine::TypeBuilder<InvokePartialWipeCheat>& t) {
  t.TypeId("InvokePartialWipeCheat").Implements<ICheat>();
  t.Field("PartialWipeRequested", &InvokePartialWipeCheat::PartialWipeRequested);
}
CheatOperationPtr InvokePartialWipeCheat::CreateCheatOperation(const LocalizedReference&) const {
  auto operation = std::make_shared<InvokePartialWipeCheatOperationRequest>();
  // An empty optional is passed on as empty. CheatingManager applies its waiting rule to this
  // request in either case.
  operation->PartialWipeRequested = PartialWipeRequested;
  return operation;
}

void LevelUpAccountCheat::Describe(engine::TypeBuilder<LevelUpAccountCheat>& t) {
  t.TypeId("LevelUpAccountCheat").Implements<ICheat>();
  t.Field("AddLevelsCount", &LevelUpAccountCheat::AddLevelsCount);
}
CheatOperationPtr LevelUpAccountCheat::CreateCheatOperation(const LocalizedReference&) const {
  auto operation = std::make_shared<LevelUpAccountCheatOperationRequest>();
  // The number is an amount to add, not a target level: with AddLevelsCount = 5 the request
  // carries 5, whatever level the account has.
  operation->AddLevelsCount = AddLevelsCount;
  return operation;
}

void MaxEverythingCheat::Describe(engine::TypeBuilder<MaxEverythingCheat>& t) {
  t.TypeId("MaxEverythingCheat").Implements<ICheat>();
}
// The request takes no limits or amounts from the catalogue.
CheatOperationPtr MaxEverythingCheat::CreateCheatOperation(const LocalizedReference&) const {
  return std::make_shared<MaxEverythingCheatOperationRequest>();
}

void SendItemsToMailboxCheat::Describe(engine::TypeBuilder<SendItemsToMailboxCheat>& t) {
  t.TypeId("SendItemsToMailboxCheat").Implements<ICheat>();
  t.Field("ItemsToSendList", &SendItemsToMailboxCheat::ItemsToSendList);
}
CheatOperationPtr SendItemsToMailboxCheat::CreateCheatOperation(const LocalizedReference& localizedName) const {
  auto operation = std::make_shared<SendItemsToMailboxCheatOperationRequest>();
  // Letters show the name of the cheat, so the entry's name has to go along with the items.
  operation->LocalizedName = localizedName;
  // Copies the whole list. Moving it is not possible in a const method, and the catalogue needs
  // its list for the next use.
  operation->Items = ItemsToSendList;
  return operation;
}

void SendItemToMailboxCheat::Describe(engine::TypeBuilder<SendItemToMailboxCheat>& t) {
  t.TypeId("SendItemToMailboxCheat").Implements<ICheat>();
}
// Returns an operation that is not ready to run: only the name is set, and the item has to follow.
CheatOperationPtr SendItemToMailboxCheat::CreateCheatOperation(const LocalizedReference& localizedName) const {
  auto operation = std::make_shared<SendItemToMailboxCheatOperationRequest>();
  operation->LocalizedName = localizedName;
  return operation;
}

void SetBattleSessionsFinishedCountCheat::Describe(engine::TypeBuilder<SetBattleSessionsFinishedCountCheat>& t) {
  t.TypeId("SetBattleSessionsFinishedCountCheat").Implements<ICheat>();
  t.Field("SessionsFinishedCount", &SetBattleSessionsFinishedCountCheat::SessionsFinishedCount);
}
CheatOperationPtr SetBattleSessionsFinishedCountCheat::CreateCheatOperation(const LocalizedReference&) const {
  auto operation = std::make_shared<SetBattleSessionsFinishedCountCheatOperation>();
  // The one value the catalogue offers for this operation; its SessionsSurvivedCount is left
  // alone.
  operation->SessionsFinishedCount = SessionsFinishedCount;
  return operation;
}

void SetCounterValueCheat::Describe(engine::TypeBuilder<SetCounterValueCheat>& t) {
  t.TypeId("SetCounterValueCheat").Implements<ICheat>();
  t.Field("Counter", &SetCounterValueCheat::Counter);
  t.Field("CounterValue", &SetCounterValueCheat::CounterValue);
}
// Both values are copied together, so the request never pairs the catalogue's value with a
// different counter.
CheatOperationPtr SetCounterValueCheat::CreateCheatOperation(const LocalizedReference&) const {
  auto operation = std::make_shared<SetCounterValueCheatOperation>();
  operation->Counter = Counter;
  operation->CounterValue = CounterValue;
  return operation;
}

void StepForwardActiveCalendarCheat::Describe(engine::TypeBuilder<StepForwardActiveCalendarCheat>& t) {
  t.TypeId("StepForwardActiveCalendarCheat").Implements<ICheat>();
  t.Field("StepForwardDelta", &StepForwardActiveCalendarCheat::StepForwardDelta);
}
// Passes on a Duration rather than a bare number, so the unit is part of the type and needs no
// agreement between cheat and request.
CheatOperationPtr StepForwardActiveCalendarCheat::CreateCheatOperation(const LocalizedReference&) const {
  auto operation = std::make_shared<StepForwardActiveCalendarCheatOperationRequest>();
  operation->StepForwardDelta = StepForwardDelta;
  return operation;
}

}  // namespace cheats
