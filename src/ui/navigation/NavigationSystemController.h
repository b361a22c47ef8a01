#pragma once

#include "engine/math/Types.h"
#include "ui/controllers/AbstractController.h"

namespace battle {
class ICameraManager;
class INavigationDataProvider;
class InputActions;
}  // namespace battle
namespace core {
class EventManager;
}
namespace engine {
class HudNavigationSystem;
}

namespace ui {

class AbstractCompassView;
class FullMapSwitchController;
class MapLegendController;
class NavigationSystemSceneConfigurationLoader;
class WaypointHighlightChangedEventArgs;

// Compass, map and marks of a raid. The map belongs to a thing that the character wears; without it, a sign tells so.
class NavigationSystemController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(NavigationSystemController)

  void InjectFrom(engine::Scope& scope) override;
  // The provider has to be valid until Shutdown. `onMapSwitched` gets true when the full map opens.
  void InitializeFrom(const battle::INavigationDataProvider& dataProvider,
                      std::function<void(bool)> onMapSwitched = {});
  void Shutdown();

  // Opens and closes the map by its keys. Returns whether the map uses the keys.
  bool HandleInput(const battle::InputActions& inputActions) const;
  bool IsMapOpen() const;

  void OnLateUpdate() override;

 private:
  static constexpr float kDistanceEpsilon = 0.01f;  // square metres

  void OnAfterClose() override;
  void UpdateMinimap() const;
  void UpdateBearings(engine::Vec3 forward, float heading) const;
  void SetWaypoint(const WaypointHighlightChangedEventArgs& way) const;

  engine::Ref<engine::HudNavigationSystem> _hudNavigationSystem;
  engine::Ref<AbstractCompassView> _compassView;
  engine::Ref<BaseView> _mimiMapUnavailableView;
  engine::Ref<FullMapSwitchController> _fullMapSwitcher;
  engine::Ref<MapLegendController> _mapLegendController;
  core::EventManager* _eventManager = nullptr;
  const battle::ICameraManager* _cameraManager = nullptr;
  const NavigationSystemSceneConfigurationLoader* _navigationSystemSceneConfigurationLoader = nullptr;
  const battle::INavigationDataProvider* _dataProvider = nullptr;  // null without a character
};

}  // namespace ui
