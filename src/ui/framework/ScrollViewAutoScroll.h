#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvents.h"

namespace engine {
class ScrollView;
}

namespace ui {

// Scrolls a list up or down while something is dragged and held near the upper or lower edge of this rectangle, which
// lies over the list. Whoever has the thing dragged tells it so.
class ScrollViewAutoScroll final : public engine::Component {
 public:
  ENGINE_TYPE(ScrollViewAutoScroll)

  void HandleDragEvent(const engine::PointerEvent& e);
  // The pointer has left it, or the drag is over.
  void FinishScroll();

  void OnCreate() override;
  void OnUpdate() override;

 private:
  engine::Ref<engine::ScrollView> _target;
  float _sensitiveAreaTop = 0.1f;  // of the rectangle's height
  float _sensitiveAreaBottom = 0.1f;
  float _scrollStartDelay = 0.5f;                // seconds
  float _movementThreshold = 10;                 // pixels in one event; more starts the delay again
  engine::Vec2 _scrollPerSecond = {0.3f, 0.1f};  // normalized: far from the edge, and at it

  float _scrollDirection = 1;  // up, or -1
  float _normalizedPenetration = 1;
  float _delayTimer = 0;
  bool _entered = false;
  bool _scrollStarted = false;
};

}  // namespace ui
