#pragma once

#include <memory>

namespace ui {

class ButtonController;
class UiManager;

// Locks the player's input as long as this object or a copy exists. To lock the input until an answer arrives, store
// the lock in the callback or coroutine that gets the answer: this also unlocks the input if the answer never comes.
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
