/*
 * Reacts to pointer events on an object in three ways: by raising an event, by sending them on to
 * other objects, or by turning a figure. What a component receives is set by its Handles(), and
 * OnPointer relies on that choice instead of checking the kind again. The rotator keeps its
 * velocity between calls: drag events set it and turn the figure at once, and after the release
 * OnUpdate reduces it frame by frame.
 */
#include "ui/framework/input/PointerHelpers.h"

#include <algorithm>

#include "engine/base/Numeric.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

using engine::PointerKinds;

void PointerEventTrigger::Describe(engine::TypeBuilder<PointerEventTrigger>& t) {
  t.Base<engine::Component>().Implements<engine::IPointerHandler>();
  t.Field("_callback", &PointerEventTrigger::_callback);
}
void OnClickEventTrigger::Describe(engine::TypeBuilder<OnClickEventTrigger>& t) {
  t.Base<PointerEventTrigger>();
}
void OnPointerDownEventTrigger::Describe(engine::TypeBuilder<OnPointerDownEventTrigger>& t) {
  t.Base<PointerEventTrigger>();
}

// --- Propagation

void PointerEventPropagation::Describe(engine::TypeBuilder<PointerEventPropagation>& t) {
  t.Base<engine::Component>().Implements<engine::IPointerHandler>();
  t.Field("_target", &PointerEventPropagation::_target);
}
// Without a target, the event ends here. The same event object is passed on, not a copy.
void PointerEventPropagation::OnPointer(engine::PointerKind kind, engine::PointerEvent& e) {
  if (_target) engine::SendPointer(*_target, kind, e);
}

void PointerButtonEventPropagation::Describe(engine::TypeBuilder<PointerButtonEventPropagation>& t) {
  t.Base<PointerEventPropagation>();
  t.Field("_ignorePointerClick", &PointerButtonEventPropagation::_ignorePointerClick);
  t.Field("_ignorePointerDown", &PointerButtonEventPropagation::_ignorePointerDown);
  t.Field("_ignorePointerUp", &PointerButtonEventPropagation::_ignorePointerUp);
}
void PointerButtonEventPropagation::OnPointer(engine::PointerKind kind, engine::PointerEvent& e) {
  // Handles() names three kinds, so what is neither a click nor a press is a release. A further
  // kind in Handles() would fall under _ignorePointerUp.
  const bool isIgnored = kind == engine::Pointer::Click   ? _ignorePointerClick
                         : kind == engine::Pointer::Press ? _ignorePointerDown
                                                          : _ignorePointerUp;
  if (!isIgnored) PointerEventPropagation::OnPointer(kind, e);
}

void PointerClickEventPropagation::Describe(engine::TypeBuilder<PointerClickEventPropagation>& t) {
  t.Base<PointerEventPropagation>();
}
void PointerDownEventPropagation::Describe(engine::TypeBuilder<PointerDownEventPropagation>& t) {
  t.Base<PointerEventPropagation>();
}
void PointerUpEventPropagation::Describe(engine::TypeBuilder<PointerUpEventPropagation>& t) {
  t.Base<PointerEventPropagation>();
}

void DragPropagation::Describe(engine::TypeBuilder<DragPropagation>& t) {
  t.Base<engine::Component>().Implements<engine::IPointerHandler>();
  t.Field("_targets", &DragPropagation::_targets);
}
void DragPropagation::OnPointer(engine::PointerKind kind, engine::PointerEvent& e) {
  // The size and the entry are read again in each pass, so the loop holds no iterator that could
  // become invalid if the list changes during a send. Empty references are skipped.
  for (size_t i = 0; i < _targets.size(); ++i)
    if (_targets[i]) engine::SendPointer(*_targets[i], kind, e);
}
void DragEventPropagation::Describe(engine::TypeBuilder<DragEventPropagation>& t) {
  t.Base<DragPropagation>();
}
void EndDragEventPropagation::Describe(engine::TypeBuilder<EndDragEventPropagation>& t) {
  t.Base<DragPropagation>();
}

// --- DragObjectRotator

void DragObjectRotator::Describe(engine::TypeBuilder<DragObjectRotator>& t) {
  t.Base<engine::Component>().Implements<engine::IPointerHandler>().Mark(engine::Steps::kUpdate);
  t.Field("_target", &DragObjectRotator::_target);
  t.Field("_dragMultiplier", &DragObjectRotator::_dragMultiplier);
  t.Field("_maxRotationVelocity", &DragObjectRotator::_maxRotationVelocity);
  t.Field("_rotationSmoothTime", &DragObjectRotator::_rotationSmoothTime);
  t.Field("_defaultRotation", &DragObjectRotator::_defaultRotation);
}

// OnPointer treats everything but BeginDrag and Drag as the end of the drag, so a kind added here
// needs its own branch there.
PointerKinds DragObjectRotator::Handles() const {
  return engine::Pointer::BeginDrag | engine::Pointer::Drag | engine::Pointer::EndDrag;
}

void DragObjectRotator::OnPointer(engine::PointerKind kind, engine::PointerEvent& e) {
  if (kind == engine::Pointer::BeginDrag) {
    // Keeps OnUpdate from turning the figure as well while the drag events do it. It also halts a
    // spin that is still running.
    _dragged = true;
  } else if (kind == engine::Pointer::Drag) {
    // The velocity is replaced, not added up: with a multiplier of 0.5, a move of 30 pixels turns
    // the figure by 15 degrees at once, whatever the move before it was.
    _rotationVelocity = e.delta.x * _dragMultiplier;
    Turn();
  } else {
    // Clears what SmoothDamp kept from an earlier spin, so that the new one begins to slow down
    // from a fresh state.
    _rotationDampVelocity = 0;
    // The limit applies only to the spin after the release, not to the drag itself. With a limit
    // of 20, a last drag step of -35 spins on with -20.
    _rotationVelocity = std::clamp(_rotationVelocity, -_maxRotationVelocity, _maxRotationVelocity);
    _dragged = false;
  }
}

void DragObjectRotator::OnUpdate() {
  if (_dragged || engine::NearlyEqual(_rotationVelocity, 0)) return;
  // SmoothDamp keeps its own rate of change in _rotationDampVelocity, which therefore has to
  // survive from frame to frame. Once the velocity is nearly 0, the check above ends the spin.
  _rotationVelocity = engine::SmoothDamp(_rotationVelocity, 0, _rotationDampVelocity, _rotationSmoothTime,
                                         engine::FrameClock::Get().Delta());
  Turn();
}

void DragObjectRotator::Turn() const {
  // The minus sign makes a drag to positive x turn the figure by a negative angle around the y
  // axis.
  if (_target) _target->Turn({0, -_rotationVelocity, 0});
}

// Also runs when the component is disabled, so a drag or spin that was cut short doesn't go on
// when it is enabled again.
void DragObjectRotator::Reset() {
  _dragged = false;
  _rotationVelocity = 0;
  if (_target) _target->SetRotation(engine::Quat::Euler(_defaultRotation));
}

}  // namespace ui
