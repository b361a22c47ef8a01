#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/client/settings/ISettings.h"
#include "engine/scene/TemplateReader.h"

namespace battle {

class SettingsManager;

enum class SceneType : int32_t { Generic, Logo, Lobby, Shelter, Map, Loading, CoreTutorial };
void Describe(engine::TypeBuilder<SceneType>& t);

// Describes a scene of the game, with the additional scenes that are loaded together with it.
struct SceneDescription {
  ENGINE_RECORD(SceneDescription)

  enum class LoadingMode : int32_t { Single, Additive };
  friend void Describe(engine::TypeBuilder<LoadingMode>& t);

  // Only InBuild works: the scenes that come with the program.
  enum class LoadingSourceType : int32_t { ByAddress, InBuild };
  friend void Describe(engine::TypeBuilder<LoadingSourceType>& t);

  struct SceneLoadingData {
    ENGINE_RECORD(SceneLoadingData)
    std::string Name;  // "Scenes/Harbour.scene"
    SceneDescription::LoadingSourceType LoadingSourceType = SceneDescription::LoadingSourceType::InBuild;
    SceneDescription::LoadingMode LoadingMode = SceneDescription::LoadingMode::Single;
    bool IsServerOnly = false;
  };

  int32_t Id = 0;
  std::string Name;  // the name by which the game's code loads the scene
  SceneType Type = SceneType::Generic;
  SceneLoadingData MainScene;
  std::vector<SceneLoadingData> AdditionalScenes;  // always additive
  std::vector<std::shared_ptr<const ISettings>> SettingOverrides;

  bool HasAdditionalScenes() const { return !AdditionalScenes.empty(); }

  // Register the setting overrides at the settings manager of a client. Unregister them before the client ends.
  void RegisterValidSettingOverrides(SettingsManager& settingsManager) const;
  void UnregisterValidSettingOverrides(SettingsManager& settingsManager) const;
};

// All scene descriptions, edited with the content. Each search returns the first match, or null.
class SceneDescriptionsContainer final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(SceneDescriptionsContainer)

  const SceneDescription* Find(int32_t id) const;
  const SceneDescription* Find(std::string_view sceneName) const;
  const SceneDescription* FindFirstOf(SceneType type) const;
  const SceneDescription* FindMainScene(std::string_view additionalScenePath) const;
  std::vector<std::string> GetMapNames() const;

 private:
  void OnFieldsSet() override;

  std::vector<SceneDescription> _descriptions;
};

}  // namespace battle
