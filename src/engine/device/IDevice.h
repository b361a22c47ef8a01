#pragma once

#include <string>

#include "engine/base/Newest.h"
#include "engine/math/Types.h"

namespace engine {

// The text that the player types on the system's screen keyboard.
struct ScreenKeyboard {
  std::string text;
  bool isDone = false;  // the player has closed the keyboard
};

// The phone or computer of the player. There is always one device; without a window it is a NullDevice. Main thread
// only.
class IDevice {
 public:
  // The newest device.
  static IDevice& Current();

  IDevice() = default;
  IDevice(const IDevice&) = delete;
  IDevice& operator=(const IDevice&) = delete;
  virtual ~IDevice() = default;

  // The size in pixels, the same as the renderer's screen.
  int ScreenWidth() const;
  int ScreenHeight() const;
  // The part of the screen that no notch, rounded corner or system bar covers, in pixels from the bottom left.
  virtual Rect SafeArea() const = 0;
  virtual float Dpi() const = 0;                   // pixels per inch, 0 when unknown
  virtual float RefreshRate() const = 0;           // frames per second, 0 when unknown
  virtual void SetSleepAllowed(bool allowed) = 0;  // whether the screen may turn off without input

  virtual std::string Clipboard() const = 0;
  virtual void SetClipboard(std::string text) = 0;

  // Whether the player types texts on a screen keyboard.
  virtual bool HasScreenKeyboard() const = 0;
  // Shows the keyboard with a text for editing; at most one keyboard is open.
  virtual void OpenKeyboard(std::string text) = 0;
  virtual void CloseKeyboard() = 0;
  // The current state; null when no keyboard was opened, and after CloseKeyboard.
  virtual const ScreenKeyboard* Keyboard() const = 0;

 private:
  Newest<IDevice> _newest{this};
};

}  // namespace engine
