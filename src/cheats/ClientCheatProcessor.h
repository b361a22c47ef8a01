#pragma once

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
  ClientCheatProcessor(const battle::InputActions& inputActions, core::OperationProcessor& operationProcessor,
                       battle::IInGameUiController& inGameUiController)
      : _inputActions(inputActions), _operationProcessor(operationProcessor), _inGameUiController(inGameUiController) {}

  void Update();  // call it once a frame, after the player's input

 private:
  const battle::InputActions& _inputActions;
  core::OperationProcessor& _operationProcessor;
  battle::IInGameUiController& _inGameUiController;
};

}  // namespace cheats
