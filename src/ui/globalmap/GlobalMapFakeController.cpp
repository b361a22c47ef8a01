/*
 * Builds and refreshes the screen over the global map: panels for figures and locations, quest
 * guidelines on them, the number of units and the messages about locked locations. InjectFrom has
 * to come first, then InitializeFrom takes the data provider, builds the panels and subscribes to
 * events; Shutdown drops the provider, after which updates do nothing or show zeros. The state of
 * the way to a raid is shared with the deploy methods of this class: while it isn't Idle, the
 * location panels are left alone, and OnUpdate rebuilds them later.
 */
#include "ui/globalmap/GlobalMapFakeController.h"

#include "battle/client/services/AnalyticManager.h"
#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "engine/render/Camera.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/progress/StopwatchController.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/framework/layout/WorldSpaceAnchor.h"
#include "ui/globalmap/GlobalMapEvents.h"
#include "ui/globalmap/GlobalMapLocationInformationController.h"
#include "ui/globalmap/TopDownCameraControl.h"
#include "ui/globalmap/UnitInformationController.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/screens/UiManager.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("GlobalMapFakeController");

void GlobalMapFakeController::Describe(engine::TypeBuilder<GlobalMapFakeController>& t) {
  // The mark requests the calls of OnUpdate, on which the countdown and the postponed rebuild
  // depend.
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &GlobalMapFakeController::_view);
  t.Field("_closeButton", &GlobalMapFakeController::_closeButton);
  t.Field("_topDownCameraControl", &GlobalMapFakeController::_topDownCameraControl);
  t.Field("_unitInformation", &GlobalMapFakeController::_unitInformation);
  t.Field("_locationInformationList", &GlobalMapFakeController::_locationInformationList);
  t.Field("_unitsCount", &GlobalMapFakeController::_unitsCount);
  t.Field("_unitsCountView", &GlobalMapFakeController::_unitsCountView);
  t.Field("_busyIndicator", &GlobalMapFakeController::_busyIndicator);
  t.Field("_onDeployFailedMessage", &GlobalMapFakeController::_onDeployFailedMessage);
  t.Field("_onCloseWhileDeployingMessage", &GlobalMapFakeController::_onCloseWhileDeployingMessage);
  t.Field("_unavailableMessage", &GlobalMapFakeController::_unavailableMessage);
  t.Field("_lowHealthMessage", &GlobalMapFakeController::_lowHealthMessage);
  t.Field("_cantStartSessionWithItemMessage", &GlobalMapFakeController::_cantStartSessionWithItemMessage);
  t.Field("_notEnoughUnitsMessage", &GlobalMapFakeController::_notEnoughUnitsMessage);
  t.Field("_repairButtonText", &GlobalMapFakeController::_repairButtonText);
  t.Field("_deployButtonText", &GlobalMapFakeController::_deployButtonText);
  t.Field("_instantRepairError", &GlobalMapFakeController::_instantRepairError);
  t.Field("_deployingMessageWithProgress", &GlobalMapFakeController::_deployingMessageWithProgress);
  t.Field("_cancelDeployingButton", &GlobalMapFakeController::_cancelDeployingButton);
  t.Field("_deployingProgress", &GlobalMapFakeController::_deployingProgress);
  t.Field("_deployingEstimatedTimer", &GlobalMapFakeController::_deployingEstimatedTimer);
}

void GlobalMapFakeController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _unitInformation.SetContainer(scope);
  _locationInformationList.SetContainer(scope);
  scope.Get(_eventManager, _analyticManager, _itemsOperationProcessor, _localizationHelper, _alertNotificationManager,
            _questGuidelineManager);
}

UiManager& GlobalMapFakeController::Ui() const {
  // The screen has to be placed below a UiManager in the scene, as the result is dereferenced at
  // once.
  return *Object().FindAbove<UiManager>();
}

void GlobalMapFakeController::OnCreate() {
  _closeButton->OnClick().Add(this, [this] { OnCloseButtonClicked(); });
  _cancelDeployingButton->OnClick().Add(this, [this] { OnCancelDeployButtonClicked(); });
}

// The provider is set first because the steps after it read from it. Subscribing comes last, so
// that events find the panels built.
void GlobalMapFakeController::InitializeFrom(const IDataProvider& dataProvider) {
  _dataProvider = &dataProvider;
  SetDeployingMessageVisible(false);
  AddUnits();
  UpdateAllLocationInformation();
  SubscribeToEvents();
}

