#pragma once

#include <functional>

#include "engine/tween/Sequence.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class RectTransform;
}

namespace ui {

class AbstractSwitcher;
class ButtonController;

// Lets the map grow from its corner of the screen over all of it, and back.
class FullMapSwitchController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(FullMapSwitchController)

  // Begins with the small map. The callback hears of each change, and also of this state.
  void InitializeFrom(std::function<void(bool isFullMap)> fullMapCallback);
  void Shutdown();
  void ShowMap() { SetMapState(true); }
  void HideMap() { SetMapState(false); }
  void SetMapState(bool fullMap);
  bool IsFullMap() const { return _isFullMap; }

 private:
  engine::Ref<engine::RectTransform> _map;  // stretched over its parent
  engine::Ref<engine::RectTransform> _miniMapParent;
  engine::Ref<engine::RectTransform> _fullMapParent;
  engine::Ref<ButtonController> _openMapButton;
  engine::Ref<ButtonController> _closeMapButton;
  engine::Ref<AbstractSwitcher> _expandMapSwitcher;
  float _animationDuration = 0.5f;  // seconds

  std::function<void(bool)> _fullMapCallback;
  engine::Tween _animation;
  bool _isFullMap = false;
};

}  // namespace ui
