/*
 * Lists the missions whose template names the foundation of the shown module, and passes the
 * player's start and delete orders on to the mission manager. The state that links the methods is
 * _foundationId: UpdateWithDisplayList sets it, Shutdown empties it, and while it is empty Refresh
 * draws nothing. A redraw is caused by a new display list, by the missions-updated event, or by a
 * request, which redraws before and after its wait. _busyMissionIds carries the running requests
 * across these redraws, because each one fills the entries anew.
 */
#include "ui/missions/ShelterModuleMissionsController.h"

#include <algorithm>

#include "battle/client/home/GlobalMapManager.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/services/AnalyticManager.h"
#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "meta/missions/MissionEvents.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/screens/UiManager.h"

namespace ui {

using core::UniqueId;
using meta::MissionDto;

static const engine::Logger kLog = engine::Logger::Get("ShelterModuleMissionsController");

void ShelterModuleMissionsView::Describe(engine::TypeBuilder<ShelterModuleMissionsView>& t) {
  t.Base<BaseView>().Implements<engine::IInjectable>();
  t.Field("_missionsList", &ShelterModuleMissionsView::_missionsList);
  t.Field("_noMissions", &ShelterModuleMissionsView::_noMissions);
}

void ShelterModuleMissionsView::SetMissionCount(int32_t count) {
  _missionsList.ClearAfter(count);
  // The placeholder may be left unassigned. It is shown for a count of exactly 0.
  if (BaseView* noMissions = _noMissions.Get()) noMissions->SetVisible(count == 0);
}

void ShelterModuleMissionsController::Describe(engine::TypeBuilder<ShelterModuleMissionsController>& t) {
  using Self = ShelterModuleMissionsController;
  t.Base<AbstractController>().Implements<IShelterScreen>();
  t.Field("_view", &Self::_view);
  t.Field("_itemSelectionController", &Self::_itemSelectionController);
  t.Field("_moduleDescription", &Self::_moduleDescription);
}

void ShelterModuleMissionsController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_globalMapManager, _uiManager, _foundationsRepository, _alertNotificationManager, _uiItemsManager,
            _eventManager, _itemActionListController, _analyticManager);
}

void ShelterModuleMissionsController::InitializeFrom(const ShelterScreenContext&) {
  // The selection works with ids and asks back for the item through this callback, so the lookup
  // happens when an item is needed and not here.
  _itemSelectionController->InitializeFrom(
      [this](const UniqueId& id) { return _uiItemsManager->GetTemplateAsItem(id).get(); }, nullptr,
      {.AutoExpand = ItemSelectionController::AutoExpandInfo::Always});
  // The controller itself is the key, which lets Shutdown drop the subscription by the same
  // pointer. The event may arrive while no module is shown, and Refresh then returns at once.
  _eventManager->Subscribe<meta::GlobalMapMissionsUpdatedEventArgs>([this](const auto&) { Refresh(); }, this);
}

void ShelterModuleMissionsController::Shutdown() {
  _eventManager->UnsubscribeByKey(this);
  // Emptied so that a later Refresh, such as the one at the end of a request that is still
  // running, leaves the cleared list alone.
  _foundationId = UniqueId::Empty;
  View().SetMissionCount(0);
}

void ShelterModuleMissionsController::OnAfterOpen() {
  _alertNotificationManager->DeactivateAlert<meta::MissionNotification>();
  ItemSelectionController& selection = *_itemSelectionController;
  _itemActionListController->InitializeFrom(selection,
                                            {.InfoOnlyAvailableCheck = [](const items::Item&) { return true; }});
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(_itemActionListController);
}

void ShelterModuleMissionsController::OnBeforeClose() {
  _itemSelectionController->ResetSelection();
  _itemActionListController->SetVisible(false);
  // Undoes the call in OnAfterOpen, so that the selection holds no action list while the screen is
  // closed.
  _itemSelectionController->SetItemActionList(nullptr);
}

// --- The list of missions

void ShelterModuleMissionsController::UpdateWithDisplayList(std::span<const UniqueId> moduleIds) {
  // Further ids are ignored. With an empty list the id becomes Empty, which also keeps later
  // mission events from filling the cleared list again.
  _foundationId = moduleIds.empty() ? UniqueId::Empty : moduleIds.front();
  if (_foundationId.IsEmpty())
    View().SetMissionCount(0);
  else
    Refresh();
}

