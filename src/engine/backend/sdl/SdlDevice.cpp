/*
 * Answers questions about the player's system through SDL and the window, and holds the text of
 * the screen keyboard. OpenKeyboard starts a text, Type and Erase change it, and Finish ends
 * typing but leaves the text readable until CloseKeyboard drops it.
 */
#include "engine/backend/sdl/SdlDevice.h"

#include <SDL.h>

#include "engine/backend/sdl/SdlWindow.h"

namespace engine {

SdlDevice::~SdlDevice() {
  CloseKeyboard();
}

bool SdlDevice::Type(std::string_view text) {
  if (IsTyping()) _keyboard->text += text;
  return IsTyping();
}

bool SdlDevice::Erase() {
  if (!IsTyping()) return false;
  std::string& text = _keyboard->text;
  // Removes a whole code point, not a byte: for "é", stored as C3 A9, the loop takes A9 and the
  // line after it takes C3.
  constexpr auto isInside = [](char c) { return (static_cast<uint8_t>(c) & 0xC0) == 0x80; };  // UTF-8 continuation
  while (!text.empty() && isInside(text.back())) text.pop_back();
  if (!text.empty()) text.pop_back();
  return true;
}

bool SdlDevice::Finish() {
  if (!IsTyping()) return false;
  _keyboard->isDone = true;
  SDL_StopTextInput();
  return true;
}

Rect SdlDevice::SafeArea() const {
  return {0, 0, static_cast<float>(ScreenWidth()), static_cast<float>(ScreenHeight())};
}

float SdlDevice::Dpi() const {
  return _window.Dpi();
}
float SdlDevice::RefreshRate() const {
  return _window.RefreshRate();
}

void SdlDevice::SetSleepAllowed(bool allowed) {
  allowed ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}

std::string SdlDevice::Clipboard() const {
  // SDL hands over a copy that the caller must release with SDL_free.
  const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
  return text ? text.get() : "";
}

void SdlDevice::SetClipboard(std::string text) {
  SDL_SetClipboardText(text.c_str());
}

bool SdlDevice::HasScreenKeyboard() const {
  return SDL_HasScreenKeyboardSupport();
}

void SdlDevice::OpenKeyboard(std::string text) {
  _keyboard = {std::move(text)};
  SDL_StartTextInput();
}

void SdlDevice::CloseKeyboard() {
  if (IsTyping()) SDL_StopTextInput();
  _keyboard.reset();
}

}  // namespace engine
