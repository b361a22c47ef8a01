/*
 * Passes the wanted lock and visibility to SDL; when the lock is refused, visibility stays as it
 * was.
 */
#include "engine/backend/sdl/SdlCursor.h"

#include <SDL.h>

#include "engine/backend/sdl/SdlWindow.h"

namespace engine {

bool SdlCursor::Apply(bool locked, bool visible) {
  if (locked && SDL_GetKeyboardFocus() != _window.Handle()) return false;
  if (SDL_SetRelativeMouseMode(locked ? SDL_TRUE : SDL_FALSE) != 0) return false;
  SDL_ShowCursor(visible ? SDL_ENABLE : SDL_DISABLE);
  return true;
}

}  // namespace engine
