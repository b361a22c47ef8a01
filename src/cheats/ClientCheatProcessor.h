#pragma once

namespace battle {
class InputActions;
}
namespace core {
class OperationProcessor;
}

namespace cheats {

// Handles the keys for cheats in a raid.
class ClientCheatProcessor {
 public:
  ClientCheatProcessor(const battle::InputActions& inputActions, core::OperationProcessor& operationProcessor)
      : _inputActions(inputActions), _operationProcessor(operationProcessor) {}

  void Update();  // call it once a frame, after the player's input

 private:
  const battle::InputActions& _inputActions;
  core::OperationProcessor& _operationProcessor;
};

}  // namespace cheats
