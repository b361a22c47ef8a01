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
#include "ui/framework/GenericListController.h"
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

// The screen over the world of the global map: a panel for each location and each figure, and the way to a raid. Before
// the player leaves, it looks through what they take along and offers to repair them. From then on it waits for the
// search to end, and can't be closed.
class GlobalMapFakeController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(GlobalMapFakeController)

  // What there is to see below the screen.
  class IDataProvider {
   public:
    virtual ~IDataProvider() = default;
    virtual int32_t CurrentUnitsCount() const = 0;
    virtual int32_t MaxUnitsCount() const = 0;
    // The figures: not those that are counted above.
    virtual int32_t GetUnitsCount() const = 0;
    virtual engine::Vec3 GetUnitPosition(int32_t index) const = 0;
    virtual const UnitDescription& GetUnitDescription(int32_t index) const = 0;
    virtual const std::vector<meta::GlobalMapLocation>& GetLocations() const = 0;
    // Their positions are meant within it.
    virtual engine::Transform& GetLocationsRoot() const = 0;
    virtual float GetDeployEstimatedTime() const = 0;  // seconds
  };

  void InjectFrom(engine::Scope& scope) override;
  // Once the figures are there. The provider has to stay until Shutdown.
  void InitializeFrom(const IDataProvider& dataProvider);
  // Without it nobody looks at the player's items and health before a raid.
  void SetHealthDataProvider(const items::ItemsOperationContext::IDataProvider& provider) {
    _contextDataProvider = &provider;
  }
  void Shutdown();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  // Not while a quest wants the player to go to a raid.
  bool CanBecomeInvisible() const override;
  TopDownCameraControl& GetTopDownCameraControl() const;

  void ShowNotEnoughUnitsMessage();
  void UpdateUnitsCount();
  // Has to wait while the player is on their way to a raid.
  void UpdateAllLocationInformation();

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override { _cancellation = {}; }

 private:
  // On the way to a raid the automatic repair is looked up; then hurt players are offered another one, and get it.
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
  // Only with a health data provider.
  core::ConnectionIdPtr GetPlayer() const;
  const meta::AccountContext* GetAccountContext() const;  // null without one

  void OnCloseButtonClicked();
  void OnUnknownButtonClicked(const meta::GlobalMapLocation& location);
  void UpdateTimeLeft();

  engine::Ref<ButtonController> _closeButton;
  engine::Ref<TopDownCameraControl> _topDownCameraControl;
  GenericListController _unitInformation;
  GenericListController _locationInformationList;
  engine::Ref<engine::Label> _unitsCount;
  engine::Ref<BaseView> _unitsCountView;  // around it
  engine::Ref<BaseView> _busyIndicator;

  engine::LocalizedString _onDeployFailedMessage;
  engine::LocalizedString _onCloseWhileDeployingMessage;
  engine::LocalizedString _unavailableMessage;               // of locations without one of their own
  engine::LocalizedString _lowHealthMessage;                 // has {money-count}
  engine::LocalizedString _cantStartSessionWithItemMessage;  // has {item-name}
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
  engine::Ref<GlobalMapLocationInformationController> _deployingInformationController;  // unless idle
  InputLock _cancellation;                  // while the player waits for the answer to the wish to stay at home
  bool _missionInfoRequiresUpdate = false;  // as soon as it is idle
  std::optional<engine::LocalizedString> _timeLeftMessage;  // about a location that opens by itself, while it is shown
  engine::UtcTime _popupUnlockTime;
};

}  // namespace ui
