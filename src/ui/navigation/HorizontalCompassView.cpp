/*
 * Draws the part of the horizon around the forward angle as ticks, direction names and bound
 * marks. The setters store angles and call MarkAsDirt, and the drawing itself waits for
 * OnLateUpdate, which may then stop the ticking until the next change. Segments are created once
 * and reused in each redraw, the small ones in turn and the big ones by their angle. Places are
 * measured from the left end of the strip: an angle of 0 from there is the left edge, and
 * _viewAngle is the right one.
 */
#include "ui/navigation/HorizontalCompassView.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "core/utils/CheckUtils.h"
#include "core/values/MathUtils.h"
#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "ui/guidance/NavigationElementParts.h"

namespace ui {

using core::RotationUtils::ClampTo360;

static const engine::Logger kLog = engine::Logger::Get("HorizontalCompassView");

void AbstractCompassView::Describe(engine::TypeBuilder<AbstractCompassView>& t) {
  t.Base<BaseView>();
}

void HorizontalCompassSegmentView::Describe(engine::TypeBuilder<HorizontalCompassSegmentView>& t) {
  t.Base<BaseView>();
  t.Field("_label", &HorizontalCompassSegmentView::_label);
  t.Field("_canvasGroup", &HorizontalCompassSegmentView::_canvasGroup);
}

void HorizontalCompassSegmentView::SetSegmentName(std::string segmentName) const {
  engine::SetText(_label, std::move(segmentName));
}
void HorizontalCompassSegmentView::SetAlpha(float alpha) const {
  if (engine::CanvasGroup* group = _canvasGroup.Get()) group->SetAlpha(alpha);
}

void HorizontalCompassView::Describe(engine::TypeBuilder<HorizontalCompassView>& t) {
  t.Base<AbstractCompassView>().Mark(engine::Steps::kLateUpdate);
  t.Field("_angleEpsilon", &HorizontalCompassView::_angleEpsilon);
  t.Field("_viewAngle", &HorizontalCompassView::_viewAngle);
  t.Field("_step", &HorizontalCompassView::_step);
  t.Field("_smallSegmentTemplate", &HorizontalCompassView::_smallSegmentTemplate);
  t.Field("_bigSegmentTemplate", &HorizontalCompassView::_bigSegmentTemplate);
  t.Field("_segmentsRoot", &HorizontalCompassView::_segmentsRoot);
  t.Field("_boundObjectsRoot", &HorizontalCompassView::_boundObjectsRoot);
  t.Field("_outOfViewObjectAlpha", &HorizontalCompassView::_outOfViewObjectAlpha);
  t.Field("_outOfViewObjectAngleOffset", &HorizontalCompassView::_outOfViewObjectAngleOffset);
  t.Field("_disableAfterUpdate", &HorizontalCompassView::_disableAfterUpdate);
  t.Field("_forwardAngle", &HorizontalCompassView::_forwardAngle);
}

float HorizontalCompassView::GetStartAngle() const {
  // With a forward angle of 10 and a view of 60 the strip would begin at -20, which wraps to 340.
  return ClampTo360(_forwardAngle - _viewAngle / 2);
}

// --- Segments

void HorizontalCompassView::OnCreate() {
  const std::string& name = Object().Name();
  // A missing template or root stops the setup here, because the code below uses all four without
  // a test.
  core::CheckUtils::ReferenceExistOrThrow(_smallSegmentTemplate, "_smallSegmentTemplate", name);
  core::CheckUtils::ReferenceExistOrThrow(_bigSegmentTemplate, "_bigSegmentTemplate", name);
  core::CheckUtils::ReferenceExistOrThrow(_segmentsRoot, "_segmentsRoot", name);
  core::CheckUtils::ReferenceExistOrThrow(_boundObjectsRoot, "_boundObjectsRoot", name);
  CreateSegments();
  // The described field may hold a value outside the circle. SetForwardAngle does the same for
  // later values.
  _forwardAngle = ClampTo360(_forwardAngle);
  MarkAsDirt();
}

void HorizontalCompassView::CreateSegments() {
  // The order matters: GetBigSegment takes angle / 45 as the index, so "E" has to stand at index 2
  // for 90 degrees.
  static constexpr std::array kNames = {"N", "NE", "E", "SE", "S", "SW", "W", "NW"};
  const auto create = [this](const engine::AssetRef<engine::Template>& source) {
    return engine::Instantiate(*source, &_segmentsRoot->Object())->Find<HorizontalCompassSegmentView>();
  };
  // One tick for each step of the full circle, by default 360 / 15 = 24. A step of 0 or less gives
  // no ticks, and UpdateCompass then skips PlaceSegments, which divides by the step.
  const int ticks = _step > 0 ? static_cast<int>(kMaxAngle) / _step : 0;
  for (int i = 0; i < ticks; ++i) _smallSegments.emplace_back(create(_smallSegmentTemplate))->SetVisible(false);
  for (const char* segmentName : kNames) {
    const Segment& segment = _bigSegments.emplace_back(create(_bigSegmentTemplate));
    // Big segments stay visible and are hidden through their alpha, while the small ones are
    // switched on and off.
    segment->SetVisible(true);
    segment->SetAlpha(0);
    segment->SetSegmentName(segmentName);
  }
}

void HorizontalCompassView::OnDestroy() {
  for (const auto* segments : {&_smallSegments, &_bigSegments})
    for (const Segment& segment : *segments)
      if (segment) engine::Destroy(&segment->Object());
  _smallSegments.clear();
  _bigSegments.clear();
}

// Rounds up to the next multiple of the step. With a step of 15, 340 gives (22 + 1) * 15 = 345,
// and 352.3 becomes 353, then 360, which wraps to 0. A multiple such as 330 is returned as it is.
int HorizontalCompassView::GetNearestSegmentAngle(float startAngle) const {
  const int angle = engine::TruncToInt32(std::ceil(startAngle));
  if (angle % _step == 0) return angle;
  return (angle / _step + 1) * _step % static_cast<int>(kMaxAngle);
}

HorizontalCompassSegmentView* HorizontalCompassView::GetBigSegment(int angle) const {
  // The modulo is needed for an angle of 360, which GetNearestSegmentAngle returns for a start of
  // 359.5: 360 / 45 = 8, and 8 % 8 leads back to "N".
  return _bigSegments[static_cast<size_t>(angle / kBigSegmentStep) % _bigSegments.size()].Get();
}

HorizontalCompassSegmentView* HorizontalCompassView::GetNextSmallSegment() {
  // Hands out the ticks in order. UpdateCompass sets the index back to 0 before each redraw, and
  // null means that all are in use.
  if (_nextSmallSegmentIndex >= _smallSegments.size()) return nullptr;
  return _smallSegments[_nextSmallSegmentIndex++].Get();
}

// --- Drawing

void HorizontalCompassView::MarkAsDirt() {
  _dirt = true;
  // OnLateUpdate may have switched the ticking off after the last redraw, and without it the flag
  // would not be looked at.
  SetTicking(true);
}

void HorizontalCompassView::SetForwardAngle(float angle, bool force) {
  angle = ClampTo360(angle);
  // The values are compared without regard to the wrap, so a step from 359.999 to 0 counts as a
  // large change and merely causes a redraw.
  if (!force && std::abs(angle - _forwardAngle) < _angleEpsilon) return;
  _forwardAngle = angle;
  MarkAsDirt();
}

void HorizontalCompassView::OnLateUpdate() {
  // Spares the redraw when _disableAfterUpdate is off and the ticking goes on without a change.
  if (!_dirt && std::abs(_forwardAngle - _calculatedForAngle) < _angleEpsilon) return;
  UpdateCompass();
  if (_disableAfterUpdate) SetTicking(false);
  _dirt = false;
}

void HorizontalCompassView::UpdateCompass() {
  // Makes all segments free again. Big ones are hidden at once and PlaceSegments brings back those
  // that fit, while small ones stay on until it is known which of them were not taken this time.
  _nextSmallSegmentIndex = 0;
  for (const Segment& segment : _bigSegments) segment->SetAlpha(0);
  const float startAngle = GetStartAngle();
  if (_step > 0) PlaceSegments(startAngle);
  for (size_t i = _nextSmallSegmentIndex; i < _smallSegments.size(); ++i) _smallSegments[i]->SetVisible(false);
  _calculatedForAngle = _forwardAngle;
  UpdateBoundObjects(startAngle);
}

void HorizontalCompassView::PlaceSegments(float startAngle) {
  const float width = _segmentsRoot->Size().x;
  // The number of steps in the view, with its fraction. A view of 60 and a step of 15 give 4, so x
  // grows by a quarter of the width for each tick.
  const float count = _viewAngle / static_cast<float>(_step);
  int angle = GetNearestSegmentAngle(startAngle);
  // For a start of 340 and a first tick at 345 this is 5 / 60 of the width. The wrap is covered
  // too: from 352.3 to 0 the difference is 7.7.
  float x = width * GetAngleDiff(startAngle, static_cast<float>(angle)) / _viewAngle;
  for (int placed = 0; static_cast<float>(placed) < count; ++placed) {
    const bool isBig = angle % kBigSegmentStep == 0;
    HorizontalCompassSegmentView* segment = isBig ? GetBigSegment(angle) : GetNextSmallSegment();
    if (!segment) return kLog.Warn("Out of segments");
    engine::RectTransform& rect = *engine::RectTransform::Of(segment->Object());
    if (isBig) {
      // A label 40 wide on a strip of 600 is shown for x from 20 to 580.
      const float half = rect.Size().x / 2;
      segment->SetAlpha(x >= half && x <= width - half ? 1 : 0);  // hidden when cut off: half of "NW" would read "N"
    } else {
      segment->SetVisible(true);
    }
    rect.SetAnchoredPosition({x, 0});
    angle = (angle + _step) % static_cast<int>(kMaxAngle);
    x += width / count;
  }
}

// --- Marks bound to an angle

void HorizontalCompassView::BindToAngle(int32_t id, engine::SceneObject& object) {
  if (HasObject(id)) throw engine::Argument("The compass has a mark with the id " + std::to_string(id) + " already");
  // Stays inactive until UpdateBoundObjects has given it a place, so it does not appear at a wrong
  // one.
  object.SetActive(false);
  object.SetParent(&_boundObjectsRoot->Object(), false);
  _boundObjects.Set(id, {.Object = &object,
                         .CanvasGroup = object.Find<engine::CanvasGroup>(),
                         .Entry = object.Find<CompassBarElement>()});
  MarkAsDirt();
}

void HorizontalCompassView::Unbind(int32_t id) {
  const BoundObject* bound = _boundObjects.Find(id);
  if (!bound)
    return kLog.Error("Error occured while trying to unbind object that is not presented in the dictionary. Id: {0}",
                      id);
  // The object is only hidden: it is not destroyed and stays under _boundObjectsRoot. It may also
  // be gone already, hence the test.
  if (engine::SceneObject* object = bound->Object.Get()) object->SetActive(false);
  _boundObjects.Erase(id);
}

void HorizontalCompassView::UpdateBoundObject(int32_t id, float angle, float relativeAngle) {
  BoundObject* bound = _boundObjects.Find(id);
  if (!bound) throw engine::KeyNotFound("Bound object is not presented in compass dictionary " + std::to_string(id));
  angle = ClampTo360(angle);
  // Stored before the early return, so the next redraw chooses the edge by the latest value even
  // if the mark's own angle stays the same.
  bound->Relative = relativeAngle;
  if (std::abs(angle - bound->Angle) < _angleEpsilon) return;
  bound->Angle = angle;
  MarkAsDirt();
}

// Gives each mark a place in one of three ways: by its angle when in view, at the place of an
// earlier waiting mark of the same direction, or in a row at the nearer edge. With a width of 600,
// a view of 60 and an offset of 3, the marks at the left edge stand at 0 and 30, and those at the
// right edge at 600 and 570.
void HorizontalCompassView::UpdateBoundObjects(float startAngle) {
  const float width = _boundObjectsRoot->Size().x;
  int leftCount = 0, rightCount = 0;
  for (auto& [id, bound] : _boundObjects) {
    engine::SceneObject* object = bound.Object.Get();
    if (!object) {
      // Erasing here would disturb the loop over the map, so the ids of destroyed objects are
      // collected and erased after it.
      _boundObjectsKeysToRemove.push_back(id);
      continue;
    }
    const float angle = GetAngleDiff(startAngle, bound.Angle);
    // The difference is not negative, so one comparison covers both sides: a mark just left of the
    // strip comes out near 360.
    bound.IsInView = angle <= _viewAngle;
    if (bound.IsInView) {
      bound.X = width / _viewAngle * angle;
    } else if (const BoundObject* other = FindOutOfView(id, bound.Angle)) {
      bound.X = other->X;
    } else {
      // The counters rise only here, so a mark that shares a place does not use up one in the row.
      const float offset =
          _outOfViewObjectAngleOffset * static_cast<float>(bound.Relative < 0 ? leftCount++ : rightCount++);
      bound.X = width / _viewAngle * (bound.Relative < 0 ? offset : _viewAngle - offset);
    }
    if (engine::CanvasGroup* group = bound.CanvasGroup.Get())
      group->SetAlpha(bound.IsInView ? 1 : _outOfViewObjectAlpha);
    engine::RectTransform::Of(*object)->SetAnchoredPosition({bound.X, 0});
    if (!object->IsActiveSelf()) object->SetActive(true);
  }
  for (const int32_t id : _boundObjectsKeysToRemove) _boundObjects.Erase(id);
  _boundObjectsKeysToRemove.clear();
  // Both passes below share this list. Marks in view claim their places first, and the waiting
  // marks get what is left.
  _distancesX.clear();
  ShowDistances(true);
  ShowDistances(false);
}

// Finds a mark of the same direction among those before this one: a quest's place and the player's choice of it are
// one.
const HorizontalCompassView::BoundObject* HorizontalCompassView::FindOutOfView(int32_t endId, float angle) const {
  constexpr float kSame = 0.5f;  // degrees
  for (const auto& [id, bound] : _boundObjects) {
    // Marks from endId on still hold IsInView and X from the last redraw. This works because
    // UpdateBoundObjects walks the same map in the same order.
    if (id == endId) break;
    if (!bound.IsInView && std::abs(bound.Angle - angle) < kSame) return &bound;
  }
  return nullptr;
}

// Shows the distances of the marks in view, or of the other marks, except where they would overlap that of a nearer
// one.
void HorizontalCompassView::ShowDistances(bool ofObjectsInView) {
  std::vector<std::pair<const CompassBarElement*, float>> entries;  // with their places on the strip
  for (const auto& [id, bound] : _boundObjects)
    if (const CompassBarElement* entry = bound.IsInView == ofObjectsInView ? bound.Entry.Get() : nullptr)
      entries.emplace_back(entry, bound.X);
  // The nearest mark comes first and so claims its place before a farther one is tested. Marks at
  // equal distance keep their order in the map.
  std::ranges::stable_sort(entries, {}, [](const auto& entry) { return entry.first->Distance(); });
  for (const auto& [entry, place] : entries) {
    // Marks that wait at an edge stand exactly side by side.
    const float width = engine::RectTransform::Of(entry->Object())->Size().x - 1;
    // For an entry 60 wide the limit is 59: places 100 and 159 both show a distance, but with 100
    // and 158 the farther mark loses its own.
    const bool hasPlace = std::ranges::none_of(_distancesX, [&](float x) { return std::abs(x - place) < width; });
    entry->SetDistanceLeftOut(!hasPlace);
    // A distance that is left out takes no room and so does not block the marks after it.
    if (hasPlace) _distancesX.push_back(place);
  }
}

}  // namespace ui