void GlobalMapFakeController::Shutdown() {
  // Taking the provider away and testing it in one step makes a second call, or a call without
  // InitializeFrom, return without effect.
  if (!std::exchange(_dataProvider, nullptr)) return;
  _eventManager->UnsubscribeByKey(this);
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _cancellation = {};
}

void GlobalMapFakeController::SetVisible(bool value) {
  if (value) _busyIndicator->SetVisible(false);
  AbstractController::SetVisible(value);
  // UpdateGuidelines returns early on a hidden screen, so the active guideline has to be cleared
  // here. The base class is called before both, since UpdateGuidelines asks for the new
  // visibility.
  if (!value) _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  UpdateGuidelines();
}

bool GlobalMapFakeController::CanBecomeInvisible() const {
  return !_questGuidelineManager->IsFollowingGuidelineRequired(*this);
}

TopDownCameraControl& GlobalMapFakeController::GetTopDownCameraControl() const {
  return *_topDownCameraControl;
}

// --- Units and locations

static engine::SceneObject& AddPanel(GenericListController& list, engine::Vec3 position) {
  // The list's template needs a WorldSpaceAnchor, which ties the panel to a point in the world.
  engine::SceneObject& panel = list.Add();
  panel.Find<WorldSpaceAnchor>()->SetAnchorPosition(position);
  return panel;
}

// Position and description are fetched with the same index, so the provider has to keep both in
// the same order.
void GlobalMapFakeController::AddUnits() {
  _unitInformation.Clear();
  for (int32_t unit = 0; unit < _dataProvider->GetUnitsCount(); ++unit)
    AddPanel(_unitInformation, _dataProvider->GetUnitPosition(unit))
        .Find<UnitInformationController>()
        ->InitializeFrom(_dataProvider->GetUnitDescription(unit));
}

void GlobalMapFakeController::UpdateAllLocationInformation() {
  if (!_dataProvider) return;
  // Rebuilding would remove the panel that the deploy methods still refer to, so it waits for
  // Idle. A call that does rebuild clears the flag, and OnUpdate doesn't repeat it.
  _missionInfoRequiresUpdate = _state != State::Idle;
  if (_missionInfoRequiresUpdate) return kLog.Info("Schedule mission info update because we are in deploying state");
  _locationInformationList.Clear();
  for (const meta::GlobalMapLocation& location : _dataProvider->GetLocations()) {
    const engine::Vec3 position = core::ToVector3(location.Settings->GlobalMapSettings.Position);
    auto& panel = *AddPanel(_locationInformationList, _dataProvider->GetLocationsRoot().ToWorld(position))
                       .Find<GlobalMapLocationInformationController>();
    panel.InitializeFrom(location);
    // The first callback begins the way to a raid, the second explains why a location is locked.
    panel.SetOnInformationClicked(
        [this](const auto& clicked, auto& itsPanel) { OnDeployButtonClicked(clicked, itsPanel); },
        [this](const auto& clicked, auto&) { OnUnknownButtonClicked(clicked); });
  }
  UpdateUnitsCount();
  // The new panels show no guideline yet, so the guidelines have to follow the rebuild.
  UpdateGuidelines();
}

// Shows quest guidelines on the panels. Works during matchmaking, too, when the panels aren't rebuilt.
void GlobalMapFakeController::UpdateGuidelines() {
  if (!_dataProvider || !IsVisible()) return;
  // Cleared before the loop, so that a guideline that is no longer required doesn't stay active.
  // The loop sets it again where it still applies.
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  for (int32_t i = 0; i < _locationInformationList.Count(); ++i) {
    engine::SceneObject* object = _locationInformationList.Get(i);
    const auto& panel = *object->Find<GlobalMapLocationInformationController>();
    const auto guideline = _questGuidelineManager->GetGlobalMapMissionGuidelineNotification(panel.GetMapId());
    panel.SetDeployGuidelineVisible(guideline != nullptr);
    if (guideline && guideline->QuestGuidelineInfo.IsFollowGuidelineRequired)
      _questGuidelineManager->SetActiveFollowingGuideline(guideline, object, *this);
  }
  QuestGuidelineManager::ActiveGuidelineInfo following;
  std::function<void()> showMessage;
  // Without an active guideline the function stays empty, and handing it to the figures replaces a
  // callback from an earlier call. The lambda keeps its own hold on the notification, because the
  // local variable ends with this method.
  if (_questGuidelineManager->HasAnyActiveFollowingGuideline(false, &following))
    showMessage = [this, guideline = following.NotificationData] {
      _questGuidelineManager->ShowFollowGuidelineMessage(guideline.get());
    };
  for (int32_t i = 0; i < _unitInformation.Count(); ++i)
    _unitInformation.Get(i)->Find<UnitInformationController>()->SetShowMessageCallback(showMessage);
}

