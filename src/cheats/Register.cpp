#include "cheats/Register.h"

#include "cheats/AccountCheatOperations.h"
#include "cheats/CheatingManager.h"
#include "cheats/Cheats.h"
#include "cheats/ServerCheatManager.h"
#include "core/config/ConfigVarManager.h"
#include "core/data/RepositoryList.h"
#include "engine/types/TypeRegistry.h"

namespace cheats {

void RegisterTypes(engine::TypeRegistry& r) {
  r.Module("cheats");
  r.Add<BoostBuildingCheat, BoostCraftingCheat, BoostStartedMissionsCheat, CompleteDynamicQuestsCheat,
        ForceUpdateShopCheat, InvokePartialWipeCheat, LevelUpAccountCheat, MaxEverythingCheat, SendItemsToMailboxCheat,
        SendItemToMailboxCheat, SetBattleSessionsFinishedCountCheat, SetCounterValueCheat>();
  r.Add<BoostBuildingCheatOperationRequest, BoostBuildingCheatOperationResponse, BoostCraftingCheatOperationRequest,
        BoostCraftingCheatOperationResponse, BoostStartedMissionsCheatOperationRequest,
        BoostStartedMissionsCheatOperationResponse, ForceUpdateShopsCheatOperationRequest,
        ForceUpdateShopsCheatOperationResponse, InvokePartialWipeCheatOperationRequest,
        InvokePartialWipeCheatOperationResponse, LevelUpAccountCheatOperationRequest,
        LevelUpAccountCheatOperationResponse, MaxEverythingCheatOperationRequest, MaxEverythingCheatOperationResponse,
        SendItemsToMailboxCheatOperationRequest, SendItemsToMailboxCheatOperationResponse,
        SendItemToMailboxCheatOperationRequest, SendItemToMailboxCheatOperationResponse,
        CompleteDynamicQuestsCheatOperationRequest, CompleteActiveQuestsCheatOperationResponse,
        SetBattleSessionsFinishedCountCheatOperation, SetCounterValueCheatOperation>();
  r.Add<ApplySelfDamage>();
}

void RegisterRepositories(core::RepositoryList& repositories) {
  repositories.Add<CheatOperationDataRepository, ICheatOperationDataRepository>();
  repositories.Add<BattleSessionCheatsSettingsDataRepository, IBattleSessionCheatsSettingsDataRepository>();
}

void RegisterConfigVars(core::ConfigVarManager& vars) {
  CheatingManager::RegisterConfigVars(vars);
}

}  // namespace cheats
