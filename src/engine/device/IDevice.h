#pragma once

#include <string>

#include "engine/base/Newest.h"
#include "engine/math/Types.h"

namespace engine {

// What the player types on a keyboard that the system shows over the picture.
struct ScreenKeyboard {
  std::string text;
  bool isDone = false;  // closed by the player: nothing follows
};

// The phone or computer that the program runs on, as far as the player touches it. There is always one; without a
// window that is a NullDevice. Main thread only.
class IDevice {
 public:
  // The newest one.
  static IDevice& Current();

  IDevice() = default;
  IDevice(const IDevice&) = delete;
  IDevice& operator=(const IDevice&) = delete;
  virtual ~IDevice() = default;

  // Pixels; the same as the renderer's screen.
  int ScreenWidth() const;
  int ScreenHeight() const;
  // The part of the screen that no notch, rounded corner or system bar covers, in pixels from the bottom left.
  virtual Rect SafeArea() const = 0;
  virtual float Dpi() const = 0;                   // pixels an inch, 0 when unknown
  virtual float RefreshRate() const = 0;           // pictures a second, 0 when unknown
  virtual void SetSleepAllowed(bool allowed) = 0;  // whether the screen goes dark when nobody touches it

  virtual std::string Clipboard() const = 0;
  virtual void SetClipboard(std::string text) = 0;

  // Text is typed on the screen, not on keys.
  virtual bool HasScreenKeyboard() const = 0;
  // Shows the keyboard with that text to be changed; at most one is open.
  virtual void OpenKeyboard(std::string text) = 0;
  virtual void CloseKeyboard() = 0;
  // As it is now; null when none was opened, and after CloseKeyboard.
  virtual const ScreenKeyboard* Keyboard() const = 0;

 private:
  Newest<IDevice> _newest{this};
};

}  // namespace engine
