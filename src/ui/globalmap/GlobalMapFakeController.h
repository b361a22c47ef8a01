#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/base/Time.h"
#include "engine/locale/LocalizedString.h"
#include "engine/math/Types.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/lists/GenericListController.h"
#include "ui/screens/InputLock.h"

namespace battle {
class AnalyticManager;
class GlobalMapManager;
}  // namespace battle
namespace core {
class EventManager;
}
namespace engine {
class Label;
class Transform;
}  // namespace engine
namespace items {
class IItemsOperationProcessor;
}
namespace meta {
class AccountContext;
class IAlertNotificationManager;
struct GlobalMapLocation;
}  // namespace meta

namespace ui {

class AbstractTimerView;
class ButtonController;
class GlobalMapLocationInformationController;
class LocalizationHelper;
class QuestGuidelineManager;
class StopwatchController;
class TopDownCameraControl;
class UiManager;
struct UnitDescription;

// The screen over the world of the global map: a panel for each location and each figure, and the button to a raid.
// Before a raid, the screen checks the player's equipment, and offers to repair it. From then on it waits for the
// search to end, and can't be closed.
class GlobalMapFakeController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(GlobalMapFakeController)

  // The world of the global map, as the screen needs it.
  class IDataProvider {
   public:
    virtual ~IDataProvider() = default;
    virtual int32_t CurrentUnitsCount() const = 0;
    virtual int32_t MaxUnitsCount() const = 0;
    // The number of figures on the map. CurrentUnitsCount doesn't count them.
    virtual int32_t GetUnitsCount() const = 0;
    virtual engine::Vec3 GetUnitPosition(int32_t index) const = 0;
    virtual const UnitDescription& GetUnitDescription(int32_t index) const = 0;
    virtual const std::vector<meta::GlobalMapLocation>& GetLocations() const = 0;
    // The positions of the locations are relative to this transform.
    virtual engine::Transform& GetLocationsRoot() const = 0;
    virtual float GetDeployEstimatedTime() const = 0;  // seconds
  };

  void InjectFrom(engine::Scope& scope) override;
  // Call it once the figures exist. The provider has to stay valid until Shutdown.
  void InitializeFrom(const IDataProvider& dataProvider);
  // Without a provider, the player's items and health aren't checked before a raid.
  void SetHealthDataProvider(const items::ItemsOperationContext::IDataProvider& provider) {
    _contextDataProvider = &provider;
  }
  void Shutdown();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  // False while a quest wants the player to go to a raid.
  bool CanBecomeInvisible() const override;
  TopDownCameraControl& GetTopDownCameraControl() const;

  void ShowNotEnoughUnitsMessage();
  void UpdateUnitsCount();
  // Waits while the player is on the way to a raid.
  void UpdateAllLocationInformation();

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override { _cancellation = {}; }

 private:
  // Before a raid, the screen first updates the automatic repair; then it offers hurt players a repair, and runs it.
  enum class State : uint8_t { Idle, UpdatingAutoRepair, Repairing, Deploying };

  UiManager& Ui() const;
  void AddUnits();
  void UpdateGuidelines();

  // --- The way to a raid
  void OnDeployButtonClicked(const meta::GlobalMapLocation& location, GlobalMapLocationInformationController& panel);
  void OnUpdateAutoRepair();
  void OfferRepair();
  void RepairAndStartDeploy();
  void StartDeploying();
  void OnCancelDeployButtonClicked();
  void SubscribeToEvents();
  void OnMatchmakingEnded();
  void SetCancelButtonAvailable(bool available);
  void SetDeployingMessageVisible(bool visible);
  // Null without a health data provider.
  core::ConnectionIdPtr GetPlayer() const;
  const meta::AccountContext* GetAccountContext() const;  // null without an account

  void OnCloseButtonClicked();
  void OnUnknownButtonClicked(const meta::GlobalMapLocation& location);
  void UpdateTimeLeft();

  engine::Ref<ButtonController> _closeButton;
  engine::Ref<TopDownCameraControl> _topDownCameraControl;
  GenericListController _unitInformation;
  GenericListController _locationInformationList;
  engine::Ref<engine::Label> _unitsCount;
  engine::Ref<BaseView> _unitsCountView;  // contains the number of units
  engine::Ref<BaseView> _busyIndicator;

  engine::LocalizedString _onDeployFailedMessage;
  engine::LocalizedString _onCloseWhileDeployingMessage;
  engine::LocalizedString _unavailableMessage;               // for locations without their own message
  engine::LocalizedString _lowHealthMessage;                 // contains {money-count}
  engine::LocalizedString _cantStartSessionWithItemMessage;  // contains {item-name}
  engine::LocalizedString _notEnoughUnitsMessage;
  engine::LocalizedString _repairButtonText;
  engine::LocalizedString _deployButtonText;
  battle::MessageBoxConfiguration _instantRepairError;

  engine::Ref<AbstractController> _deployingMessageWithProgress;
  engine::Ref<ButtonController> _cancelDeployingButton;
  engine::Ref<StopwatchController> _deployingProgress;
  engine::Ref<AbstractTimerView> _deployingEstimatedTimer;

  core::EventManager* _eventManager = nullptr;
  battle::AnalyticManager* _analyticManager = nullptr;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  const LocalizationHelper* _localizationHelper = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  const IDataProvider* _dataProvider = nullptr;
  const items::ItemsOperationContext::IDataProvider* _contextDataProvider = nullptr;

  State _state = State::Idle;
  engine::Ref<GlobalMapLocationInformationController> _deployingInformationController;  // null while idle
  InputLock _cancellation;                  // locks the input until the request to cancel the raid is answered
  bool _missionInfoRequiresUpdate = false;  // update the missions as soon as the screen is idle
  std::optional<engine::LocalizedString> _timeLeftMessage;  // says when a location opens; set while it is shown
  engine::UtcTime _popupUnlockTime;
};

}  // namespace ui
