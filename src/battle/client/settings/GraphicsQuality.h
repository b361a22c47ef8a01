#pragma once

#include <cstdint>

#include "core/prefs/PlayerSettings.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// Has the device draw as the player wants it.
class GraphicsQuality {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit GraphicsQuality(const core::GraphicsQualitySettings& settings) : _settings(settings) {}

  // Nothing but the choice of the quality level where nobody sees a picture.
  void Apply();
  // Limits the frame rate in places where each frame costs much memory.
  void SetInternalAllocationSpamFixEnabled(bool enabled);

  // What the player is offered on this device.
  static bool AllowFullScreenModeChange();
  static bool AllowFrameRateModeChange();
  bool IsSupportShadows() const { return !_lowQualitySettingsEnabled; }

 private:
  void UseLowQualityOnWeakChips();
  float RenderScale() const;
  void ApplyFrameRate() const;

  const core::GraphicsQualitySettings& _settings;
  bool _internalAllocationSpamFixEnabled = false;
  bool _lowQualitySettingsEnabled = false;
};

}  // namespace battle
