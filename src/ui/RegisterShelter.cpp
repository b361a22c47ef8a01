/*
 * Passes the classes of the interface outside a raid to the type registry: lobby, shelter, global
 * map, quests, calendar, module construction, crafting, missions, skills and leaderboard. Two of
 * these classes, LobbyUiController and ModuleBuildHubController, also register config vars through
 * the second function. As in the other two registration files, the code only forwards names to an
 * object that the caller owns, and keeps nothing itself.
 */
#include "engine/types/TypeRegistry.h"
#include "ui/Register.h"
#include "ui/calendars/BattlePassController.h"
#include "ui/calendars/BattlePassView.h"
#include "ui/construction/ModuleBuildHubController.h"
#include "ui/construction/ModulePowerController.h"
#include "ui/construction/ModuleRequirementController.h"
#include "ui/construction/ModulesListView.h"
#include "ui/construction/ShelterModuleBuildController.h"
#include "ui/construction/ShelterModuleBuildView.h"
#include "ui/construction/ShelterModuleInListController.h"
#include "ui/construction/ShelterModuleInListView.h"
#include "ui/construction/ShelterModuleInfoView.h"
#include "ui/construction/ShelterModuleView.h"
#include "ui/construction/ShelterModulesBuildListController.h"
#include "ui/construction/ShelterModulesListController.h"
#include "ui/construction/UnlockRequirementController.h"
#include "ui/construction/UpgradeButtonWidgetController.h"
#include "ui/crafting/CraftHub.h"
#include "ui/crafting/CraftHubView.h"
#include "ui/globalmap/GlobalMapFakeController.h"
#include "ui/globalmap/GlobalMapFakeManager.h"
#include "ui/globalmap/GlobalMapLocationInformationController.h"
#include "ui/globalmap/GlobalMapLocationInformationView.h"
#include "ui/globalmap/TopDownCameraControl.h"
#include "ui/globalmap/UnitInformationController.h"
#include "ui/lobby/LobbyUiController.h"
#include "ui/lobby/LogoScreenController.h"
#include "ui/lobby/SocialButtonsController.h"
#include "ui/missions/MissionController.h"
#include "ui/missions/MissionView.h"
#include "ui/missions/ShelterModuleMissionsController.h"
#include "ui/quests/LobbyQuestHubController.h"
#include "ui/quests/QuestFullController.h"
#include "ui/quests/QuestHubController.h"
#include "ui/quests/QuestHubTabController.h"
#include "ui/quests/QuestHubView.h"
#include "ui/quests/QuestObjectiveController.h"
#include "ui/quests/QuestPreviewListDelimiterView.h"
#include "ui/quests/QuestPreviewView.h"
#include "ui/quests/QuestTableView.h"
#include "ui/quests/QuestTimerController.h"
#include "ui/shelter/BlockInformationPanelView.h"
#include "ui/shelter/ModulesUiController.h"
#include "ui/shelter/ShelterHudController.h"
#include "ui/shelter/ShelterHudView.h"
#include "ui/shelter/ShelterUiController.h"
#include "ui/skills/SkillHubController.h"
#include "ui/skills/SkillHubView.h"
#include "ui/skills/SkillInformationController.h"
#include "ui/skills/SkillRows.h"
#include "ui/skills/SkillView.h"
#include "ui/skills/UpdatePointsView.h"
#include "ui/social/LeaderboardController.h"
#include "ui/social/LeaderboardView.h"

namespace ui {

// One Add call takes a whole group of related classes. To add a screen, extend the group it
// belongs to or write a new call; the registry comes in by reference, so each call works on the
// caller's object.
void RegisterShelterTypes(engine::TypeRegistry& r) {
  r.Add<LobbyUiController, LogoScreenController>();
  r.Add<SocialButtonView, SocialButtonsListView, SocialButtonsController>();
  r.Add<BlockInformationPanelView, ShelterUiController, ShelterHudView, ShelterHudController, ModulesUiController>();
  // GlobalMapFakeManager is added as a type, unlike MarketManager and QuestGuidelineManager, which
  // the registration files name only for their config vars. The word Manager in a name therefore
  // does not tell whether a class belongs in these lists.
  r.Add<TopDownCameraControl, GlobalMapFakeManager, GlobalMapFakeController, GlobalMapLocationInformationView,
        GlobalMapLocationInformationController, UnitInformationController>();
  // QuestFullController is not limited to the quest screens. BattlePassController uses one for the
  // quest of the calendar and gives it its own callback for handing over items, so a change to its
  // InitializeFrom or SetQuest touches the calendar too.
  r.Add<QuestObjectiveController, QuestFullController, QuestTimerController, QuestPreviewView,
        QuestPreviewListDelimiterView, QuestTableView, QuestHubView, QuestHubController, QuestHubTabController,
        LobbyQuestHubController>();
  // The calendar screen is spread over two functions: BattlePassController also refers to a
  // ClaimLetterItemsController and a UiItemController, and both of these classes are added in
  // RegisterItemsTypes.
  r.Add<EventRewardView, EventView, BattlePassView, BattlePassController>();
  // ModuleBuildHubController is named again in RegisterShelterConfigVars, so removing it takes an
  // edit in both places.
  r.Add<UpgradeButtonWidgetController, ModuleRequirementController, UnlockRequirementController, ShelterModuleView,
        ShelterModuleInfoView, ShelterModuleBuildView, ShelterModuleBuildController, ModulesListView, LevelInListView,
        ModuleLevelView, ShelterModulesBuildListController, ModuleBuildHubController, ModulePowerView,
        ModulePowerController, ShelterModuleInListView, ShelterModuleInListController, ShelterModulesListController>();
  r.Add<CraftHubView, BindableCraftBenchView, ItemInRecipeView, ModuleView, PowerGeneratorView, CraftHub>();
  r.Add<MissionView, MissionController, ShelterModuleMissionsView, ShelterModuleMissionsController>();
  r.Add<UpdatePointsView, SkillView, SkillHubView, SkillModificationController, SkillPerkController,
        SkillInformationController, SkillHubController>();
  r.Add<LeaderboardEntryView, LeaderboardToggleView, LeaderboardView, LeaderboardController>();
}

// Both calls are static and get the same manager, so the config vars can be registered before any
// lobby or build screen is created.
void RegisterShelterConfigVars(core::ConfigVarManager& vars) {
  LobbyUiController::RegisterConfigVars(vars);
  ModuleBuildHubController::RegisterConfigVars(vars);
}

}  // namespace ui
