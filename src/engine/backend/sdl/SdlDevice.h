#pragma once

#include <optional>
#include <string_view>

#include "engine/device/IDevice.h"

namespace engine {

class SdlWindow;

// The player's device, as far as the window system describes it.
class SdlDevice final : public IDevice {
 public:
  explicit SdlDevice(const SdlWindow& window) : _window(window) {}
  ~SdlDevice() override;

  // Whether the screen keyboard is open. SdlEvents passes input to Type and Erase; they return false when it is closed.
  bool IsTyping() const { return _keyboard && !_keyboard->isDone; }
  bool Type(std::string_view text);
  bool Erase();
  bool Finish();

  // The whole screen, because SDL doesn't report the safe area.
  Rect SafeArea() const override;
  float Dpi() const override;
  float RefreshRate() const override;
  void SetSleepAllowed(bool allowed) override;
  std::string Clipboard() const override;
  void SetClipboard(std::string text) override;
  bool HasScreenKeyboard() const override;
  void OpenKeyboard(std::string text) override;
  void CloseKeyboard() override;
  const ScreenKeyboard* Keyboard() const override { return _keyboard ? &*_keyboard : nullptr; }

 private:
  const SdlWindow& _window;
  std::optional<ScreenKeyboard> _keyboard;
};

}  // namespace engine
