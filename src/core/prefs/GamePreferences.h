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

  // Loads the file; missing values keep their defaults. Without a file, writes one with the defaults. False, with a log
  // entry, for an unreadable file: `loadedPreferences` then has the defaults and all readable values.
  static bool Load(const GamePreferences& defaultPreferences, GamePreferences& loadedPreferences);
  // False, with an error in the log, when the file can't be written.
  static bool Save(const GamePreferences& preferences);

  // The functions that apply the settings.
  struct Appliers {
    std::function<void(const GamePreferences&)> Graphics;
    std::function<void(const GamePreferences&)> Sound;
    std::function<void(bool visible)> DebugOverlay;
    std::function<void(const core::LayoutSettings&)> HudLayout;  // empty outside of raids
  };
  // For a player without a HUD layout, applies the default preset, if there is any. It isn't stored, so that the player
  // also gets a later version's preset.
  void Apply(const Appliers& appliers, const ILayoutPresetRepository* layoutPresetRepository) const;
  // The same without the settings for graphics and sound.
  void ApplyGameplaySettings(const Appliers& appliers, const ILayoutPresetRepository* layoutPresetRepository) const;
};

}  // namespace core
