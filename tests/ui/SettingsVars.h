/*
 * Registers the config variables of the core, aiming, input and cheats for tests that need them
 * without the whole screen fixture.
 */
#pragma once

#include "battle/rules/control/AimAssist.h"
#include "battle/rules/input/InputManager.h"
#include "cheats/CheatingManager.h"
#include "core/Register.h"
#include "core/config/ConfigVarManager.h"

namespace ui {

// For screens that prepare the settings screen.
inline void RegisterSettingsVars(core::ConfigVarManager& vars) {
  core::RegisterConfigVars(vars);
  battle::AimAssistController::RegisterConfigVars(vars);
  battle::InputManager::RegisterConfigVars(vars);
  cheats::CheatingManager::RegisterConfigVars(vars);
  // Last, so that all variables registered above get their defaults.
  vars.ResetAllToDefault();
}

}  // namespace ui
