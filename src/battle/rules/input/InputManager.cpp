/*
 * Picks the control scheme once, at construction, and limits the bindings to its group. Later
 * questions about the scheme read that mask back instead of choosing again.
 */
#include "battle/rules/input/InputManager.h"

#include "core/config/ConfigVarManager.h"
#include "engine/platform/Platform.h"

namespace battle {

namespace {

// Set by RegisterConfigVars, which has to run before an InputManager is constructed, because
// ChooseScheme dereferences it.
core::ConfigVar* _forceTouchSchemeVar;

}  // namespace

void InputManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_forceTouchSchemeVar,
                         {"input.force_touch_scheme", "false", "Enable TouchScreen scheme even on desktop platforms"});
}

InputManager::InputManager(std::function<bool()> isTutorial) : _isTutorial(std::move(isTutorial)) {
  _inputActions.SetBindingMask(ChooseScheme().group);
  _inputActions.Enable();
}

const engine::ControlScheme& InputManager::ChooseScheme() const {
  // SteamOS counts as a touch device even though it isn't a mobile platform.
  const bool hasTouchScreen = engine::OsDescription().find("SteamOS") != std::string::npos || engine::IsMobile() ||
                              _forceTouchSchemeVar->BoolValue();
  return hasTouchScreen ? _inputActions.TouchScreenScheme() : _inputActions.DesktopScheme();
}

bool InputManager::IsDesktopSchemeEnabled() const {
  return _inputActions.BindingMask() == _inputActions.DesktopScheme().group;
}

bool InputManager::IsRequireCursorLock() const {
  return !engine::IsMobile() && IsDesktopSchemeEnabled();
}

void InputManager::SetMouseActionsEnabled(bool value) {
  // Asked on each call, so the answer may change during the manager's life; the function must not
  // be empty.
  if (_isTutorial()) return;
  for (engine::InputAction* action : {&_inputActions.Gameplay.Fire1, &_inputActions.Gameplay.Look}) {
    if (value) {
      action->Enable();
    } else {
      action->Disable();
    }
  }
}

}  // namespace battle
