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

// Shows message boxes and more for services below the library `ui`.
class IUiManager {
 public:
  virtual ~IUiManager() = default;

  // Calls the function of the button that the player presses; both functions may be empty. Destroys them without a call
  // when the box is closed in another way. The configuration is copied.
  virtual void ShowMessageBox(const MessageBoxConfiguration& messageConfiguration, std::function<void()> confirm,
                              bool showCancelButton = false, std::function<void()> cancel = {}) = 0;
  void ShowMessageBox(const engine::LocalizedString& message);
  // Shows why the rules have refused an action. An error without a reason is only shown with `showDefaultError`.
  void ShowMessageBox(const items::ErrorInfo& errorInfo, bool showDefaultError);
};

}  // namespace battle
