#include "cheats/ClientCheatProcessor.h"

#include "battle/rules/input/InputActions.h"
#include "battle/rules/modes/GameModeManager.h"
#include "cheats/CheatingManager.h"
#include "cheats/ServerCheatManager.h"
#include "core/wire/OperationProcessor.h"

namespace cheats {

void ClientCheatProcessor::Update() {
  if (!CheatingManager::IsEnabled()) return;
  if (_inputActions.Cheating.SelfHarm.TriggeredThisFrame()) _operationProcessor.Send(ApplySelfDamage(), nullptr);
  if (!_inputActions.Cheating.HideUI.TriggeredThisFrame()) return;
  _inGameUiController.ToggleGameHoodCheatVisibility();
  _toggleDebugOverlay();
  // The same key without its modifier repairs joints. Enabling that action anew makes it wait for the next press.
  _inputActions.Gameplay.FastRepairJammed.Disable();
  _inputActions.Gameplay.FastRepairJammed.Enable();
}

}  // namespace cheats
