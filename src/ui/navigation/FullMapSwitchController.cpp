/*
 * Moves a single map object between a small and a full-screen parent and animates it until it
 * fills the new one. The buttons, ShowMap, HideMap and InitializeFrom all go through SetMapState,
 * which keeps the flag, the switcher, the parent and the callback in step.
 */
#include "ui/navigation/FullMapSwitchController.h"

#include "engine/types/TypeBuilder.h"
#include "engine/ui/UiTweens.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/style/Switchers.h"

namespace ui {

void FullMapSwitchController::Describe(engine::TypeBuilder<FullMapSwitchController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &FullMapSwitchController::_view);
  t.Field("_map", &FullMapSwitchController::_map);
  t.Field("_miniMapParent", &FullMapSwitchController::_miniMapParent);
  t.Field("_fullMapParent", &FullMapSwitchController::_fullMapParent);
  t.Field("_openMapButton", &FullMapSwitchController::_openMapButton);
  t.Field("_closeMapButton", &FullMapSwitchController::_closeMapButton);
  t.Field("_expandMapSwitcher", &FullMapSwitchController::_expandMapSwitcher);
  t.Field("_animationDuration", &FullMapSwitchController::_animationDuration);
}

void FullMapSwitchController::InitializeFrom(std::function<void(bool)> fullMapCallback) {
  // Drops the handlers and the callback of an earlier call, so that a second InitializeFrom does
  // not make each click count twice.
  Shutdown();
  _fullMapCallback = std::move(fullMapCallback);
  _openMapButton->OnClick().Add(this, [this] { ShowMap(); });
  _closeMapButton->OnClick().Add(this, [this] { HideMap(); });
  SetMapState(false);
}

void FullMapSwitchController::Shutdown() {
  _openMapButton->OnClick().Remove(this);
  _closeMapButton->OnClick().Remove(this);
  _fullMapCallback = {};
}

void FullMapSwitchController::SetMapState(bool fullMap) {
  _isFullMap = fullMap;
  _expandMapSwitcher->SetState(!fullMap);
  // The old tween is stopped before the parent changes, or it would go on working against the new
  // one.
  _animation.Kill();
  _map->Object().SetParent(&(fullMap ? _fullMapParent : _miniMapParent)->Object());
  engine::Sequence animation(_map.Get());
  // The map is stretched over its parent, so a size and a position of zero mean an exact fit.
  animation.Append(engine::SizeTo(*_map, {}, _animationDuration));
  animation.Join(engine::MoveTo(*_map, {}, _animationDuration));
  _animation = animation.Play();
  // Called as soon as the tween has started, not when it ends.
  if (_fullMapCallback) _fullMapCallback(fullMap);
}

}  // namespace ui
