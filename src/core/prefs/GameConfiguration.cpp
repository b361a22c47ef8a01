#include "core/prefs/GameConfiguration.h"

#include "core/config/ConfigVarManager.h"
#include "engine/serial/Json.h"
#include "engine/types/TypeBuilder.h"

namespace core {

namespace {

ConfigVar* _isDemo;

}

void GameConfiguration::Describe(engine::TypeBuilder<GameConfiguration>& t) {
  t.Base<engine::Asset>();
  t.Field("SceneDescriptionsContainerPath", &GameConfiguration::_sceneDescriptionsContainerPath);
  t.Field("DefaultPreferences", &GameConfiguration::_defaultPreferences);
}

void GameConfiguration::RegisterConfigVars(ConfigVarManager& vars) {
  vars.RegisterConfigVar(_isDemo, {"game.is_demo", "false", "Run the game in demo mode"});
}

bool GameConfiguration::IsDemo() {
  return _isDemo->BoolValue();
}

void GameConfiguration::Read(engine::AssetFile& file) {
  engine::MergeJson(file.Text(), *this, engine::JsonOptions::Plain());
}

}  // namespace core
