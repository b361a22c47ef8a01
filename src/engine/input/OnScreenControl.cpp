/*
 * Finds a virtual control by its path when the component is enabled, then forwards values to it
 * until the component is disabled.
 */
#include "engine/input/OnScreenControl.h"

#include "engine/input/Devices.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Input");

}  // namespace

void OnScreenControl::Describe(TypeBuilder<OnScreenControl>& t) {
  t.Base<Component>();
}

void OnScreenControl::OnEnable() {
  _control = InputDevices::Current().FindVirtual(ControlPath());
  if (!_control)
    kLog.Error("{Object} stands for the control {Path}, which doesn't exist", Object().Path(), ControlPath());
}

void OnScreenControl::OnDisable() {
  // Must come before the pointer is cleared, since SendValue drops values without a control.
  SendValue(0);
  _control = nullptr;
}

void OnScreenControl::SendValue(Vec2 value) {
  if (_control) _control->Send(value);
}

}  // namespace engine
