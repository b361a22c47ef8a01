/*
 * Brings an element or a given position of a scroll view into view, at once or with a tween. An
 * element's place is first turned into an anchored position of the content, which is then limited
 * to the range that can be scrolled. Each new movement goes through StopScroll, so that two
 * movements never write the position together. The cycling component at the end uses this to show
 * the active children of a container in turn.
 */
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"

#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiTweens.h"
#include "ui/framework/layout/ScrollViewRectMaskPaddingController.h"

namespace ui {

namespace {

constexpr std::array kBothAxes = {engine::Axis::X, engine::Axis::Y};
// The normalized position of the left and upper end.
constexpr engine::Vec2 kStart = {0, 1};

// Compares the squared distance, so a gap below about 0.00001 counts as arrived and starts no
// tween.
bool IsAt(engine::Vec2 position, engine::Vec2 target) {
  return engine::DistanceSquared(position, target) < 1e-10f;
}

// Sets the scroll position along the axes that scroll.
void Place(engine::ScrollView& scroll, engine::Vec2 normalizedPosition) {
  // Axes that don't scroll are left alone, also in each step of a tween.
  for (const engine::Axis axis : kBothAxes)
    if (scroll.Scrolls(axis)) scroll.SetNormalizedPosition(axis, engine::Along(normalizedPosition, axis));
}

}  // namespace

void ScrollViewAutoScrollTo::Describe(engine::TypeBuilder<ScrollViewAutoScrollTo>& t) {
  t.Base<engine::Component>().Implements<engine::IPointerHandler>();
  t.Mark(engine::Requires::kSiblings, {&engine::ScrollView::StaticType()});
  t.Field("_scrollByEnable", &ScrollViewAutoScrollTo::_scrollByEnable);
  t.Field("_useAnimationByEnable", &ScrollViewAutoScrollTo::_useAnimationByEnable);
  t.Field("_animationTime", &ScrollViewAutoScrollTo::_animationTime);
  t.Method("ResetScroll", &ScrollViewAutoScrollTo::ResetScroll);
}

void ScrollViewAutoScrollTo::OnEnable() {
  if (_scrollByEnable) ScrollToNormalizedPosition(kStart, _useAnimationByEnable);
}

// Ends both the tween and the view's own movement, either of which would go on changing the
// position. A delayed scroll that is still waiting is not stopped here. The scroll view has to be
// on the same object.
engine::ScrollView& ScrollViewAutoScrollTo::StopScroll() {
  _sequence.Kill();
  auto& scroll = *Find<engine::ScrollView>();
  scroll.StopMovement();
  return scroll;
}

void ScrollViewAutoScrollTo::ResetScroll() {
  StopScroll().SetNormalizedPosition(kStart);
  // The mask is updated by hand to match the position just set.
  if (auto* mask = Find<ScrollViewRectMaskPaddingController>()) mask->UpdateMask();
}

// Uses the element's centre instead of its position, so its pivot makes no difference. The result
// is in the space of this object.
engine::Vec2 ScrollViewAutoScrollTo::GetPositionAtScroll(const engine::RectTransform& target) const {
  const engine::Vec2 center = target.LocalRect().Center();
  const engine::Vec3 place = GetTransform().ToLocal(target.ToWorld({center.x, center.y, 0}));
  return {place.x, place.y};
}

bool ScrollViewAutoScrollTo::IsInsideScroll(const engine::RectTransform& target) const {
  const engine::Rect view = static_cast<const engine::RectTransform&>(GetTransform()).LocalRect();
  const engine::Vec2 center = GetPositionAtScroll(target);
  // The margin of 0.01 lets an element that exactly fills the view, or touches its edge, count as
  // inside despite rounding.
  const engine::Vec2 half = target.Size() / 2 - engine::Vec2(0.01f, 0.01f);
  return view.Contains(center - half) && view.Contains(center + half);
}

void ScrollViewAutoScrollTo::ScrollTo(const engine::RectTransform& target, ScrollToOptions options) {
  // The sizes and positions read below must be current, for example when elements have just been
  // added.
  engine::UpdateCanvasesNow();
  if (options.SkipIfInside && IsInsideScroll(target)) return;
  const auto& scroll = *Find<engine::ScrollView>();
  const engine::Vec3 content = GetTransform().ToLocal(scroll.Content()->Position());
  const engine::Vec2 size = target.Size(), view = scroll.Viewport().Size();
  // Columns start at the top and scroll up, rows start at the left and scroll left.
  const float side = (scroll.Scrolls(engine::Axis::X) ? content.x : content.y) >= 0 ? 1.0f : -1.0f;

  // The distance from the element's centre to the content's pivot. In a column with the content's
  // pivot at its top, an element whose centre lies 300 below that top gives 300.
  engine::Vec2 position = engine::Vec2(content.x, content.y) - GetPositionAtScroll(target);
  // With that 300, an element 100 high and a view 400 high, Start gives 300 - 50 = 250, which puts
  // the upper edges together, and Center gives 300 - 200 = 100. End gives 300 - 350 = -50, which
  // becomes 0 below.
  switch (options.Position) {
    case ScrollToOptions::ClampPosition::Start:
      position = position - size / 2 * side;
      break;
    case ScrollToOptions::ClampPosition::Center:
      position = position - view / 2 * side;
      break;
    case ScrollToOptions::ClampPosition::End:
      position = position - (view - size / 2) * side;
      break;
  }
  for (const engine::Axis axis : kBothAxes) {
    // Only matters for an element larger than the view. In a column with Start, an element 500
    // high in a view of 400 moves 100 further, so that its end shows; the padding changes sign to
    // leave its space after that end.
    const float over = engine::Along(size, axis) - engine::Along(view, axis);
    if (!options.ClampToEnd || over <= 0) continue;
    if (scroll.Scrolls(axis)) engine::Along(position, axis) += over;
    engine::Along(options.Padding, axis) *= -1;
  }
  position = position - options.Padding * side;
  for (const engine::Axis axis : kBothAxes)  // nothing lies before the first element
    if (engine::Along(position, axis) * side < 0) engine::Along(position, axis) = 0;
  ScrollToAnchoredPosition(position, options.Animate);
}

void ScrollViewAutoScrollTo::ScrollToWithDelay(const engine::RectTransform& target, ScrollToOptions options,
                                               int frameDelay, float secondsDelay) {
  // The latest request replaces a waiting one, even if the object is inactive and no new wait
  // starts.
  _delayed.Stop();
  if (Object().IsActiveInHierarchy()) _delayed = StartRoutine(ScrollLater(&target, options, frameDelay, secondsDelay));
}

// Waits for the frames first and then for the seconds. The element is held as a Ref, because it
// can be destroyed meanwhile; the scroll is then dropped.
engine::Task<> ScrollViewAutoScrollTo::ScrollLater(engine::Ref<const engine::RectTransform> target,
                                                   ScrollToOptions options, int frameDelay, float secondsDelay) {
  for (; frameDelay > 0; --frameDelay) co_await engine::NextFrame();
  if (secondsDelay > 0) co_await engine::Seconds(secondsDelay);
  if (const engine::RectTransform* element = target.Get()) ScrollTo(*element, options);
}

void ScrollViewAutoScrollTo::ScrollToAnchoredPosition(engine::Vec2 value, bool animate) {
  const engine::ScrollView& scroll = StopScroll();
  engine::RectTransform& content = *scroll.Content();
  for (const engine::Axis axis : kBothAxes) {
    float& place = engine::Along(value, axis);
    // An axis that doesn't scroll takes the content's present place, whatever the caller passed.
    if (!scroll.Scrolls(axis)) place = engine::Along(content.AnchoredPosition(), axis);
    // With content of 1000 and a view of 400, 600 are hidden, so 700 becomes 600. Both signs are
    // allowed, as columns move up and rows move left. Content smaller than the view gives 0.
    const float hidden = std::max(content.Size(axis) - scroll.Viewport().Size(axis), 0.0f);
    place = std::clamp(place, -hidden, hidden);
  }
  // An earlier movement has been stopped by now, even if there is nothing left to do.
  if (IsAt(content.AnchoredPosition(), value)) return;
  if (animate)
    _sequence = engine::MoveTo(content, value, _animationTime);
  else
    content.SetAnchoredPosition(value);
}

void ScrollViewAutoScrollTo::ScrollToNormalizedPosition(engine::Vec2 value, bool animate) {
  engine::ScrollView& scroll = StopScroll();
  for (const engine::Axis axis : kBothAxes) {
    float& place = engine::Along(value, axis);
    // Keeps the present value on an axis that doesn't scroll, so that it can't make the comparison
    // below fail.
    if (!scroll.Scrolls(axis)) place = engine::Along(scroll.NormalizedPosition(), axis);
    place = std::clamp(place, 0.0f, 1.0f);
  }
  if (IsAt(scroll.NormalizedPosition(), value)) return;
  // The lambdas hold the scroll view by reference, so it has to outlive the tween. Storing the
  // tween lets StopScroll end it.
  if (animate)
    _sequence = engine::TweenTo<engine::Vec2>(
        &scroll, [&scroll] { return scroll.NormalizedPosition(); },
        [&scroll](engine::Vec2 position) { Place(scroll, position); }, value, _animationTime);
  else
    Place(scroll, value);
}

void CycleThroughAutoScroll::Describe(engine::TypeBuilder<CycleThroughAutoScroll>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_autoScroll", &CycleThroughAutoScroll::_autoScroll);
  t.Field("_containerRoot", &CycleThroughAutoScroll::_containerRoot);
  t.Field("_showTime", &CycleThroughAutoScroll::_showTime);
}

// Built anew on each call, so children that were added, removed or switched off are taken into
// account. The pointers are meant for immediate use, not for keeping.
std::vector<const engine::SceneObject*> CycleThroughAutoScroll::Children() const {
  std::vector<const engine::SceneObject*> children;
  const engine::SceneObject& root = _containerRoot->Object();
  for (size_t i = 0; i < root.ChildCount(); ++i)
    if (root.Child(i).IsActiveSelf()) children.push_back(&root.Child(i));
  return children;
}

void CycleThroughAutoScroll::ScrollToCurrent() const {
  const auto children = Children();
  // The index may lie past the end if children have gone since it was set.
  if (_currentIndex >= children.size()) return;
  if (const auto* child = engine::RectTransform::Of(*children[_currentIndex])) _autoScroll->ScrollTo(*child, {});
}

void CycleThroughAutoScroll::OnUpdate() {
  const size_t count = Children().size();
  // Also keeps the remainder below from dividing by zero.
  if (count == 0) return;
  if (_nextScrollIn > 0) {
    _nextScrollIn -= engine::FrameClock::Get().Delta();
    return;
  }
  _nextScrollIn = _showTime;
  // Moves on before scrolling: with three children, 0 is followed by 1, 2 and 0 again. If the list
  // has shrunk, the remainder brings the index back into range, as 5 % 3 = 2.
  _currentIndex = (_currentIndex + 1) % count;
  ScrollToCurrent();
}

}  // namespace ui
