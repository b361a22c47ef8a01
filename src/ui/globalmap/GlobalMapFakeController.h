#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "battle/localization/MessageBoxConfiguration.h"
#include "engine/base/Time.h"
#include "engine/locale/Variables.h"
#include "engine/math/Types.h"
#include "items/operations/ItemsOperationContext.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/GenericListController.h"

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
struct GlobalMapLocation;
}

namespace ui {

class AbstractTimerView;
class ButtonController;
class GlobalMapLocationInformationController;
class LocalizationHelper;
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
    // The positions of locations are meant within it.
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
  TopDownCameraControl& GetTopDownCameraControl() const { return *_topDownCameraControl.Get(); }

  void ShowNotEnoughUnitsMessage();
  void UpdateUnitsCount();
  // Has to wait while the player is on their way to a raid.
  void UpdateAllLocationInformation();

  void OnCreate() override;
  void OnUpdate() override;
};

}  // namespace ui
