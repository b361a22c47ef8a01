#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/prefs/InputSettings.h"
#include "core/prefs/LayoutSettings.h"
#include "engine/base/OrderedMap.h"
#include "engine/types/AnyValue.h"

namespace core {

// Settings whose class isn't there yet, as the file has them. To give a block its class, make it the type of the member
// below: nothing else changes.
using UntypedSettings = engine::OrderedMap<std::string, engine::AnyValue>;

// The player's settings: "preferences.json".
struct GamePreferences {
  ENGINE_RECORD(GamePreferences)
  static constexpr std::string_view kDefaultFileName = "preferences.json";

  core::InputSettings InputSettings;
  UntypedSettings GraphicsQualitySettings;
  UntypedSettings GameplaySettings;
  UntypedSettings SoundSettings;
  UntypedSettings LanguageSettings;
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
