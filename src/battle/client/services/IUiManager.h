#pragma once

#include <functional>

namespace engine {
class LocalizedString;
}
namespace items {
struct ErrorInfo;
}

namespace battle {

struct MessageBoxConfiguration;

// What is on the client's screen, as far as services below the screens need it.
class IUiManager {
 public:
  virtual ~IUiManager() = default;

  // Calls the function of the button that the player presses; either may be empty. Drops both when the box goes
  // otherwise. The configuration needn't outlive the call.
  virtual void ShowMessageBox(const MessageBoxConfiguration& messageConfiguration, std::function<void()> confirm,
                              bool showCancelButton = false, std::function<void()> cancel = {}) = 0;
  void ShowMessageBox(const engine::LocalizedString& message);
  // Why the rules refused something. A refusal without a reason only shows with `showDefaultError`.
  void ShowMessageBox(const items::ErrorInfo& errorInfo, bool showDefaultError);
};

}  // namespace battle
