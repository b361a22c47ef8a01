/*
 * Tells the engine's type builder how the account cheat operations and their responses are made
 * up: a type id, a base class and the fields under their names. Each operation derives from
 * AbstractCheatOperation and carries the mark core::kSentByClients, while each response derives
 * from AbstractItemOperationResponse and has no mark. The functions share no state and do not call
 * each other. A member added to one of these classes stays out of its description until a Field
 * call names it here.
 */
#include "cheats/AccountCheatOperations.h"
#include "engine/types/TypeBuilder.h"

namespace cheats {

// BoostBuildingCheat fills in DurationLeft alone. The foundation ids keep their initial value
// unless the code that holds the operation sets them before it is executed.
void BoostBuildingCheatOperationRequest::Describe(engine::TypeBuilder<BoostBuildingCheatOperationRequest>& t) {
  // The id is a string literal, so renaming the class does not change it. Whatever refers to the
  // type by its id depends on this text, not on the C++ name.
  t.TypeId("BoostBuildingCheatOperationRequest").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
  t.Field("SelectedShelterModuleFoundationIds",
          &BoostBuildingCheatOperationRequest::SelectedShelterModuleFoundationIds);
  t.Field("DurationLeft", &BoostBuildingCheatOperationRequest::DurationLeft);
}

void BoostBuildingCheatOperationResponse::Describe(engine::TypeBuilder<BoostBuildingCheatOperationResponse>& t) {
  // A response answers a request, so it takes the response base and leaves out kSentByClients.
  t.TypeId("BoostBuildingCheatOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("UpdatedShelterModules", &BoostBuildingCheatOperationResponse::UpdatedShelterModules);
}

// Works like the building boost: the cheat from the catalogue supplies DurationLeft, and the
// recipe ids are left to the code that holds the operation.
void BoostCraftingCheatOperationRequest::Describe(engine::TypeBuilder<BoostCraftingCheatOperationRequest>& t) {
  t.TypeId("BoostCraftingCheatOperationRequest").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
  t.Field("DurationLeft", &BoostCraftingCheatOperationRequest::DurationLeft);
  t.Field("SelectedCraftRecipeDataIds", &BoostCraftingCheatOperationRequest::SelectedCraftRecipeDataIds);
}

void BoostCraftingCheatOperationResponse::Describe(engine::TypeBuilder<BoostCraftingCheatOperationResponse>& t) {
  t.TypeId("BoostCraftingCheatOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("BenchesInProgress", &BoostCraftingCheatOperationResponse::BenchesInProgress);
}

// Unlike the building and crafting boosts, this request has no list to select from; DurationLeft
// is the one field it adds to its base.
void BoostStartedMissionsCheatOperationRequest::Describe(
    engine::TypeBuilder<BoostStartedMissionsCheatOperationRequest>& t) {
  t.TypeId("BoostStartedMissionsCheatOperationRequest").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
  t.Field("DurationLeft", &BoostStartedMissionsCheatOperationRequest::DurationLeft);
}

// Adds no fields to the base response, but still has its own id, which tells it apart from other
// responses with the same base.
void BoostStartedMissionsCheatOperationResponse::Describe(
    engine::TypeBuilder<BoostStartedMissionsCheatOperationResponse>& t) {
  t.TypeId("BoostStartedMissionsCheatOperationResponse").Base<AbstractItemOperationResponse>();
}

// The type itself is the whole command, as there are no parameters to describe.
void ForceUpdateShopsCheatOperationRequest::Describe(engine::TypeBuilder<ForceUpdateShopsCheatOperationRequest>& t) {
  t.TypeId("ForceUpdateShopsCheatOperationRequest").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
}

void ForceUpdateShopsCheatOperationResponse::Describe(engine::TypeBuilder<ForceUpdateShopsCheatOperationResponse>& t) {
  t.TypeId("ForceUpdateShopsCheatOperationResponse").Base<AbstractItemOperationResponse>();
}

// CheatingManager looks for this very class to decide whether to wait for an older login. The
// value of PartialWipeRequested plays no part in that.
void InvokePartialWipeCheatOperationRequest::Describe(engine::TypeBuilder<InvokePartialWipeCheatOperationRequest>& t) {
  t.TypeId("InvokePartialWipeCheatOperationRequest").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
  t.Field("PartialWipeRequested", &InvokePartialWipeCheatOperationRequest::PartialWipeRequested);
}

void InvokePartialWipeCheatOperationResponse::Describe(
    engine::TypeBuilder<InvokePartialWipeCheatOperationResponse>& t) {
  t.TypeId("InvokePartialWipeCheatOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("MessageBeforeWipe", &InvokePartialWipeCheatOperationResponse::MessageBeforeWipe);
}

void LevelUpAccountCheatOperationRequest::Describe(engine::TypeBuilder<LevelUpAccountCheatOperationRequest>& t) {
  // The count is described as a plain field without a range, so this description does not stop
  // zero or a negative number.
  t.TypeId("LevelUpAccountCheatOperationRequest").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
  t.Field("AddLevelsCount", &LevelUpAccountCheatOperationRequest::AddLevelsCount);
}

void LevelUpAccountCheatOperationResponse::Describe(engine::TypeBuilder<LevelUpAccountCheatOperationResponse>& t) {
  t.TypeId("LevelUpAccountCheatOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("UpdateExperienceResult", &LevelUpAccountCheatOperationResponse::UpdateExperienceResult);
}

void MaxEverythingCheatOperationRequest::Describe(engine::TypeBuilder<MaxEverythingCheatOperationRequest>& t) {
  t.TypeId("MaxEverythingCheatOperationRequest").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
}

// Combines the field of the level-up response with that of the building response, under the same
// names.
void MaxEverythingCheatOperationResponse::Describe(engine::TypeBuilder<MaxEverythingCheatOperationResponse>& t) {
  t.TypeId("MaxEverythingCheatOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("UpdateExperienceResult", &MaxEverythingCheatOperationResponse::UpdateExperienceResult);
  t.Field("UpdatedShelterModules", &MaxEverythingCheatOperationResponse::UpdatedShelterModules);
}

void SendItemsToMailboxCheatOperationRequest::Describe(
    engine::TypeBuilder<SendItemsToMailboxCheatOperationRequest>& t) {
  t.TypeId("SendItemsToMailboxCheatOperationRequest").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
  // Comes from the catalogue entry through CreateCheatOperation, because letters use the name of
  // the cheat.
  t.Field("LocalizedName", &SendItemsToMailboxCheatOperationRequest::LocalizedName);
  t.Field("Items", &SendItemsToMailboxCheatOperationRequest::Items);
}

void SendItemsToMailboxCheatOperationResponse::Describe(
    engine::TypeBuilder<SendItemsToMailboxCheatOperationResponse>& t) {
  t.TypeId("SendItemsToMailboxCheatOperationResponse").Base<AbstractItemOperationResponse>();
}

// SendItemToMailboxCheat sets LocalizedName only. The template id, the preset id and the count
// have to be filled in on the finished operation before it is executed.
void SendItemToMailboxCheatOperationRequest::Describe(engine::TypeBuilder<SendItemToMailboxCheatOperationRequest>& t) {
  t.TypeId("SendItemToMailboxCheatOperationRequest").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
  t.Field("LocalizedName", &SendItemToMailboxCheatOperationRequest::LocalizedName);
  t.Field("ItemTemplateId", &SendItemToMailboxCheatOperationRequest::ItemTemplateId);
  t.Field("ItemPresetId", &SendItemToMailboxCheatOperationRequest::ItemPresetId);
  t.Field("Count", &SendItemToMailboxCheatOperationRequest::Count);
}

void SendItemToMailboxCheatOperationResponse::Describe(
    engine::TypeBuilder<SendItemToMailboxCheatOperationResponse>& t) {
  t.TypeId("SendItemToMailboxCheatOperationResponse").Base<AbstractItemOperationResponse>();
}

// The cheat from the catalogue sets SessionsFinishedCount; SessionsSurvivedCount keeps its initial
// value unless the holder of the operation changes it.
void SetBattleSessionsFinishedCountCheatOperation::Describe(
    engine::TypeBuilder<SetBattleSessionsFinishedCountCheatOperation>& t) {
  t.TypeId("SetBattleSessionsFinishedCountCheatOperation").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
  t.Field("SessionsFinishedCount", &SetBattleSessionsFinishedCountCheatOperation::SessionsFinishedCount);
  t.Field("SessionsSurvivedCount", &SetBattleSessionsFinishedCountCheatOperation::SessionsSurvivedCount);
}

// Counter and CounterValue belong together: the first says which counter is meant, the second is
// the value for it.
void SetCounterValueCheatOperation::Describe(engine::TypeBuilder<SetCounterValueCheatOperation>& t) {
  t.TypeId("SetCounterValueCheatOperation").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
  t.Field("Counter", &SetCounterValueCheatOperation::Counter);
  t.Field("CounterValue", &SetCounterValueCheatOperation::CounterValue);
}

}  // namespace cheats
