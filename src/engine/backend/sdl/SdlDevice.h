#pragma once

#include <optional>
#include <string_view>

#include "engine/device/IDevice.h"

namespace engine {

class SdlWindow;

// What the system of the window knows of the player's device.
class SdlDevice final : public IDevice {
 public:
  explicit SdlDevice(const SdlWindow& window) : _window(window) {}
  ~SdlDevice() override;

  // The screen's keyboard is open. What comes from it is passed on by SdlEvents; false when it isn't open.
  bool IsTyping() const { return _keyboard && !_keyboard->isDone; }
  bool Type(std::string_view text);
  bool Erase();
  bool Finish();

  // The system doesn't tell: all of the screen.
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
