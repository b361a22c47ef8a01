#pragma once

#include <cstdint>
#include <string>

#include "core/values/LocalizedReference.h"

namespace meta {

enum class PopupNotificationColor : int32_t { Neutral, Positive, Negative, Warning };
void Describe(engine::TypeBuilder<PopupNotificationColor>& t);

// A message that appears on the screen for some time.
struct PopupNotificationConfiguration {
  ENGINE_RECORD(PopupNotificationConfiguration)
  core::LocalizedReference LocalizedText;
  std::string AtlasName;  // AtlasName and IconName name the icon
  std::string IconName;
  float Duration = 0;  // seconds
  int32_t PinOrder = 0;
  PopupNotificationColor Color = PopupNotificationColor::Neutral;
};

}  // namespace meta
