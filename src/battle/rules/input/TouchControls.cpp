/*
 * Turns pointer events into the values of on-screen controls: a stick, a button that depends on
 * the distance and direction of the finger, and a turn of the view. Each control remembers pointer
 * ids, so that events of other fingers don't disturb the one it follows, and forgets its finger
 * when disabled. The stick and the button measure from the point of the press, in local
 * coordinates, while the touch area scales the movement since the last event by a factor that
 * OnCreate has to compute first.
 */
#include "battle/rules/input/TouchControls.h"

#include <algorithm>

#include "engine/device/IDevice.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"

namespace battle {

namespace Pointer = engine::Pointer;
using engine::PointerEvent;
using engine::PointerKind;
using engine::Vec2;

namespace {

const engine::Logger kLog = engine::Logger::Get("TouchAreaController");

// A screen point that can't be converted counts as the local origin.
Vec2 PositionIn(const engine::Component& component, const PointerEvent& e) {
  return engine::RectTransform::Of(component.Object())->ScreenToLocal(e.position, e.pressCamera.Get()).value_or(Vec2());
}

void Place(const engine::Ref<engine::RectTransform>& rect, Vec2 position) {
  if (rect) rect->SetLocalPosition({position.x, position.y, 0});
}

}  // namespace

void TouchControl::Describe(engine::TypeBuilder<TouchControl>& t) {
  t.Base<engine::OnScreenControl>().Implements<engine::IPointerHandler>();
  t.Field("_controlPath", &TouchControl::_controlPath);
}
engine::PointerKinds TouchControl::Handles() const {
  return Pointer::Press | Pointer::Release | Pointer::Drag;
}

// --- JoystickController

void JoystickController::Describe(engine::TypeBuilder<JoystickController>& t) {
  t.Base<TouchControl>();
  t.Field("_movementRange", &JoystickController::_movementRange);
  t.Field("_backgroundTransform", &JoystickController::_backgroundTransform);
  t.Field("_stickTransform", &JoystickController::_stickTransform);
  t.Field("_joystickOverloadSwitchController", &JoystickController::_joystickOverloadSwitchController);
}

// A switch controller set through the field wins; only without one is it looked up on the same
// object. The stick stays hidden until the first press.
void JoystickController::OnCreate() {
  if (!_joystickOverloadSwitchController)
    _joystickOverloadSwitchController = Object().Find<JoystickOverloadSwitchController>();
  Show(false);
}
void JoystickController::OnDisable() {
  TouchControl::OnDisable();
  Show(false);
}

void JoystickController::SetOverloadSwitchControllerActive(bool active) const {
  if (_joystickOverloadSwitchController) _joystickOverloadSwitchController->SetEnabled(active);
}

// The flag also means that a finger holds the stick: while it is false, OnPointer ignores drags
// and releases, and the next press may take the stick.
void JoystickController::Show(bool isVisible) {
  _isVisible = isVisible;
  if (_backgroundTransform) _backgroundTransform->Object().SetActive(isVisible);
}

void JoystickController::OnPointer(PointerKind kind, PointerEvent& e) {
  const Vec2 position = PositionIn(*this, e);
  // A press while the stick is held changes nothing, so a second finger can't take it over or move
  // its centre.
  if (kind == Pointer::Press && !_isVisible) {
    if (OnPointerDownAction) OnPointerDownAction(e);
    _pointerId = e.id;
    _inputCenterPosition = position;
    Place(_backgroundTransform, position);
    // The stick is a child of the background, so the zero position puts it back to the middle
    // after an earlier drag.
    Place(_stickTransform, {});
    Show(true);
  }
  // The id isn't reset on release, so it alone doesn't tell whether the finger is still down; the
  // visibility does.
  if (e.id != _pointerId || !_isVisible) return;
  if (kind == Pointer::Release) {
    SendValue(Vec2());
    Show(false);
  } else if (kind == Pointer::Drag) {
    const auto range = static_cast<float>(_movementRange);
    Vec2 offset = position - _inputCenterPosition;
    // Limits the offset to a circle and keeps its direction. With a range of 100, an offset of
    // (30, 40) sends (0.3, 0.4), while (300, 400) is shortened to (60, 80) and sends (0.6, 0.8).
    if (engine::LengthSquared(offset) > range * range) offset = engine::Normalize(offset) * range;
    SendValue(offset / range);
    Place(_stickTransform, offset);
  }
}

// --- JoystickOverloadSwitchController

void JoystickOverloadSwitchController::Describe(engine::TypeBuilder<JoystickOverloadSwitchController>& t) {
  t.Base<TouchControl>();
  t.Field("_minOverloadDistance", &JoystickOverloadSwitchController::_minOverloadDistance);
  t.Field("_sensitiveAngleRange", &JoystickOverloadSwitchController::_sensitiveAngleRange);
}

void JoystickOverloadSwitchController::OnDisable() {
  TouchControl::OnDisable();
  // With -1 no finger is followed. If the old id stayed, the next press would not be accepted.
  _pointerId = -1;
}

void JoystickOverloadSwitchController::OnPointer(PointerKind kind, PointerEvent& e) {
  const Vec2 position = PositionIn(*this, e);
  if (kind == Pointer::Press && _pointerId == -1) {
    _pointerId = e.id;
    _startPosition = position;
  }
  if (e.id != _pointerId) return;
  if (kind == Pointer::Release) {
    _pointerId = -1;
    SendValue(0);
  } else if (kind == Pointer::Drag) {
    const Vec2 way = position - _startPosition;
    const float angle = std::atan2(way.y, way.x) * 57.29578f;
    // The two ends may be given in either order. With a range of 135 to 45 and a least distance of
    // 80, a way of (0, 100) has the angle 90 and sends 1; (100, 0) has the angle 0 and sends 0.
    const auto [lowest, highest] = std::minmax(_sensitiveAngleRange.x, _sensitiveAngleRange.y);
    const bool isFarOut = engine::Length(way) >= _minOverloadDistance && lowest <= angle && angle <= highest;
    SendValue(isFarOut ? 1 : 0);
  }
}

// --- TouchAreaController

void TouchAreaController::Describe(engine::TypeBuilder<TouchAreaController>& t) {
  t.Base<TouchControl>();
  t.Field("_defaultScreenSize", &TouchAreaController::_defaultScreenSize);
  t.Field("_defaultDpi", &TouchAreaController::_defaultDpi);
  t.Field("_anglePerInch", &TouchAreaController::_anglePerInch);
}
// PossibleDrag is needed in addition, because OnPointer switches off the drag threshold there.
engine::PointerKinds TouchAreaController::Handles() const {
  return TouchControl::Handles() | Pointer::PossibleDrag;
}

void TouchAreaController::OnCreate() {
  const engine::IDevice& device = engine::IDevice::Current();
  const float told = device.Dpi() == 0 ? static_cast<float>(_defaultDpi) : device.Dpi();
  // Keeps the divisions below valid even if neither the device nor the field gives a positive DPI.
  const float dpi = told > 0 ? told : 1;
  const float size =
      engine::Length(Vec2{static_cast<float>(device.ScreenWidth()), static_cast<float>(device.ScreenHeight())}) / dpi;
  // A screen of 1200 by 900 pixels at 300 DPI measures 5 inches across, which gives 5 / 5.8 = 0.86
  // and about 0.2 degrees per pixel. Larger screens than the default stay at 1.
  const float factor = std::clamp(size / _defaultScreenSize, 0.0f, 1.0f);
  kLog.Info("Current screen size: {Size} PerInchFactor is {Factor}", size, factor);
  _anglePerPixel = _anglePerInch * factor / dpi;
}

void TouchAreaController::OnDisable() {
  TouchControl::OnDisable();
  _pointerIds.clear();
}

void TouchAreaController::OnPointer(PointerKind kind, PointerEvent& e) {
  if (kind == Pointer::PossibleDrag) {
    // Without the threshold even the first small movements arrive as drags and turn the view.
    e.useThreshold = false;
  } else if (kind == Pointer::Press) {
    const bool isDirect = e.pressHit.Get() == &Object();
    // The last id is the one that turns the view. A press that hit another object goes to the
    // front: with finger 1 on the area and finger 2 on a child, the list is {2, 1} and finger 1
    // keeps turning. When it lifts, finger 2 takes over.
    _pointerIds.insert(isDirect ? _pointerIds.end() : _pointerIds.begin(), e.id);
  } else if (kind == Pointer::Release) {
    std::erase(_pointerIds, e.id);
  } else if (!_pointerIds.empty() && _pointerIds.back() == e.id) {
    SendValue(e.delta * _anglePerPixel);
  }
}

}  // namespace battle
