/*
 * Turns the geometry of other objects, the canvas or the device into positions, scales, anchors,
 * offsets and placeholder counts. Rectangles are measured in their own local space, so points pass
 * from one object to another through world space. The two trackers recompute on enable and on
 * frame steps, as their flags allow, and compare before they write. The safe area and the
 * placeholder row are checked each frame against a remembered value, while the stretch over the
 * canvas runs once at the start.
 */
#include "ui/framework/layout/PlacementHelpers.h"

#include <cmath>

#include "engine/base/Numeric.h"
#include "engine/device/IDevice.h"
#include "engine/math/Vector.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "ui/framework/layout/LayoutHelpers.h"

namespace ui {

namespace {

// The limit applies to the squared distance, so points less than about 0.00001 apart count as
// equal and rounding noise causes no write.
bool IsSame(engine::Vec2 a, engine::Vec2 b) {
  return engine::DistanceSquared(a, b) < 1e-10f;
}

// Takes the point as lying in the plane of `from` and drops the depth of the result, so the two
// planes have to be parallel for an exact answer.
engine::Vec2 Moved(engine::Vec2 point, const engine::Transform& from, const engine::Transform& to) {
  const engine::Vec3 converted = to.ToLocal(from.ToWorld({point.x, point.y, 0}));
  return {converted.x, converted.y};
}

// Holds the rectangle as a Ref and asks for it again after the wait, because it can be destroyed
// before the frame ends.
engine::Task<> RebuildAtEndOfFrame(engine::TaskOwner&, engine::Ref<engine::RectTransform> rect) {
  co_await engine::EndOfFrame();
  if (engine::RectTransform* transform = rect.Get()) engine::RebuildNow(*transform);
}

}  // namespace

engine::Vec2 KeepWithin(engine::Vec2 point, engine::Vec2 low, engine::Vec2 high) {
  // The lower bound is tested first, which settles crossed bounds: with low 5 and high 3, a value
  // of 4 gives 5 and a value of 6 gives 3. std::clamp would be undefined there.
  const auto along = [](float value, float from, float to) {
    if (value < from) return from;
    return value > to ? to : value;
  };
  return {along(point.x, low.x, high.x), along(point.y, low.y, high.y)};
}

void PositionTracker::Describe(engine::TypeBuilder<PositionTracker>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate).Mark(engine::Steps::kLateUpdate);
  t.Field("_observableTarget", &PositionTracker::_observableTarget);
  t.Field("_positionLimiter", &PositionTracker::_positionLimiter);
  t.Field("_positionOffset", &PositionTracker::_positionOffset);
  t.Field("_rectTransformChangeExpose", &PositionTracker::_rectTransformChangeExpose);
  t.Field("_setPositionOnEnable", &PositionTracker::_setPositionOnEnable);
  t.Field("_setPositionOnUpdate", &PositionTracker::_setPositionOnUpdate);
  t.Field("_setPositionOnLateUpdate", &PositionTracker::_setPositionOnLateUpdate);
}

// The subscription is keyed by `this` and lasts until OnDestroy removes it, so disabling the
// tracker doesn't end it. Without the removal, the event would call into a destroyed object.
void PositionTracker::OnCreate() {
  if (OnRectTransformChangeExpose* other = _rectTransformChangeExpose.Get())
    other->OnRectTransformChange().Add(this, [this] { UpdatePosition(); });
}
void PositionTracker::OnDestroy() {
  if (OnRectTransformChangeExpose* other = _rectTransformChangeExpose.Get())
    other->OnRectTransformChange().Remove(this);
}
void PositionTracker::OnEnable() {
  if (_setPositionOnEnable) UpdatePosition();
}
void PositionTracker::OnUpdate() {
  if (_setPositionOnUpdate) UpdatePosition();
}
void PositionTracker::OnLateUpdate() {
  if (_setPositionOnLateUpdate) UpdatePosition();
}

// OnRectChanged leads here too. If a write changes the rectangle again, the comparison ends the
// circle, as the second pass finds the position already reached.
void PositionTracker::UpdatePosition() const {
  engine::RectTransform& own = *engine::RectTransform::Of(Object());
  const engine::Vec2 position = CalculateTargetPosition(own);
  if (!IsSame(own.AnchoredPosition(), position)) own.SetAnchoredPosition(position);
}

engine::Vec2 PositionTracker::CalculateTargetPosition(const engine::RectTransform& own) const {
  const engine::RectTransform* target = _observableTarget.Get();
  const engine::RectTransform* parent = own.ParentRect();
  const engine::RectTransform* limiter = _positionLimiter ? _positionLimiter.Get() : parent;
  // Returning the present position makes the caller write nothing.
  if (!target || !limiter) return own.AnchoredPosition();
  const engine::Rect bounds = limiter->LocalRect();
  // The bounds shrink by half the element's size, so that its edges stay inside and not just its
  // centre. In a limiter from 0 to 400, an element 100 wide keeps its centre between 50 and 350.
  const engine::Vec2 half = own.Size() / 2;
  const engine::Vec2 center = KeepWithin(Moved(target->LocalRect().Center(), *target, *limiter) + _positionOffset,
                                         bounds.Min() + half, bounds.Max() - half);
  // Goes from the centre to the pivot: with a width of 100, a pivot of 0 and a centre at 200, the
  // pivot lies at 200 + 0 - 50 = 150.
  const engine::Vec2 pivot = center + own.Size() * own.Pivot() - half;
  if (!parent) return pivot;
  // Anchored positions count from the anchors, not from the parent's pivot.
  const engine::Vec3 place = own.LocalPosition();
  // Adds the missing local movement to the anchored position. With local x 30, anchored x 10 and a
  // wanted local x of 50, the result is 50 - 30 + 10 = 30.
  return Moved(pivot, *limiter, *parent) - engine::Vec2(place.x, place.y) + own.AnchoredPosition();
}

