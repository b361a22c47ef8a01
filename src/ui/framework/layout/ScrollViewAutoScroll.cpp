/*
 * Splits the work between drag events and frames. An event only records the direction, the depth
 * in the edge zone and whether the pointer is in a zone; the frame step first runs down the delay
 * and then moves the list, so a pointer held still keeps scrolling. Leaving the zones resets both
 * the flags and the delay.
 */
#include "ui/framework/layout/ScrollViewAutoScroll.h"

#include <algorithm>
#include <cmath>

#include "core/utils/CheckUtils.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/ScrollView.h"

namespace ui {

void ScrollViewAutoScroll::Describe(engine::TypeBuilder<ScrollViewAutoScroll>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_target", &ScrollViewAutoScroll::_target);
  t.Field("_sensitiveAreaTop", &ScrollViewAutoScroll::_sensitiveAreaTop);
  t.Field("_sensitiveAreaBottom", &ScrollViewAutoScroll::_sensitiveAreaBottom);
  t.Field("_scrollStartDelay", &ScrollViewAutoScroll::_scrollStartDelay);
  t.Field("_movementThreshold", &ScrollViewAutoScroll::_movementThreshold);
  t.Field("_scrollPerSecond", &ScrollViewAutoScroll::_scrollPerSecond);
}

void ScrollViewAutoScroll::OnCreate() {
  core::CheckUtils::ReferenceExistOrThrow(_target, "_target", Object().Name());
  if (!Find<engine::Graphic>()) Object().AddComponent<engine::NonDrawingGraphic>();  // pointers find only graphics
  // Fills the delay timer, which would otherwise start at 0.
  FinishScroll();
}

void ScrollViewAutoScroll::HandleDragEvent(const engine::PointerEvent& e) {
  const auto& rect = static_cast<const engine::RectTransform&>(GetTransform());
  const std::optional<engine::Vec2> point = rect.ScreenToLocal(e.position, e.pressCamera.Get());
  const engine::Rect area = rect.LocalRect();
  // Only the sides are tested here; a pointer above or below the rectangle fits neither zone and
  // ends the scroll further down.
  if (!point || point->x < area.x || point->x >= area.x + area.width) return FinishScroll();

  const float fromTop = (area.y + area.height - point->y) / area.height;
  const float fromBottom = 1 - fromTop;
  const bool isAtTop = fromTop >= 0 && fromTop < _sensitiveAreaTop;
  const bool isAtBottom = fromBottom >= 0 && fromBottom < _sensitiveAreaBottom;
  if (!isAtTop && !isAtBottom) return FinishScroll();
  _entered = true;
  _scrollDirection = isAtTop ? 1.0f : -1.0f;
  // Runs from 0 at the zone's inner border to 1 at the edge. At 20 below the top of a rectangle
  // 400 high, fromTop is 0.05, and a zone of 0.1 gives 0.5. The zone can't be 0 here, since the
  // pointer lies in it.
  _normalizedPenetration = 1 - (isAtTop ? fromTop / _sensitiveAreaTop : fromBottom / _sensitiveAreaBottom);
  // A quick movement restarts the delay, but doesn't interrupt a scroll that has started.
  if (!_scrollStarted && engine::Length(e.delta) > _movementThreshold) _delayTimer = _scrollStartDelay;
}

void ScrollViewAutoScroll::FinishScroll() {
  _entered = _scrollStarted = false;
  _delayTimer = _scrollStartDelay;
}

void ScrollViewAutoScroll::OnUpdate() {
  if (!_entered) return;
  const float seconds = engine::FrameClock::Get().Delta();
  if (!_scrollStarted) {
    _delayTimer -= seconds;
    // The frame that uses up the delay doesn't move the list yet; the next one does.
    _scrollStarted = _delayTimer <= 0;
    return;
  }
  engine::ScrollView& target = *_target;
  const float position = target.NormalizedPosition().y;
  // The normalized position is 1 at the top and 0 at the bottom, so each direction has its own
  // end.
  if (_scrollDirection < 0 ? position < 0 : position > 1) return;
  // With speeds of 0.3 and 0.1, a depth of 0.5 gives 0.2 per second, or 0.004 in a frame of 0.02
  // seconds.
  const float speed = std::lerp(_scrollPerSecond.x, _scrollPerSecond.y, std::clamp(_normalizedPenetration, 0.0f, 1.0f));
  target.SetNormalizedPosition(engine::Axis::Y, position + seconds * _scrollDirection * speed);
}

}  // namespace ui
