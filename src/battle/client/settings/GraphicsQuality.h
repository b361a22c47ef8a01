#pragma once

#include <cstdint>

#include "core/prefs/PlayerSettings.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

// Applies the player's graphics settings to the device.
class GraphicsQuality {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit GraphicsQuality(const core::GraphicsQualitySettings& settings) : _settings(settings) {}

  // Applies all settings. Without a graphics device, only chooses the quality level.
  void Apply();
  // Limits the frame rate in places where each frame costs much memory.
  void SetInternalAllocationSpamFixEnabled(bool enabled);

  // Which settings the player can change on this device.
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
