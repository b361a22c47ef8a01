#pragma once

#include <optional>
#include <utility>

#include "engine/device/IDevice.h"

namespace engine {

// A device without hardware, whose values can be set: for programs without a window, and for tests.
class NullDevice final : public IDevice {
 public:
  // By default the whole screen.
  void SetSafeArea(const Rect& area) { _safeArea = area; }
  void SetDpi(float dpi) { _dpi = dpi; }
  void SetRefreshRate(float rate) { _refreshRate = rate; }
  void SetHasScreenKeyboard(bool has) { _hasKeyboard = has; }
  // Simulates typing by the player.
  void Type(std::string text, bool isDone = false);
  bool IsSleepAllowed() const { return _isSleepAllowed; }

  Rect SafeArea() const override;
  float Dpi() const override { return _dpi; }
  float RefreshRate() const override { return _refreshRate; }
  void SetSleepAllowed(bool allowed) override { _isSleepAllowed = allowed; }
  std::string Clipboard() const override { return _clipboard; }
  void SetClipboard(std::string text) override { _clipboard = std::move(text); }
  bool HasScreenKeyboard() const override { return _hasKeyboard; }
  void OpenKeyboard(std::string text) override;
  void CloseKeyboard() override { _keyboard.reset(); }
  const ScreenKeyboard* Keyboard() const override { return _keyboard ? &*_keyboard : nullptr; }

 private:
  std::optional<Rect> _safeArea;
  float _dpi = 0;
  float _refreshRate = 0;
  bool _isSleepAllowed = true;
  bool _hasKeyboard = false;
  std::string _clipboard;
  std::optional<ScreenKeyboard> _keyboard;
};

}  // namespace engine
