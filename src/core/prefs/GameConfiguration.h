#pragma once

#include <string>

#include "core/prefs/GamePreferences.h"
#include "engine/assets/Asset.h"

namespace core {

class ConfigVarManager;

// The configuration that every game loop reads first. It is edited together with the content.
class GameConfiguration final : public engine::Asset {
 public:
  ENGINE_TYPE(GameConfiguration)
  static constexpr std::string_view kAddress = "Storages/GameConfiguration.asset";

  static void RegisterConfigVars(ConfigVarManager& vars);
  // Whether the program runs in demonstration mode, with an account of its own.
  static bool IsDemo();

  // The address of the asset with the list of scenes.
  const std::string& SceneDescriptionsContainerPath() const { return _sceneDescriptionsContainerPath; }
  // The settings of a new player.
  const GamePreferences& DefaultPreferences() const { return _defaultPreferences; }

 protected:
  void Read(engine::AssetFile& file) override;

 private:
  std::string _sceneDescriptionsContainerPath;
  GamePreferences _defaultPreferences;
};

}  // namespace core
