#pragma once

#include <functional>
#include <utility>

namespace battle {
class IInGameUiController;
class InputActions;
}  // namespace battle
namespace core {
class OperationProcessor;
}

namespace cheats {

// Handles the keys for cheats in a raid.
class ClientCheatProcessor {
 public:
  // `toggleDebugOverlay` hides or shows the tools for testers, together with the rest of the screen.
  ClientCheatProcessor(const battle::InputActions& inputActions, core::OperationProcessor& operationProcessor,
                       battle::IInGameUiController& inGameUiController, std::function<void()> toggleDebugOverlay)
      : _inputActions(inputActions),
        _operationProcessor(operationProcessor),
        _inGameUiController(inGameUiController),
        _toggleDebugOverlay(std::move(toggleDebugOverlay)) {}

  void Update();  // call it once a frame, after the player's input

 private:
  const battle::InputActions& _inputActions;
  core::OperationProcessor& _operationProcessor;
  battle::IInGameUiController& _inGameUiController;
  const std::function<void()> _toggleDebugOverlay;
};

}  // namespace cheats
