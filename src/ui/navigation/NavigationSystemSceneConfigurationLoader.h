#pragma once

#include "engine/assets/AssetService.h"
#include "engine/hudnav/NavigationMap.h"
#include "engine/tasks/Task.h"

namespace battle {
class SceneManager;
}
namespace meta {
class IMapSettingsDataRepository;
}

namespace ui {

// Loads what the navigation HUD needs to know about the current scene, and keeps it loaded.
class NavigationSystemSceneConfigurationLoader final : public engine::TaskOwner {
 public:
  NavigationSystemSceneConfigurationLoader(const meta::IMapSettingsDataRepository& mapSettingsDataRepository,
                                           const battle::SceneManager& sceneManager)
      : _mapSettingsDataRepository(mapSettingsDataRepository), _sceneManager(sceneManager) {}
  ~NavigationSystemSceneConfigurationLoader() { EndTasks(); }

  // Call it once. Does nothing for maps without a configuration; fails when it can't be loaded.
  engine::Task<> LoadResourcesAsync();
  // Empty before the end of the loading, and without a configuration.
  engine::AssetRef<engine::NavigationSceneConfiguration> SceneConfiguration() const {
    return _operationHandle.Result();
  }

 private:
  const meta::IMapSettingsDataRepository& _mapSettingsDataRepository;
  const battle::SceneManager& _sceneManager;
  engine::AssetHandle<engine::NavigationSceneConfiguration> _operationHandle;
};

}  // namespace ui
