#pragma once

#include "battle/services/IUiManager.h"

namespace app {

// As long as there are no screens, nobody can be asked: everything is agreed to.
class UnattendedUiManager final : public battle::IUiManager {
 public:
  void ShowMessageBox(const battle::MessageBoxConfiguration&, std::function<void()> confirm, bool,
                      std::function<void()>) override {
    if (confirm) confirm();
  }
};

}  // namespace app
