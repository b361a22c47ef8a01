#pragma once

#include <memory>

namespace ui {

class ButtonController;
class UiManager;

// The player can do nothing as long as one of these or a copy of it exists. Whoever waits for an answer gives it to the
// callback or coroutine that the answer goes to. Input so comes back even when there is never one.
//
//   processor.Execute(operation, [lock = InputLock(Object().FindAbove<UiManager>())](const auto&) {});
class InputLock {
 public:
  InputLock() = default;
  // Does nothing without a manager. The button (may be null) shows a sign of the wait.
  explicit InputLock(UiManager* uiManager, const ButtonController* button = nullptr);
  // Only locks the button: the player can use everything else.
  explicit InputLock(const ButtonController& button);

 private:
  std::shared_ptr<const void> _held;
};

}  // namespace ui
