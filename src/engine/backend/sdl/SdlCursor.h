/*
 * Implements the engine's cursor for one SDL window, which must outlive it.
 */
#pragma once

#include "engine/input/Cursor.h"

namespace engine {

class SdlWindow;

class SdlCursor final : public Cursor {
 public:
  explicit SdlCursor(const SdlWindow& window) : _window(window) {}

 protected:
  bool Apply(bool locked, bool visible) override;

 private:
  const SdlWindow& _window;
};

}  // namespace engine
