/*
 * Scrolls a content by changing its anchored position within the viewport. Drags, scrollbars,
 * wheel turns, code and the gliding in OnLateUpdate all end in MoveContent, which calls Report.
 * Report compares the bounds with those reported last and, if they differ, updates the bars, calls
 * OnScrolled and raises the event. A scrollbar doesn't move itself when dragged: it raises the
 * wanted value, the scroll view moves the content, and Report sets the bar.
 */
#include "engine/ui/ScrollView.h"

#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/UiHost.h"

namespace engine {

namespace {

constexpr float kReturnTime = 0.1f;  // seconds in which elastic ends pull the content back
constexpr float kSlowing = 0.135f;   // the part of the speed that is left after a second
constexpr float kStillness = 1;      // canvas units a second
constexpr std::array kBothAxes = {Axis::X, Axis::Y};

// Returns how far content follows that is pulled over its end: the farther it is pulled, the less it follows.
float Stretched(float over, float size) {
  // The result approaches the size but never reaches it: with a size of 100, a pull of 100 gives
  // about 35 and a pull of 1000 about 85.
  return (1 - 1 / (std::abs(over) * 0.55f / std::max(size, 1.0f) + 1)) * size * (over < 0 ? -1.0f : 1.0f);
}

}  // namespace

// --- Scrollbars

void Scrollbar::Describe(TypeBuilder<Scrollbar>& t) {
  t.Base<Component>().Implements<IPointerHandler>().Mark(Requires::kSiblings, {&RectTransform::StaticType()});
  t.Field("handle", &Scrollbar::_handle);
}

void Scrollbar::Set(Axis axis, float size, float value) {
  _axis = axis;
  _size = std::clamp(size, 0.0f, 1.0f);
  _value = std::clamp(value, 0.0f, 1.0f);
  Object().SetActive(_size < 1);
  RectTransform* handle = _handle.Get();
  if (!handle) return;
  Vec2 min = handle->AnchorMin(), max = handle->AnchorMax();
  Along(min, axis) = _value * (1 - _size);
  Along(max, axis) = Along(min, axis) + _size;
  handle->SetAnchors(min, max);
}

PointerKinds Scrollbar::Handles() const {
  return Pointer::Press | Pointer::AnyDrag;
}

void Scrollbar::OnPointer(PointerKind kind, PointerEvent& e) {
  if (kind == Pointer::PossibleDrag) e.useThreshold = false;
  const RectTransform* handle = _handle.Get();
  const RectTransform* way = handle ? handle->ParentRect() : nullptr;
  // A bar of full size has no way to go, and the division by 1 - _size below relies on this check.
  if (!way || _size >= 1 || (kind != Pointer::Press && kind != Pointer::Drag)) return;
  const std::optional<Vec2> point = way->ScreenToLocal(e.position, e.pressCamera.Get());
  if (!point) return;
  const Rect rect = way->LocalRect();
  const float place = (Along(*point, _axis) - Along(rect.Min(), _axis)) / std::max(Along(rect.Size(), _axis), 1.0f);
  if (kind == Pointer::Press) {
    // Takes the handle where it is pressed. A press beside the handle makes it jump under the pointer.
    const float start = _value * (1 - _size);
    // With value 0.5 and size 0.2 the handle starts at 0.4. A press at 0.45 gives a grip of 0.05
    // and leaves the value at 0.5; a press at 0.9 holds the handle in its middle and gives 1.
    _grip = place >= start && place <= start + _size ? place - start : _size / 2;
  }
  _onDragged.Raise(std::clamp((place - _grip) / (1 - _size), 0.0f, 1.0f));
}

// --- Scroll views

void ScrollView::Describe(TypeBuilder<ScrollView>& t) {
  t.Base<Component>().Implements<IPointerHandler>().Mark(Steps::kLateUpdate);
  t.Mark(Requires::kSiblings, {&RectTransform::StaticType()});
  t.Field("content", &ScrollView::_content);
  t.Field("viewport", &ScrollView::_viewport);
  t.Field("horizontalBar", &ScrollView::_horizontalBar);
  t.Field("verticalBar", &ScrollView::_verticalBar);
  t.Field("horizontal", &ScrollView::_horizontal);
  t.Field("vertical", &ScrollView::_vertical);
  t.Field("inertia", &ScrollView::_inertia);
  t.Field("elastic", &ScrollView::_elastic);
}

RectTransform& ScrollView::Viewport() const {
  RectTransform* viewport = _viewport.Get();
  // The cast relies on the RectTransform that Describe requires beside this component.
  return viewport ? *viewport : static_cast<RectTransform&>(GetTransform());
}

void ScrollView::SetContent(Ref<RectTransform> content) {
  _content = content;
  Report();
}

// Adds the content's own position and scale to its rectangle, which gives the viewport's space
// only for a direct child; rotation doesn't count. Without a content the bounds equal the view, so
// there is nothing to scroll.
Rect ScrollView::ContentBounds() const {
  const RectTransform* content = _content.Get();
  if (!content) return Viewport().LocalRect();
  const Vec3 place = content->LocalPosition(), scale = content->LocalScale();
  const Rect rect = content->LocalRect();
  return {place.x + rect.x * scale.x, place.y + rect.y * scale.y, rect.width * scale.x, rect.height * scale.y};
}

// Returns by how much the content has to move to leave no gap at its ends. Content that is smaller than the view lies
// at its upper left.
float ScrollView::Correction(Axis axis) const {
  const Rect content = ContentBounds(), view = Viewport().LocalRect();
  const float low = Along(view.Min(), axis) - Along(content.Min(), axis);
  const float high = Along(view.Max(), axis) - Along(content.Max(), axis);
  if (Along(content.Size(), axis) <= Along(view.Size(), axis)) return axis == Axis::X ? low : high;
  // A negative low is a gap at the lower end, a positive high one at the upper end. For a view
  // from 0 to 100, content from 20 to 320 gives -20, from -230 to 70 gives 30, and from -50 to 250
  // gives 0.
  return low < 0 ? low : std::max(high, 0.0f);
}

Vec2 ScrollView::NormalizedPosition() const {
  const Rect content = ContentBounds(), view = Viewport().LocalRect();
  const auto along = [&](Axis axis, float start) {
    const float hidden = Along(content.Size(), axis) - Along(view.Size(), axis);
    // For a view from 0 to 100 and content from -50 to 250, 200 are hidden and the position is 50
    // / 200 = 0.25. When nothing is hidden, the result is the start: left and top.
    return hidden > 0.01f ? (Along(view.Min(), axis) - Along(content.Min(), axis)) / hidden : start;
  };
  return {along(Axis::X, 0), along(Axis::Y, 1)};
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
  Vec2 by;
  for (const Axis axis : kBothAxes) Along(by, axis) = WayTo(axis, Along(position, axis));
  MoveContent(by);
}

void ScrollView::SetNormalizedPosition(Axis axis, float position) {
  Vec2 by;
  Along(by, axis) = WayTo(axis, position);
  MoveContent(by);
}

// The inverse of NormalizedPosition. The position isn't clamped: one outside of 0 to 1 puts the
// content over its end, from where Glide brings it back.
float ScrollView::WayTo(Axis axis, float position) const {
  const Rect content = ContentBounds(), view = Viewport().LocalRect();
  const float hidden = Along(content.Size(), axis) - Along(view.Size(), axis);
  if (hidden <= 0) return Correction(axis);
  return Along(view.Min(), axis) - position * hidden - Along(content.Min(), axis);
}

bool ScrollView::Turn(float turns) {
  constexpr float kWayOfTurn = 120;  // canvas units
  const Axis axis = _vertical ? Axis::Y : Axis::X;
  if (!_content || !Scrolls(axis)) return false;
  const Rect content = ContentBounds(), view = Viewport().LocalRect();
  if (Along(content.Size(), axis) <= Along(view.Size(), axis)) return false;
  StopMovement();
  // Positive turns show what is further up or further left.
  const float wanted = turns * (axis == Axis::Y ? -kWayOfTurn : kWayOfTurn);
  const float most = Along(view.Min(), axis) - Along(content.Min(), axis);
  const float least = Along(view.Max(), axis) - Along(content.Max(), axis);
  Vec2 by;
  // Limits the way to what is hidden on that side. With a view from 0 to 100 and content from -50
  // to 250, it lies between -150 and 50, so two turns upwards give -150 instead of -240.
  Along(by, axis) = std::max(least, std::min(wanted, most));
  MoveContent(by);
  return true;
}

// Also runs with a zero way in each late update without a drag, so that Report notices content
// that was resized elsewhere.
void ScrollView::MoveContent(Vec2 by) {
  RectTransform* content = _content.Get();
  if (content) content->SetAnchoredPosition(content->AnchoredPosition() + by);
  Report();
}

// --- Movement

PointerKinds ScrollView::Handles() const {
  return Pointer::AnyDrag;
}

void ScrollView::OnPointer(PointerKind kind, PointerEvent& e) {
  RectTransform* content = _content.Get();
  // Pressing stops content that is still gliding. This and the end of a drag are handled before
  // the checks below can return.
  if (kind == Pointer::PossibleDrag) _velocity = {};
  if (kind == Pointer::EndDrag) _isDragged = false;
  // The move that began the drag counts, too.
  const Vec2 place = kind == Pointer::BeginDrag ? e.position - e.delta : e.position;
  const std::optional<Vec2> point = Viewport().ScreenToLocal(place, e.pressCamera.Get());
  if (!content || !point) return;
  if (kind == Pointer::BeginDrag) {
    _isDragged = true;
    _dragStart = *point;
    _contentStart = _lastPosition = content->AnchoredPosition();
  }
  if (kind != Pointer::Drag || !_isDragged) return;

  // Counts from the start of the drag, not from the last event, so the stretching doesn't add up
  // over several events.
  const Vec2 by = _contentStart + (*point - _dragStart) - content->AnchoredPosition();
  content->SetAnchoredPosition(content->AnchoredPosition() + by);
  Vec2 back;
  for (const Axis axis : kBothAxes) {
    const float correction = Correction(axis);
    const float over = _elastic ? Stretched(-correction, Viewport().Size(axis)) : 0;
    // The content is first moved all the way with the pointer, then back. Pulled 100 over an end
    // in a view of 100, it has a correction of -100 and a stretch of 35, so it goes back by 65. An
    // axis that doesn't scroll returns to where the drag began.
    Along(back, axis) = Scrolls(axis) ? correction + over : Along(_contentStart - content->AnchoredPosition(), axis);
  }
  MoveContent(back);
}

void ScrollView::OnEnable() {
  for (const Axis axis : kBothAxes)
    if (Scrollbar* bar = GetScrollbar(axis)) {
      // The handlers are registered under this object, by which OnDisable removes them again.
      bar->OnDragged().Add(this, [this, axis](float position) {
        StopMovement();
        SetNormalizedPosition(axis, position);
      });
    }
  UiHost::Current().OnCanvasesUpdated().Add(this, [this] { Report(); });
  Report();
}

void ScrollView::OnDisable() {
  for (const Axis axis : kBothAxes)
    if (Scrollbar* bar = GetScrollbar(axis)) bar->OnDragged().Remove(this);
  if (UiHost* host = UiHost::Find()) host->OnCanvasesUpdated().Remove(this);
  _isDragged = false;
  _velocity = {};
}

void ScrollView::OnLateUpdate() {
  const RectTransform* content = _content.Get();
  const float seconds = FrameClock::Get().UnscaledDelta();
  if (!content || seconds <= 0) return;
  if (_isDragged) {
    // Smooths the speed, so that the last moment before the release doesn't decide alone.
    const Vec2 now = (content->AnchoredPosition() - _lastPosition) / seconds;
    // Takes over a tenth of the difference per hundredth of a second, and all of it in frames of
    // 0.1 seconds or longer. While the pointer rests, the speed fades, so a late release hardly
    // glides.
    _velocity = _inertia ? Lerp(_velocity, now, std::min(seconds * 10, 1.0f)) : Vec2();
    _lastPosition = content->AnchoredPosition();
    return;
  }
  Vec2 by;
  for (const Axis axis : kBothAxes) Along(by, axis) = Scrolls(axis) ? Glide(axis, seconds) : 0;
  MoveContent(by);
}

// Returns the way that content glides in this frame when nobody drags it.
float ScrollView::Glide(Axis axis, float seconds) {
  float& velocity = Along(_velocity, axis);
  const float correction = Correction(axis);
  if (std::abs(correction) > 0.01f) {
    if (_elastic) return SmoothDamp(0, correction, velocity, kReturnTime, seconds);
    velocity = 0;
    return correction;
  }
  // The power makes the slowing independent of the frame rate: 1000 units a second become 135
  // after one second, in however many frames. Slow content stops entirely.
  velocity = _inertia && std::abs(velocity) > kStillness ? velocity * std::pow(kSlowing, seconds) : 0;
  return velocity * seconds;
}

void ScrollView::Report() {
  const Rect content = ContentBounds(), view = Viewport().LocalRect();
  if (content == _reportedBounds && view == _reportedView) return;
  // Stored before anyone is told, so a handler that leads back here with the same bounds ends at
  // the check above.
  _reportedBounds = content;
  _reportedView = view;
  const Vec2 position = NormalizedPosition();
  for (const Axis axis : kBothAxes)
    if (Scrollbar* bar = GetScrollbar(axis)) {
      const float whole = Along(content.Size(), axis);
      // Content that is pulled over an end makes the handle shorter.
      const float shown = Along(view.Size(), axis) - std::abs(whole > Along(view.Size(), axis) ? Correction(axis) : 0);
      // With a view of 100 and content of 300, the handle takes a third of the bar; pulled 30 over
      // an end, only 70 / 300.
      bar->Set(axis, whole > 0 ? shown / whole : 1, Along(position, axis));
    }
  OnScrolled();
  _onChanged.Raise(position);
}

}  // namespace engine