void GlobalMapFakeController::UpdateUnitsCount() {
  // Without a provider the text becomes "0/0" and the view is hidden. With 2 of 5 units it reads
  // "2/5".
  const int32_t current = _dataProvider ? _dataProvider->CurrentUnitsCount() : 0;
  const int32_t max = _dataProvider ? _dataProvider->MaxUnitsCount() : 0;
  _unitsCount->SetText(engine::Format("{0}/{1}", current, max));
  _unitsCountView->SetVisible(max > 0);  // without a maximum there are no missions for units
}

void GlobalMapFakeController::ShowNotEnoughUnitsMessage() {
  Ui().ShowMessageBox(_notEnoughUnitsMessage);
}

// Checks the state on each update, because it returns to Idle in several places: after a search, a
// failed repair or a closed repair offer. The countdown comes first, as it must run even when no
// rebuild is pending.
void GlobalMapFakeController::OnUpdate() {
  UpdateTimeLeft();
  if (!_missionInfoRequiresUpdate || _state != State::Idle) return;
  kLog.Info("Execute scheduled update");
  UpdateAllLocationInformation();
}

// Closing is only announced here; whoever receives the event has to hide the screen.
void GlobalMapFakeController::OnCloseButtonClicked() {
  if (_state == State::Deploying) return Ui().ShowMessageBox(_onCloseWhileDeployingMessage);
  _eventManager->Publish(GlobalMapClosedEventArgs());
}

// --- Locked locations

void GlobalMapFakeController::OnUnknownButtonClicked(const meta::GlobalMapLocation& location) {
  const meta::MapSettingsData& map = *location.Settings;
  _analyticManager->DeployLocationClicked(map.MapName, false);
  if (!_questGuidelineManager->IsCorrectGuidelineDeployToMissionInteraction(map.MapId, true)) return;
  // Ends the countdown of an earlier message, which this click may replace with a message without
  // a time.
  _timeLeftMessage.reset();
  battle::MessageBoxConfiguration configuration;
  // Lets the box close by itself when the location opens. Without an unlock time it stays until
  // the player closes it.
  configuration.AutoCloseAt = location.UnlockTime;
  if (map.UnlockRequirementsMessage.IsEmpty()) {
    configuration.Message = _unavailableMessage;
  } else {
    configuration.Message = core::LocalizationUtils::CreateLocalizedString(map.UnlockRequirementsMessage);
    if (map.UnlockRequirements)
      _localizationHelper->AddVariableFromFilter(configuration.Message, *map.UnlockRequirements);
    if (location.UnlockTime) {
      // UpdateTimeLeft reads both members, so they are set before the call. The time has to be
      // filled in before the message goes into the configuration, or the box would open without
      // it.
      _popupUnlockTime = *location.UnlockTime;
      _timeLeftMessage = configuration.Message;
      UpdateTimeLeft();
      configuration.Message = *_timeLeftMessage;
    }
  }
  // Stops the countdown in OnUpdate once the message is closed.
  Ui().ShowMessageBox(configuration, [this] { _timeLeftMessage.reset(); });
}

void GlobalMapFakeController::UpdateTimeLeft() {
  if (!_timeLeftMessage) return;
  // Stops at zero: five seconds after the unlock time, the difference of -5 seconds becomes 0.
  // With 90 seconds left, the message shows 00:01:30.
  const engine::Duration left = std::max(_popupUnlockTime - core::DateTimeUtils::UtcNow(), engine::Duration());
  _localizationHelper->ApplyTime(*_timeLeftMessage, left, R"(hh\:mm\:ss)");
}

}  // namespace ui
