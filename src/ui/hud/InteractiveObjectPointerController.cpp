/*
 * Rebuilds a polyline in late update, from a start point through a list of fixed rects. The start
 * is the pointer rect, which follows a world anchor or rests at the middle, depending on the last
 * call of SetWorldAnchor or ResetWorldAnchor. A change of visibility restarts the drawing, and
 * OnLateUpdate then advances a timer and a segment index until the line is complete.
 */
#include "ui/hud/InteractiveObjectPointerController.h"

#include <algorithm>

#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/RectTransform.h"
#include "ui/framework/layout/WorldSpaceAnchor.h"
#include "ui/framework/style/Switchers.h"

namespace ui {

using Pointer = InteractiveObjectPointerController;

void Pointer::Describe(engine::TypeBuilder<Pointer>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kLateUpdate);
  t.Field("_view", &Pointer::_view);
  t.Field("_pointerAnchor", &Pointer::_pointerAnchor);
  t.Field("_pointerRect", &Pointer::_pointerRect);
  t.Field("_pointerType", &Pointer::_pointerType);
  t.Field("_pointerLineOffset", &Pointer::_pointerLineOffset);
  t.Field("_lineRenderer", &Pointer::_lineRenderer);
  t.Field("_linePoints", &Pointer::_linePoints);
  t.Field("_lineSegmentAnimationTime", &Pointer::_lineSegmentAnimationTime);
}

void Pointer::OnCreate() {
  _pointerAnchor->SetEnabled(false);  // OnLateUpdate moves the anchor, so that the line follows in the same frame
}

void Pointer::SetWorldAnchor(battle::PositionProviderPtr positionProvider) {
  _pointerAnchor->SetAnchorSource(std::move(positionProvider));
  _worldPositionInScreenCenter = false;
  _pointerType->SetState(1);
}

// The old source stays in the anchor, but OnLateUpdate doesn't update the anchor while the flag is
// set.
void Pointer::ResetWorldAnchor() {
  _worldPositionInScreenCenter = true;
  _pointerType->SetState(0);
}

void Pointer::SetVisible(bool value) {
  // Without this test, a repeated call with the same value would restart the line.
  if (IsVisible() == value) return;
  AbstractController::SetVisible(value);
  _lineAnimationTimer = 0;
  // An index equal to the number of points means a finished line. A segment time of zero starts
  // there, which also avoids dividing by it in OnLateUpdate.
  _lineAnimationSegmentIndex = _lineSegmentAnimationTime > 0 ? 0 : _linePoints.size();
}

// Brings a point into the space of the line renderer and drops the depth.
engine::Vec2 Pointer::PlaceOnCanvas(const engine::Transform& point) const {
  const engine::Vec3 place = _lineRenderer->GetTransform().ToLocal(point.Position());
  return {place.x, place.y};
}

void Pointer::OnLateUpdate() {
  if (_worldPositionInScreenCenter) {
    _pointerRect->SetAnchoredPosition({});
  } else {
    _pointerAnchor->ManualUpdate();
  }
  const engine::Vec2 start = PlaceOnCanvas(*_pointerRect) + _pointerLineOffset;
  const bool isDrawn = _lineAnimationSegmentIndex >= _linePoints.size();
  const std::vector<engine::Vec2>& shown = _lineRenderer->Points();
  const engine::RectTransform* last = _linePoints.empty() ? nullptr : _linePoints.back().Get();
  // A finished line over 3 points has 4 entries. Only its two ends are compared, so a change at
  // either of them causes a rebuild.
  if (isDrawn && shown.size() > _linePoints.size() && shown.front() == start &&
      (!last || shown.back() == PlaceOnCanvas(*last)))
    return;

  std::vector<engine::Vec2> points{start};
  for (size_t i = 0; i < _linePoints.size() && i <= _lineAnimationSegmentIndex; ++i) {
    const engine::RectTransform* point = _linePoints[i].Get();
    // While the line grows, a missing point stops it there. Once it is finished, missing points
    // are skipped.
    if (!point && !isDrawn) break;
    if (!point) continue;
    // Earlier segments are full and the current one is partial: at 0.05 of 0.1 seconds it reaches
    // halfway from the previous point.
    const float share =
        i < _lineAnimationSegmentIndex ? 1 : std::clamp(_lineAnimationTimer / _lineSegmentAnimationTime, 0.0f, 1.0f);
    points.push_back(Lerp(points.back(), PlaceOnCanvas(*point), share));
  }
  _lineRenderer->SetPoints(std::move(points));
  if (isDrawn) return;
  _lineAnimationTimer += engine::FrameClock::Get().Delta();
  if (_lineAnimationTimer < _lineSegmentAnimationTime) return;
  // The remainder is kept for the next segment: 0.12 of 0.1 seconds leaves 0.02.
  _lineAnimationTimer -= _lineSegmentAnimationTime;
  ++_lineAnimationSegmentIndex;
}

}  // namespace ui
