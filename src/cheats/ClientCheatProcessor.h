#pragma once

namespace battle {
class InputActions;
}
namespace core {
class OperationProcessor;
}

namespace cheats {

// What testers do in a raid with keys.
class ClientCheatProcessor {
 public:
  ClientCheatProcessor(const battle::InputActions& inputActions, core::OperationProcessor& operationProcessor)
      : _inputActions(inputActions), _operationProcessor(operationProcessor) {}

  void Update();  // once a frame, after the player's input

 private:
  const battle::InputActions& _inputActions;
  core::OperationProcessor& _operationProcessor;
};

}  // namespace cheats
