#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvents.h"

namespace engine {
class ScrollView;
}

namespace ui {

// Scrolls a list up or down while the player holds a dragged item near the upper or lower edge of this rectangle, which
// lies over the list. The code that handles the drag has to call this component.
class ScrollViewAutoScroll final : public engine::Component {
 public:
  ENGINE_TYPE(ScrollViewAutoScroll)

  void HandleDragEvent(const engine::PointerEvent& e);
  // Call it when the pointer has left the rectangle, or when the drag is over.
  void FinishScroll();

  void OnCreate() override;
  void OnUpdate() override;

 private:
  engine::Ref<engine::ScrollView> _target;
  float _sensitiveAreaTop = 0.1f;  // as a fraction of the rectangle's height
  float _sensitiveAreaBottom = 0.1f;
  float _scrollStartDelay = 0.5f;                // seconds
  float _movementThreshold = 10;                 // pixels in one event; a larger movement starts the delay again
  engine::Vec2 _scrollPerSecond = {0.3f, 0.1f};  // normalized speeds: far from the edge, and at the edge

  float _scrollDirection = 1;  // 1 for up, -1 for down
  float _normalizedPenetration = 1;
  float _delayTimer = 0;
  bool _entered = false;
  bool _scrollStarted = false;
};

}  // namespace ui
