// The way from the global map to a raid.
#include "battle/client/home/MatchmakingEvents.h"
#include "battle/client/services/AnalyticManager.h"
#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "core/locale/LocalizationUtils.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Numeric.h"
#include "items/damage/IHealthDataProvider.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/model/BaseComponent.h"
#include "items/operations/body/RepairFullBodyOperation.h"
#include "items/operations/processing/ErrorInfo.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "items/operations/processing/OperationRules.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/progress/StopwatchController.h"
#include "ui/globalmap/GlobalMapFakeController.h"
#include "ui/globalmap/GlobalMapLocationInformationController.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/screens/FullRepairOffer.h"
#include "ui/screens/UiManager.h"

namespace ui {

// --- Checks and repair before matchmaking

// Returns a carried item that may not enter a raid, or null when there is none.
static const items::BaseComponent* FindForbiddenItem(const meta::AccountContext& accountContext) {
  // Without equipment the check is skipped and nothing counts as forbidden. The out parameter is
  // read only after the check has returned true.
  const items::ItemsFilterPtr& restriction =
      accountContext.GetRepositories().GameplayConstants.GetData().BattleSessionSettings.EntranceRestrictionFilter;
  const items::Equipment* equipment = accountContext.Account().GetEquipment();
  items::Item* forbidden = nullptr;
  const bool isRestricted =
      equipment && items::Utils::IsSessionEntranceRestrictedByItem(restriction.get(), *equipment, forbidden);
  return isRestricted ? forbidden->GetComponent<items::BaseComponent>() : nullptr;
}

// First step on the way to a raid. It ends in an error box, in StartDeploying, or in a request
// whose answer arrives in OnUpdateAutoRepair. The click is reported to analytics before the
// checks, so refused clicks are counted too.
void GlobalMapFakeController::OnDeployButtonClicked(const meta::GlobalMapLocation& location,
                                                    GlobalMapLocationInformationController& panel) {
  _analyticManager->DeployLocationClicked(location.Settings->MapName, true);
  if (!_questGuidelineManager->IsCorrectGuidelineDeployToMissionInteraction(location.Settings->MapId, true)) return;
  // A second click during a running attempt is dropped here, or it would replace the panel of the
  // first one.
  if (_state != State::Idle) return;
  const meta::AccountContext* accountContext = GetAccountContext();
  if (const auto* forbidden = accountContext ? FindForbiddenItem(*accountContext) : nullptr) {
    _cantStartSessionWithItemMessage.Variables().Set(
        "item-name", std::make_shared<engine::LocalizedString>(
                         core::LocalizationUtils::CreateLocalizedString(forbidden->LocalizedShortName())));
    return Ui().ShowMessageBox(_cantStartSessionWithItemMessage);
  }
  // Has to be set before StartDeploying runs, which dereferences it, whether that happens on the
  // next line or after the repair.
  _deployingInformationController = &panel;
  // When the automatic repair is complete by now, the health needn't be checked. Without an
  // account this can't be known, so the update is requested as well.
  if (accountContext && accountContext->IsCompleteAutoRepair(core::DateTimeUtils::UtcNow())) return StartDeploying();
  // The state changes before the request is published, so that an answer given during the
  // publication is already accepted by OnUpdateAutoRepair.
  _state = State::UpdatingAutoRepair;
  _busyIndicator->SetVisible(true);
  _eventManager->Publish(core::RequestUpdateAutoRepairEventArgs());
}

void GlobalMapFakeController::OnUpdateAutoRepair() {
  // An answer in another state doesn't belong to a waiting deploy click and must not start a raid.
  if (_state != State::UpdatingAutoRepair) return;
  _busyIndicator->SetVisible(false);
  const items::IHealthDataProvider* health =
      _contextDataProvider ? _contextDataProvider->GetPlayerHealthDataProvider(GetPlayer()) : nullptr;
  // Missing health data counts as full health. The comparison has a tolerance, so a rounding
  // difference alone doesn't bring up the repair offer.
  if (!health || engine::NearlyEqual(health->GetHealth(), health->GetMaxHealth())) return StartDeploying();
  OfferRepair();
}

// Needs the context data provider, which is certain here: OnUpdateAutoRepair calls this only after
// getting health data from it.
void GlobalMapFakeController::OfferRepair() {
  _state = State::Repairing;
  const FullRepairOffer offer = GetFullRepairOffer(*_contextDataProvider).value_or(FullRepairOffer());

  battle::MessageBoxConfiguration configuration;
  configuration.Message = _lowHealthMessage;
  configuration.Message.Variables().Set("money-count", std::make_shared<engine::StringVariable>(offer.Price));
  configuration.OverrideConfirmButton = configuration.OverrideCancelButton = true;
  configuration.ConfirmButton = _repairButtonText;
  configuration.CancelButton = _deployButtonText;
  // The box's cancel button carries the deploy text, so its callback starts the raid with the
  // present health. The last callback gives up the attempt and returns to Idle. The confirm
  // callback copies CanPay, because the offer is a local variable that is gone when the player
  // answers.
  Ui().ShowMessageBox(
      configuration,
      [this, canPay = offer.CanPay] {
        if (canPay) {
          RepairAndStartDeploy();
        } else {
          _state = State::Idle;
          Ui().ShowMessageBox(items::ErrorCodes::NotEnoughZazoruInPlayer, true);
        }
      },
      true, [this] { StartDeploying(); }, true, [this] { _state = State::Idle; });
}

// The state stays Repairing until the operation has finished, so deploy clicks are ignored in the
// meantime.
void GlobalMapFakeController::RepairAndStartDeploy() {
  using Repair = engine::Task<items::IItemsOperationProcessor::OperationResult>;
  _busyIndicator->SetVisible(true);
  const auto request = std::make_shared<items::RepairFullBodyOperationRequest>();
  _itemsOperationProcessor->ExecuteAsync(request).Then(*this, [this](const Repair& repair) {
    _busyIndicator->SetVisible(false);
    // The repair is cancelled when an operation before it was refused.
    if (repair.State() == engine::TaskState::Done && repair.Result().Success) return StartDeploying();
    // Without the return to Idle, later deploy clicks would have no effect and postponed updates
    // of the locations would never run.
    _state = State::Idle;
    Ui().ShowMessageBox(_instantRepairError, {});
  });
}

// --- Matchmaking

void GlobalMapFakeController::StartDeploying() {
  // The panel of the click still exists at this point, because UpdateAllLocationInformation
  // doesn't rebuild the panels in a state other than Idle.
  _state = State::Deploying;
  _deployingInformationController->SetDeployOperationInProgress(true);
  SetCancelButtonAvailable(true);  // the last search may have ended before its failed cancellation was told
  SetDeployingMessageVisible(true);
  // Published last, so that a search that ends while the event is handled finds everything set up,
  // and OnMatchmakingEnded can reset it.
  _eventManager->Publish(battle::ToBattleButtonClickedEventArgs(_deployingInformationController->GetMapName()));
}

// The subscriptions at the event manager share this object as their key, which lets Shutdown
// remove them with one call.
void GlobalMapFakeController::SubscribeToEvents() {
  _alertNotificationManager->Subscribe([this] { UpdateGuidelines(); }, this, false);
  _eventManager->Subscribe<core::ResponseUpdateAutoRepairEventArgs>([this](const auto&) { OnUpdateAutoRepair(); },
                                                                    this);
  _eventManager->Subscribe<battle::MatchmakingSuccessfulEventArgs>([this](const auto&) { OnMatchmakingEnded(); }, this);
  _eventManager->Subscribe<battle::MatchmakingCanceledEventArgs>([this](const auto&) { OnMatchmakingEnded(); }, this);
  _eventManager->Subscribe<battle::MatchmakingFailedEventArgs>(
      [this](const auto& eventArgs) {
        // Resets the screen first, also when no error box is wanted, so that the box doesn't
        // appear over the progress window.
        OnMatchmakingEnded();
        if (eventArgs.ShowErrorMessage) Ui().ShowMessageBox(_onDeployFailedMessage);
      },
      this);
  _eventManager->Subscribe<battle::MatchmakingCancellationFailedEventArgs>(
      [this](const auto&) {
        // The state stays Deploying. The input is unlocked again, but the cancel button remains
        // disabled until the search ends or a new one starts.
        _cancellation = {};
        SetCancelButtonAvailable(false);
      },
      this);
}

// Common end of a search, be it successful, cancelled or failed; it takes back what StartDeploying
// has set. With the state Idle, the next OnUpdate also makes up for a postponed update of the
// locations.
void GlobalMapFakeController::OnMatchmakingEnded() {
  _state = State::Idle;
  _cancellation = {};
  // The event can arrive without a panel to reset, hence the check.
  if (const auto* panel = _deployingInformationController.Get()) panel->SetDeployOperationInProgress(false);
  SetCancelButtonAvailable(true);
  SetDeployingMessageVisible(false);
}

void GlobalMapFakeController::OnCancelDeployButtonClicked() {
  if (_state != State::Deploying) return;
  // The lock is taken before the request is published. In the other order, an answer during the
  // publication would clear an empty lock, and the one taken afterwards would stay.
  _cancellation = InputLock(&Ui(), _cancelDeployingButton.Get());
  _eventManager->Publish(battle::CancelToBattleButtonClickedEventArgs());
}

void GlobalMapFakeController::SetCancelButtonAvailable(bool available) {
  const ButtonController& button = *_cancelDeployingButton;
  button.SetInteractable(available);
  button.SetDisableOverlayVisible(!available);
}

void GlobalMapFakeController::SetDeployingMessageVisible(bool visible) {
  // Each showing draws a new estimate and starts the stopwatch. Hiding needs no data provider and
  // also works when the window wasn't shown, as in InitializeFrom.
  if (visible) {
    _deployingEstimatedTimer->SetTime(_dataProvider->GetDeployEstimatedTime());
    _deployingProgress->StartStopwatch();
    Ui().ShowModalWithFade(*_deployingMessageWithProgress);
  } else {
    _deployingProgress->Stop();
    _deployingMessageWithProgress->SetVisible(false);
  }
}

core::ConnectionIdPtr GlobalMapFakeController::GetPlayer() const {
  return _contextDataProvider->GetLocalConnectionIdHackReplaceWithAccountContext();
}

// On null, OnDeployButtonClicked skips the check for forbidden items and requests the update of
// the automatic repair.
const meta::AccountContext* GlobalMapFakeController::GetAccountContext() const {
  return _contextDataProvider ? _contextDataProvider->GetAccountContext(GetPlayer()) : nullptr;
}

}  // namespace ui
