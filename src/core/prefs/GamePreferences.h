#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/prefs/InputSettings.h"
#include "core/prefs/LanguageSettings.h"
#include "core/prefs/LayoutSettings.h"
#include "core/prefs/PlayerSettings.h"

namespace core {

// The player's settings: "preferences.json".
struct GamePreferences {
  ENGINE_RECORD(GamePreferences)
  static constexpr std::string_view kDefaultFileName = "preferences.json";

  core::InputSettings InputSettings;
  core::GraphicsQualitySettings GraphicsQualitySettings;
  core::GameplaySettings GameplaySettings;
  core::SoundSettings SoundSettings;
  core::LanguageSettings LanguageSettings;
  core::LayoutSettings LayoutSettings;

  // What the file has, over the defaults. Without a file the defaults become one. A file that can't be read is logged:
  // then the answer is false, and `loadedPreferences` has the defaults and what could be read.
  static bool Load(const GamePreferences& defaultPreferences, GamePreferences& loadedPreferences);
  // False, and an error in the log, when it can't be written.
  static bool Save(const GamePreferences& preferences);

  // Who puts the settings into effect.
  struct Appliers {
    std::function<void(const GamePreferences&)> Graphics;
    std::function<void(const GamePreferences&)> Sound;
    std::function<void(bool visible)> DebugOverlay;
    std::function<void(const core::LayoutSettings&)> HudLayout;  // empty without a raid screen
  };
  // A player without a layout gets the default preset, when there are presets.
  void Apply(const Appliers& appliers, const ILayoutPresetRepository* layoutPresetRepository);
  // The same without graphics and sound.
  void ApplyGameplaySettings(const Appliers& appliers, const ILayoutPresetRepository* layoutPresetRepository);
};

}  // namespace core
