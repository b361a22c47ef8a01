/*
 * Moves a finger picture over the anchors handed to its controller. The drag controller stores two
 * positions, refreshes them on every late update, and lets a routine read them frame by frame, so
 * the finger follows anchors that move. The point controller needs no routine and corrects the
 * position on each late update. Neither places the finger until InitializeFrom has supplied
 * anchors.
 */
#include "ui/fingers/FingerHintControllers.h"

#include "engine/anim/Animator.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/Routine.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

using engine::Vec2;

// --- FingerHintView

void FingerHintView::Describe(engine::TypeBuilder<FingerHintView>& t) {
  t.Base<BaseView>();
  t.Field("_animator", &FingerHintView::_animator);
  t.Field("_overrideController", &FingerHintView::_overrideController);
  t.Field("_type", &FingerHintView::_type);
}

void FingerHintView::OnCreate() {
  if (_overrideController) _animator->SetController(_overrideController);
}

void FingerHintView::Play(std::string_view trigger) const {
  _animator->SetInt(engine::AnimHash("Type"), _type);
  _animator->SetTrigger(engine::AnimHash(trigger));
}

Vec2 FingerHintView::Position() const {
  const engine::Vec3 position = GetTransform().LocalPosition();
  return {position.x, position.y};
}

void FingerHintView::SetPosition(Vec2 position) const {
  // The depth is always written as 0, so one set elsewhere doesn't survive a move.
  GetTransform().SetLocalPosition({position.x, position.y, 0});
}

// --- FingerHintDragAndDropController

void FingerHintDragAndDropController::Describe(engine::TypeBuilder<FingerHintDragAndDropController>& t) {
  using C = FingerHintDragAndDropController;
  t.Base<AbstractController>().Implements<IFingerHintController>().Mark(engine::Steps::kLateUpdate);
  t.Field("_view", &C::_view);
  t.Field("_pressTime", &C::_pressTime);
  t.Field("_moveTime", &C::_moveTime);
  t.Field("_movePauseTime", &C::_movePauseTime);
  t.Field("_dropTime", &C::_dropTime);
}

void FingerHintDragAndDropController::Show(bool value) {
  SetVisible(value);
  if (value) Restart();
}

void FingerHintDragAndDropController::InitializeFrom(std::span<const FingerHintAnchorInfo> anchors) {
  // With fewer than two anchors the former pair stays in use, and so does a routine that is
  // running. _origin and _target are set only together, which is why testing _origin is enough
  // elsewhere.
  if (anchors.size() < 2) return;
  _origin = anchors[0];
  _target = anchors[1];
  UpdatePositions();
  Restart();
}

void FingerHintDragAndDropController::OnLateUpdate() {
  if (_origin) UpdatePositions();
}

void FingerHintDragAndDropController::UpdatePositions() {
  // An anchor without a position at the moment leaves the last known one in place, so the finger
  // doesn't jump.
  _originPosition = _origin->RelatedPosition().value_or(_originPosition);
  _targetPosition = _target->RelatedPosition().value_or(_targetPosition);
}

void FingerHintDragAndDropController::Restart() {
  if (!_origin || !Object().IsActiveInHierarchy()) return;
  // The former routine has to end first, or two of them would move the same view.
  _playing.Stop();
  _playing = StartRoutine(Play());
}

engine::Task<> FingerHintDragAndDropController::Play() {
  const engine::FrameClock& clock = engine::FrameClock::Get();
  // Visibility is tested only between rounds; the routine doesn't look at it in the middle of one.
  while (IsVisible()) {
    View().PlayStartDragAndDrop();
    for (const double start = clock.Time(); clock.Time() < start + _pressTime;) {
      View().SetPosition(_originPosition);
      co_await engine::NextFrame();
    }
    // The speed is fixed once for each drag: 400 units in 1.6 seconds give 250 per second, or 5 in
    // a frame of 0.02 seconds. If the target moves away meanwhile, the drag takes longer than
    // _moveTime.
    const float speed = Distance(View().Position(), _targetPosition) / _moveTime;
    while (Distance(View().Position(), _targetPosition) > 0.001f) {
      View().SetPosition(MoveTowards(View().Position(), _targetPosition, speed * clock.Delta()));
      co_await engine::NextFrame();
    }
    co_await engine::Seconds(_movePauseTime);

    View().PlayEndDragAndDrop();
    for (const double start = clock.Time(); clock.Time() < start + _dropTime;) {
      View().SetPosition(_targetPosition);
      co_await engine::NextFrame();
    }
  }
}

// --- FingerHintShowAtPointController

void FingerHintShowAtPointController::Describe(engine::TypeBuilder<FingerHintShowAtPointController>& t) {
  t.Base<AbstractController>().Implements<IFingerHintController>().Mark(engine::Steps::kLateUpdate);
  t.Field("_view", &FingerHintShowAtPointController::_view);
}

void FingerHintShowAtPointController::Show(bool value) {
  SetVisible(value);
  if (value) View().PlayClicking();
}

void FingerHintShowAtPointController::InitializeFrom(std::span<const FingerHintAnchorInfo> anchors) {
  if (!anchors.empty()) _anchor = anchors[0];
}

void FingerHintShowAtPointController::ForceUpdate() {
  const std::optional<Vec2> place = _anchor ? _anchor->RelatedPosition() : std::nullopt;
  // The limit applies to the squared distance, so 1e-10 means 0.00001 units. Below it the
  // transform isn't written, and without a position the finger stays where it is.
  if (place && LengthSquared(*place - View().Position()) >= 1e-10f) View().SetPosition(*place);
}

}  // namespace ui