// Fills the list in place: matching missions take the positions 0, 1, 2 and so on, and the final
// SetMissionCount cuts off the rest of a longer earlier list. With five entries before and three
// matches now, entries 0 to 2 are filled again and the last two are removed.
void ShelterModuleMissionsController::Refresh() {
  if (_foundationId.IsEmpty()) return;
  const meta::ShelterModuleFoundationData* foundation = _foundationsRepository->TryGetData(_foundationId);
  if (!foundation) return kLog.Error("Can't find shelter module foundation with id {FoundationId}", _foundationId);
  core::LocalizationUtils::CopyFrom(_moduleDescription->GetString(), foundation->LocalizedDescription);
  int32_t count = 0;
  for (const MissionDto& mission : _globalMapManager->GetMissions()) {
    const meta::MissionTemplateData* missionTemplate = _globalMapManager->GetMissionTemplate(mission.TemplateId);
    // A skipped mission does not advance count, so the list has no gaps.
    if (!missionTemplate || missionTemplate->MainBuiltLeveledShelterModule.ShelterModuleFoundationId != _foundationId)
      continue;
    MissionController& entry = View().GetMissionController(count++);
    entry.InitializeFrom(*this, *_itemSelectionController);
    entry.SetMission(mission);
    // Set on each pass, also to false, because a reused entry may still show the indicator of
    // another mission.
    entry.SetBusyIndicator(std::ranges::count(_busyMissionIds, mission.Id) > 0);
  }
  View().SetMissionCount(count);
}

meta::GlobalMapMissionManagerUtils::MissionPrice ShelterModuleMissionsController::GetPrice(
    const MissionDto& mission) const {
  return _globalMapManager->GetPrice(mission);
}

bool ShelterModuleMissionsController::CanPayForStart(const MissionDto& mission, bool useAlternativePrice) const {
  // The reason for a refusal is dropped here, as the caller wants only yes or no. Start repeats
  // the check and shows the reason to the player.
  items::ErrorCodes error = items::ErrorCodes::None;
  return _globalMapManager->CanStartMission(mission, useAlternativePrice, error);
}

// --- Starting and deleting missions

engine::Task<> ShelterModuleMissionsController::Start(UniqueId missionId, bool useAlternativePrice) {
  const std::vector<MissionDto>& missions = _globalMapManager->GetMissions();
  // Looked up again by id, because the manager's missions may have changed since the entry was
  // drawn.
  const auto mission = std::ranges::find(missions, missionId, &MissionDto::Id);
  if (mission == missions.end()) {
    _uiManager->ShowMessageBox(battle::LocalizationConstantsAsset::Instance()->DefaultErrorCodeMessage, {});
    co_return;
  }
  items::ErrorCodes error = items::ErrorCodes::None;
  if (!_globalMapManager->CanStartMission(*mission, useAlternativePrice, error)) {
    _uiManager->ShowMessageBox(items::ErrorInfo(error), true);
    co_return;
  }
  // Reported only after the check has passed, so a refused start does not count as a watched ad.
  if (useAlternativePrice) _analyticManager->RewardedAdWatched(meta::ShelterTabId::Recon);
  // The id stays in the list until the erase below. Refresh has to follow each change, since the
  // indicator is set only there.
  _busyMissionIds.push_back(missionId);
  Refresh();
  try {
    // The iterator is not used after this wait, during which the manager's list may change. The id
    // was passed by value and so lives on in the coroutine.
    co_await _globalMapManager->StartMission(missionId, useAlternativePrice);
  } catch (const engine::TaskCancelled&) {
    // The request was dropped: the mission must not stay busy.
  }
  std::erase(_busyMissionIds, missionId);
  Refresh();
}

// Marks the mission as busy around the wait in the same way as Start, but has no check of its own
// before the request.
engine::Task<> ShelterModuleMissionsController::Delete(UniqueId missionId) {
  _busyMissionIds.push_back(missionId);
  Refresh();
  try {
    co_await _globalMapManager->DeleteMission(missionId);
  } catch (const engine::TaskCancelled&) {
    // The request was dropped: the mission must not stay busy.
  }
  std::erase(_busyMissionIds, missionId);
  Refresh();
}

}  // namespace ui
