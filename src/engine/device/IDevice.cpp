/*
 * Looks up the current device, takes its screen size from the current renderer, and holds the
 * longer methods of the null device.
 */
#include "engine/device/IDevice.h"

#include <utility>

#include "engine/device/NullDevice.h"
#include "engine/render/IRenderer.h"

namespace engine {

IDevice& IDevice::Current() {
  if (!Newest<IDevice>::Get()) static NullDevice none;  // registers itself; later devices replace it
  return *Newest<IDevice>::Get();
}

int IDevice::ScreenWidth() const {
  return IRenderer::Current().ScreenWidth();
}
int IDevice::ScreenHeight() const {
  return IRenderer::Current().ScreenHeight();
}

// --- The null device

Rect NullDevice::SafeArea() const {
  return _safeArea.value_or(Rect{0, 0, static_cast<float>(ScreenWidth()), static_cast<float>(ScreenHeight())});
}

void NullDevice::OpenKeyboard(std::string text) {
  // Replaces a keyboard that is already open, so isDone starts as false again.
  _keyboard.emplace().text = std::move(text);
}

// `text` replaces the whole text instead of being appended; without an open keyboard, nothing
// happens.
void NullDevice::Type(std::string text, bool isDone) {
  if (!_keyboard) return;
  _keyboard->text = std::move(text);
  _keyboard->isDone = isDone;
}

}  // namespace engine
