/*
 * Held locks in its constructor and unlocks in its destructor. The copies of an InputLock share
 * one Held, so the input comes back when the last copy is gone.
 */
#include "ui/screens/InputLock.h"

#include "ui/controllers/ButtonController.h"
#include "ui/screens/UiManager.h"

namespace ui {

namespace {

struct Held {
  Held(UiManager* uiManager, const ButtonController* button) : Manager(uiManager), Button(button) {
    if (uiManager) uiManager->SetInputEnabled(false);
    if (button) button->SetOperationInProgress(true);
  }
  // A copy would unlock a second time, while the first lock is still meant to hold.
  Held(const Held&) = delete;
  Held& operator=(const Held&) = delete;
  ~Held() {
    if (const ButtonController* button = Button.Get()) button->SetOperationInProgress(false);
    if (UiManager* uiManager = Manager.Get()) uiManager->SetInputEnabled(true);
  }

  engine::Ref<UiManager> Manager;  // the operation can outlive the screens
  engine::Ref<const ButtonController> Button;
};

}  // namespace

InputLock::InputLock(UiManager* uiManager, const ButtonController* button) {
  // Without a manager the button isn't locked either.
  if (uiManager) _held = std::make_shared<const Held>(uiManager, button);
}

InputLock::InputLock(const ButtonController& button) : _held(std::make_shared<const Held>(nullptr, &button)) {}

}  // namespace ui
