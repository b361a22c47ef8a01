/*
 * Makes the module's types, data repositories and config variables known to the registries that
 * the caller passes in. The three functions share no state, and the lists are kept by hand, so a
 * new cheat or operation has to be added here as well.
 */
#include "cheats/Register.h"

#include "cheats/AccountCheatOperations.h"
#include "cheats/CheatingManager.h"
#include "cheats/Cheats.h"
#include "cheats/QuestCheatOperations.h"
#include "cheats/ServerCheatManager.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/RepositoryList.h"
#include "engine/types/TypeRegistry.h"

namespace cheats {

// The module is named before the first Add, so that the types that follow are added under it.
void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("cheats");
  r.Add<BoostBuildingCheat, BoostCraftingCheat, BoostStartedMissionsCheat, CompleteActiveEventCheat,
        CompleteActiveQuestsCheat, CompleteActiveQuestsAndGetRewardsCheat, CompleteDynamicQuestsCheat,
        ForceUpdateShopCheat, InvokePartialWipeCheat, LevelUpAccountCheat, MaxEverythingCheat, SendItemsToMailboxCheat,
        SendItemToMailboxCheat, SetBattleSessionsFinishedCountCheat, SetCounterValueCheat,
        StepForwardActiveCalendarCheat>();
  // Most requests here are paired with a response. The last two operations have no response type
  // of their own in the list.
  r.Add<BoostBuildingCheatOperationRequest, BoostBuildingCheatOperationResponse, BoostCraftingCheatOperationRequest,
        BoostCraftingCheatOperationResponse, BoostStartedMissionsCheatOperationRequest,
        BoostStartedMissionsCheatOperationResponse, ForceUpdateShopsCheatOperationRequest,
        ForceUpdateShopsCheatOperationResponse, InvokePartialWipeCheatOperationRequest,
        InvokePartialWipeCheatOperationResponse, LevelUpAccountCheatOperationRequest,
        LevelUpAccountCheatOperationResponse, MaxEverythingCheatOperationRequest, MaxEverythingCheatOperationResponse,
        SendItemsToMailboxCheatOperationRequest, SendItemsToMailboxCheatOperationResponse,
        SendItemToMailboxCheatOperationRequest, SendItemToMailboxCheatOperationResponse,
        SetBattleSessionsFinishedCountCheatOperation, SetCounterValueCheatOperation>();
  // The request for dynamic quests has no response beside it, because it answers with
  // CompleteActiveQuestsCheatOperationResponse.
  r.Add<CompleteActiveQuestsCheatOperationRequest, CompleteDynamicQuestsCheatOperationRequest,
        CompleteActiveQuestsCheatOperationResponse, CompleteActiveQuestsAndGetRewardsCheatOperationRequest,
        CompleteActiveQuestsAndGetRewardsCheatOperationResponse, CompleteActiveEventCheatOperationRequest,
        CompleteActiveEventCheatOperationResponse, StepForwardActiveCalendarCheatOperationRequest,
        StepForwardActiveCalendarCheatOperationResponse>();
  r.Add<ApplySelfDamage>();
}

void RegisterRepositories(core::RepositoryList& repositories) {
  // The implementation comes first, then the interface by which other code asks for the
  // repository.
  repositories.Add<CheatOperationDataRepository, ICheatOperationDataRepository>();
  repositories.Add<BattleSessionCheatsSettingsDataRepository, IBattleSessionCheatsSettingsDataRepository>();
}

// Left to CheatingManager, whose IsEnabled decides whether ServerCheatManager::Start registers its
// handler.
void RegisterConfigVars(core::ConfigVarManager& vars) {
  CheatingManager::RegisterConfigVars(vars);
}

}  // namespace cheats
