/*
 * Defines graphics, sound and gameplay settings as plain records of switch, slider and choice
 * values. Each value object carries its own state, and the sliders also carry their bounds and
 * step.
 */
#pragma once

#include <cstdint>

#include "core/prefs/SettingsValues.h"

// Groups of the player's settings. The initial values are those for a new player.
namespace core {

struct GraphicsQualitySettings {
  ENGINE_RECORD(GraphicsQualitySettings)

  enum class RenderScaleMode : int32_t { Optimal, Native, Low, Custom };
  friend void Describe(engine::TypeBuilder<RenderScaleMode>& t);
  enum class FrameRateMode : int32_t { Low, Normal, High, Ultra };
  friend void Describe(engine::TypeBuilder<FrameRateMode>& t);
  enum class WindowMode : int32_t { ExclusiveFullScreen, FullScreenWindow, MaximizedWindow, Windowed };
  friend void Describe(engine::TypeBuilder<WindowMode>& t);

  // The braces set just the chosen value; the localized name stays empty here.
  SettingsGenericValue<FrameRateMode> FrameRate{FrameRateMode::Normal};
  SettingsGenericValue<WindowMode> FullScreenMode{WindowMode::Windowed};
  SettingsGenericValue<RenderScaleMode> CurrentRenderScaleMode{RenderScaleMode::Optimal};
  // The arguments are value, minimum, maximum and step: starts at 1, between 0.5 and 1, in steps
  // of 0.05.
  SettingsRangeValue RenderScale{1, 0.5f, 1, 0.05f};  // only used for Custom
  SettingsRangeValue ShadowDistance{50, 10, 100, 5};  // metres
};

struct SoundSettings {
  ENGINE_RECORD(SoundSettings)
  SettingsRangeValue MusicVolume{0.7f, 0, 1, 0.05f};
  SettingsRangeValue SoundsVolume{1, 0, 1, 0.05f};
};

struct GameplaySettings {
  ENGINE_RECORD(GameplaySettings)
  SettingsBoolValue DisplayDebugInfo;
  SettingsBoolValue AutoShoot;
  SettingsBoolValue AutoShootLimitRangeInHipFire;
  SettingsBoolValue AimOnRightFireButton;
  SettingsBoolValue SprintStopsAiming{true};
  SettingsBoolValue AimAssist{true};
};

}  // namespace core
