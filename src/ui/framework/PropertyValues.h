#pragma once

#include <string>

#include "core/values/LocalizedReference.h"

// Values of properties that are more than one thing.
namespace ui {

// Names a sprite: of an atlas, or of a file of its own when there is none.
struct SpriteData {
  std::string Atlas;
  std::string Icon;

  friend bool operator==(const SpriteData&, const SpriteData&) = default;
};

struct ButtonName {
  core::LocalizedReference Name;  // an empty one shows that it is missing
  bool IsAnimated = false;        // the former name makes way for it
};

// In seconds.
struct TimerValue {
  float TimeLeft = 0;
  float FullDuration = 0;
};

}  // namespace ui
