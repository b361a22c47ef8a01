#pragma once

#include <string>

#include "core/values/LocalizedReference.h"

// Values of properties that consist of several fields.
namespace ui {

// Names a sprite in an atlas or, without an atlas, a sprite in its own file.
struct SpriteData {
  std::string Atlas;
  std::string Icon;

  friend bool operator==(const SpriteData&, const SpriteData&) = default;
};

struct ButtonName {
  core::LocalizedReference Name;  // an empty name is shown as missing
  bool IsAnimated = false;        // the old name fades into the new one
};

// A time that is left of an operation, in seconds.
struct TimerValue {
  float TimeLeft = 0;
  float FullDuration = 0;
};

}  // namespace ui
