/*
 * Runs the compass, the minimap and the full map from one data provider. InitializeFrom stores the
 * provider and subscribes to two events, Shutdown undoes both, and a null _dataProvider makes
 * input, frame updates and closing do nothing in between. Each late update passes the owner and
 * the camera to the HUD navigation system and turns them into compass angles. The events refresh
 * whether the map is available and which compass entries blink. InjectFrom has to come first,
 * because InitializeFrom uses the event manager and the configuration loader at once.
 */
#include "ui/navigation/NavigationSystemController.h"

#include "battle/raid/hud/IHudDataProvider.h"
#include "battle/rules/input/InputActions.h"
#include "battle/stage/camera/CameraManager.h"
#include "core/events/EventManager.h"
#include "engine/hudnav/HudNavigationSystem.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/IAttributeHost.h"
#include "items/attributes/IAttributesDataProvider.h"
#include "meta/attributes/LobbyAttributeManager.h"
#include "ui/guidance/HighlightWaypointUpdateSystem.h"
#include "ui/guidance/NavigationElementParts.h"
#include "ui/navigation/FullMapSwitchController.h"
#include "ui/navigation/HorizontalCompassView.h"
#include "ui/navigation/MapLegend.h"
#include "ui/navigation/NavigationSystemSceneConfigurationLoader.h"

namespace ui {

using engine::Vec3;

// The strings stand apart from the C++ names: renaming a member doesn't rename its entry here.
void NavigationSystemController::Describe(engine::TypeBuilder<NavigationSystemController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kLateUpdate);
  t.Field("_view", &NavigationSystemController::_view);
  t.Field("_hudNavigationSystem", &NavigationSystemController::_hudNavigationSystem);
  t.Field("_compassView", &NavigationSystemController::_compassView);
  t.Field("_mimiMapUnavailableView", &NavigationSystemController::_mimiMapUnavailableView);
  t.Field("_fullMapSwitcher", &NavigationSystemController::_fullMapSwitcher);
  t.Field("_mapLegendController", &NavigationSystemController::_mapLegendController);
}

void NavigationSystemController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _cameraManager, _navigationSystemSceneConfigurationLoader);
}

void NavigationSystemController::InitializeFrom(const battle::INavigationDataProvider& dataProvider,
                                                std::function<void(bool)> onMapSwitched) {
  // Set before UpdateMinimap, which reads the provider without a null check.
  _dataProvider = &dataProvider;
  // Drops the handlers of an earlier call, so that a repeated InitializeFrom doesn't handle each
  // event twice.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<meta::AttributesChangedEventArgs>([this](const auto&) { UpdateMinimap(); }, this);
  _eventManager->Subscribe<WaypointHighlightChangedEventArgs>(
      [this](const WaypointHighlightChangedEventArgs& eventArgs) { SetWaypoint(eventArgs); }, this);
  if (const auto configuration = _navigationSystemSceneConfigurationLoader->SceneConfiguration())
    _hudNavigationSystem->Apply(configuration);
  // The event tells only of later changes, so the present state is read once here.
  UpdateMinimap();
  // The HUD and the legend switch first, then the caller is told. The caller's function is
  // optional, hence the test.
  _fullMapSwitcher->InitializeFrom([this, onMapSwitched = std::move(onMapSwitched)](bool isFullMap) {
    _hudNavigationSystem->SetFullMap(isFullMap);
    _mapLegendController->SetVisible(isFullMap);
    if (onMapSwitched) onMapSwitched(isFullMap);
  });
  _hudNavigationSystem->SetEnabled(true);
}

// Without a provider there is nothing to undo, so a second call returns at once. The map is hidden
// while the switcher is still set up, before its own Shutdown.
void NavigationSystemController::Shutdown() {
  if (!_dataProvider) return;
  _fullMapSwitcher->HideMap();
  _fullMapSwitcher->Shutdown();
  _dataProvider = nullptr;
  _hudNavigationSystem->SetEnabled(false);
  // OnLateUpdate has set these two each frame; clearing them keeps the HUD system from holding on
  // to objects of a character that is gone.
  _hudNavigationSystem->SetPlayer(nullptr);
  _hudNavigationSystem->SetCamera(nullptr);
  _eventManager->UnsubscribeByKey(this);
}

void NavigationSystemController::OnAfterClose() {
  if (_dataProvider) _fullMapSwitcher->HideMap();
}