void ScaleTracker::Describe(engine::TypeBuilder<ScaleTracker>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kLateUpdate);
  t.Field("_observableTarget", &ScaleTracker::_observableTarget);
  t.Field("_scaleOffset", &ScaleTracker::_scaleOffset);
  t.Field("_scaleFactor", &ScaleTracker::_scaleFactor);
  t.Field("_setOnEnable", &ScaleTracker::_setOnEnable);
  t.Field("_setOnLateUpdate", &ScaleTracker::_setOnLateUpdate);
}
void ScaleTracker::OnEnable() {
  if (_setOnEnable) UpdateScale();
}
void ScaleTracker::OnLateUpdate() {
  if (_setOnLateUpdate) UpdateScale();
}
// Reads the target's local scale, so the scales of its parents have no effect. A target scale of 2
// with factor 0.5 and offset 0.1 gives 1.1.
void ScaleTracker::UpdateScale() const {
  const engine::Transform* target = _observableTarget.Get();
  if (!target) return;
  const engine::Vec3 scale = CalculateScale(target->LocalScale());
  if (GetTransform().LocalScale() != scale) GetTransform().SetLocalScale(scale);
}

void SafeAreaFitter::Describe(engine::TypeBuilder<SafeAreaFitter>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Mark(engine::Requires::kSiblings, {&engine::RectTransform::StaticType()});
}
void SafeAreaFitter::OnUpdate() {
  const engine::IDevice& device = engine::IDevice::Current();
  const engine::Rect area = device.SafeArea();
  const engine::Vec2 screen(static_cast<float>(device.ScreenWidth()), static_cast<float>(device.ScreenHeight()));
  if (area == _lastSafeArea || screen.x <= 0 || screen.y <= 0) return;  // a minimized window has no size
  // Remembered only after the checks above, so an area that arrives while the screen has no size
  // is tried again in a later frame.
  _lastSafeArea = area;
  engine::RectTransform& rect = *engine::RectTransform::Of(Object());
  // Anchors are fractions of the parent: on a screen 2000 high, an area from 100 to 1900 gives
  // 0.05 and 0.95.
  const engine::Vec2 min(area.x / screen.x, area.y / screen.y);
  const engine::Vec2 max((area.x + area.width) / screen.x, (area.y + area.height) / screen.y);
  if (!IsSame(rect.AnchorMin(), min) || !IsSame(rect.AnchorMax(), max)) rect.SetAnchors(min, max);
}

void FillScreenRect::Describe(engine::TypeBuilder<FillScreenRect>& t) {
  t.Base<engine::Component>();
}
void FillScreenRect::OnStart() {
  const engine::Canvas* canvas = engine::RootCanvas(Object());
  if (!canvas) return;
  engine::RectTransform& rect = *engine::RectTransform::Of(Object());
  const engine::RectTransform& screen = canvas->GetRect();
  // If the canvas spans -500 to 500 and the object covers -100 to 200 of it, the lower corner
  // moves by -400 and the upper one by 300.
  const engine::Rect own = rect.LocalRect(), all = screen.LocalRect();
  // How far the lower left and the upper right corner have to move.
  const engine::Vec2 low = all.Min() - Moved(own.Min(), rect, screen);
  const engine::Vec2 high = all.Max() - Moved(own.Max(), rect, screen);
  rect.SetOffsets(rect.OffsetMin() + low, rect.OffsetMax() + high);
}

void FillGridBackgroundWithPlaceholders::Describe(engine::TypeBuilder<FillGridBackgroundWithPlaceholders>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_listController", &FillGridBackgroundWithPlaceholders::_listController);
  t.Field("_grid", &FillGridBackgroundWithPlaceholders::_grid);
}
void FillGridBackgroundWithPlaceholders::OnUpdate() {
  const engine::GridGroup& grid = *_grid;
  const float width = engine::RectTransform::Of(grid.Object())->Size().x;
  const float cell = grid.CellSize().x, step = cell + grid.Spacing().x;
  // Only a new width leads to a new count. The test of the step also guards the division below.
  if (engine::NearlyEqual(width, _checkedWidth) || step <= 0) return;
  _checkedWidth = width;
  // A row of n cells has n - 1 gaps. With width 320, cell 100 and spacing 10, floor(220 / 110) + 1
  // = 3 cells fit exactly. With width 90, floor gives -1 and the count is 0, where plain
  // truncation would give 1.
  const int32_t count = std::max(engine::TruncToInt32(std::floor((width - cell) / step)) + 1, 0);
  while (_listController.Count() < count) _listController.Add();
  _listController.ClearAfter(count);
}

void LayoutRebuilderUtils::ForceRebuildLayoutImmediate(engine::Component& owner, engine::RectTransform* transform,
                                                       bool additionallyRebuildAtNextFrame) {
  if (!transform || !owner.Object().IsActiveInHierarchy()) return;
  engine::RebuildNow(*transform);
  // The second pass picks up layout changes made later in the same frame.
  if (additionallyRebuildAtNextFrame) owner.StartRoutine(RebuildAtEndOfFrame(owner, transform));
}
void LayoutRebuilderUtils::ForceRebuildLayoutImmediateWithFindScroll(engine::Component& owner,
                                                                     engine::RectTransform* transform) {
  // Tested here as well, because the search for a scroll view already uses the transform. Missing
  // content of a scroll view is caught by the null test in the function called.
  if (!transform) return;
  const auto* scroll = transform->Object().FindAbove<engine::ScrollView>();
  ForceRebuildLayoutImmediate(owner, scroll ? scroll->Content() : transform, true);
}

}  // namespace ui
