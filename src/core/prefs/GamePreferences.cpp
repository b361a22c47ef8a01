#include "core/prefs/GamePreferences.h"

#include <exception>
#include <optional>

#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/serial/Json.h"
#include "engine/types/TypeBuilder.h"

namespace core {

namespace {

const engine::Logger kLog = engine::Logger::Get("GamePreferences");

}

void GamePreferences::Describe(engine::TypeBuilder<GamePreferences>& t) {
  t.Field("_inputSettings", &GamePreferences::InputSettings);
  t.Field("_graphicsQualitySettings", &GamePreferences::GraphicsQualitySettings);
  t.Field("_gameplaySettings", &GamePreferences::GameplaySettings);
  t.Field("_soundSettings", &GamePreferences::SoundSettings);
  t.Field("_languageSettings", &GamePreferences::LanguageSettings);
  t.Field("_layoutSettings", &GamePreferences::LayoutSettings);
}

bool GamePreferences::Load(const GamePreferences& defaultPreferences, GamePreferences& loadedPreferences) {
  loadedPreferences = defaultPreferences;
  bool isReadable = true;
  try {
    if (const std::optional<std::string> text = engine::ReadText(engine::PersistentFolder(), kDefaultFileName)) {
      engine::MergeJson(*text, loadedPreferences, engine::JsonOptions::Plain());
    } else {
      Save(defaultPreferences);
    }
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Failed to load user GamePreferences");
    isReadable = false;
  }
  loadedPreferences.InputSettings.CompleteFrom(defaultPreferences.InputSettings);
  return isReadable;
}

bool GamePreferences::Save(const GamePreferences& preferences) {
  const std::string text = engine::ToJson(preferences, engine::JsonOptions::Plain().Indented());
  if (engine::ReplaceFile(kDefaultFileName, text)) return true;
  kLog.Error("Failed to save user GamePreferences");
  return false;
}

void GamePreferences::Apply(const Appliers& appliers, const ILayoutPresetRepository* layoutPresetRepository) const {
  appliers.Graphics(*this);
  appliers.Sound(*this);
  ApplyGameplaySettings(appliers, layoutPresetRepository);
}

void GamePreferences::ApplyGameplaySettings(const Appliers& appliers,
                                            const ILayoutPresetRepository* layoutPresetRepository) const {
  appliers.DebugOverlay(GameplaySettings.DisplayDebugInfo.Value);
  if (!appliers.HudLayout) return;
  const core::LayoutSettings* preset = nullptr;
  if (layoutPresetRepository && !LayoutSettings.IsValid())
    preset = layoutPresetRepository->TryGetData(LayoutPresetRepository::DefaultPresetId);
  appliers.HudLayout(preset ? *preset : LayoutSettings);
}

}  // namespace core