// An open map claims the input in every frame, even when no key is pressed. A closed one claims it
// only in the frame that opens it, and leaves the key alone while the sign for the missing map is
// visible. The open case returns before the opening test, so one press of OpenMap can't close the
// map and open it again.
bool NavigationSystemController::HandleInput(const battle::InputActions& inputActions) const {
  const battle::GameplayUiActions& keys = inputActions.GameplayUI;
  if (!_dataProvider || !IsVisible()) return false;
  if (IsMapOpen()) {
    if (keys.Close.TriggeredThisFrame() || keys.OpenMap.TriggeredThisFrame()) _fullMapSwitcher->HideMap();
    return true;
  }
  if (!keys.OpenMap.TriggeredThisFrame() || _mimiMapUnavailableView->IsVisible()) return false;
  _fullMapSwitcher->ShowMap();
  return true;
}

bool NavigationSystemController::IsMapOpen() const {
  // The order matters: the switcher is asked only once a provider is there.
  return _dataProvider && IsVisible() && _fullMapSwitcher->IsFullMap();
}

void NavigationSystemController::UpdateMinimap() const {
  const items::IReadOnlyAttributeHost& attributes = _dataProvider->GetPlayerAttributesDataProvider().GetAttributeHost();
  const std::optional<bool> isAvailable = attributes.TryGetBooleanValue(items::AttributeId::MiniMapAbility);
  // No value is not the same as false: the map and the sign then stay as they are.
  if (!isAvailable) return;
  _hudNavigationSystem->SetMapVisible(*isAvailable);
  _mimiMapUnavailableView->SetVisible(!*isAvailable);
  // Losing the ability while the full map is open closes it as well.
  if (!*isAvailable && _fullMapSwitcher->IsFullMap()) _fullMapSwitcher->HideMap();
}

// --- The compass

static Vec3 HorizontalWay(Vec3 from, Vec3 to) {
  // Leaves out the height, so that only the direction on the ground counts: from (1, 5, 1) to (4,
  // 9, 5) gives (3, 0, 4), normalized (0.6, 0, 0.8).
  return engine::NormalizeOrZero(Vec3{to.x - from.x, 0, to.z - from.z});
}

void NavigationSystemController::OnLateUpdate() {
  if (!_dataProvider || !IsVisible()) return;
  const engine::Camera* camera = _cameraManager->MainCamera();
  if (!camera) return;
  // The owner's transform can appear later than the character, so it is set again each frame.
  _hudNavigationSystem->SetPlayer(_dataProvider->GetOwnerTransform());
  _hudNavigationSystem->SetCamera(camera);
  // Only the yaw is used, so looking up or down doesn't move the compass.
  const float yaw = camera->GetTransform().EulerDegrees().y;
  const Vec3 forward = engine::NormalizeOrZero(engine::ForwardOf(engine::Quat::Euler(0, yaw, 0)));
  const float heading = engine::SignedAngle(Vec3::Forward(), forward, Vec3::Up());
  _compassView->SetForwardAngle(heading);
  UpdateBearings(forward, heading);
}

// The bearing is the angle from the view direction to the element, and heading + bearing the angle
// from the world's forward axis. With heading 90 and bearing 30 the compass gets 120 and 30. The
// sum isn't folded back: 170 and 30 give 200.
void NavigationSystemController::UpdateBearings(Vec3 forward, float heading) const {
  const Vec3 owner = _dataProvider->GetOwnerPosition();
  for (const engine::NavigationElement* element : _hudNavigationSystem->Elements()) {
    engine::CompassBarEntry* entry = element->CompassBar();
    if (!entry || element->IsHiddenOnCompass()) continue;
    const int32_t id = entry->Object().InstanceId();
    // Binds an entry when its id is first met; later frames only update its angles.
    if (!_compassView->HasObject(id)) _compassView->BindToAngle(id, entry->Object());
    const float bearing = engine::SignedAngle(forward, HorizontalWay(owner, element->Position()), Vec3::Up());
    _compassView->UpdateBoundObject(id, heading + bearing, bearing);
  }
}

// Makes the compass entries of the elements at the waypoint blink.
void NavigationSystemController::SetWaypoint(const WaypointHighlightChangedEventArgs& way) const {
  // The position is the only link between the event and an element. The limit is for the squared
  // distance, so it means 0.1 m: an element 0.05 m away (0.0025) blinks, one 0.2 m away (0.04)
  // doesn't. An inactive waypoint turns the blinking off for each entry, whatever its distance.
  // The cast gives null for a missing entry or one of another type, which is passed over.
  for (const engine::NavigationElement* element : _hudNavigationSystem->Elements())
    if (const auto* entry = dynamic_cast<const CompassBarElement*>(element->CompassBar()))
      entry->SetBlinkAnimationVisible(way.IsActive &&
                                      engine::DistanceSquared(element->Position(), way.Position) <= kDistanceEpsilon);
}

}  // namespace ui
