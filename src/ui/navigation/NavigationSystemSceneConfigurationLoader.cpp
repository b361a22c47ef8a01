/*
 * Finds the current scene's navigation configuration through the map settings and keeps its asset
 * handle in a member, from which SceneConfiguration takes the result.
 */
#include "ui/navigation/NavigationSystemSceneConfigurationLoader.h"

#include "battle/client/loading/SceneManager.h"
#include "engine/base/Error.h"
#include "meta/maps/MapSettingsData.h"

namespace ui {

engine::Task<> NavigationSystemSceneConfigurationLoader::LoadResourcesAsync() {
  if (_operationHandle) throw engine::InvalidOperation("Double resource loading");
  const battle::Scene* scene = _sceneManager.CurrentScene();
  const meta::MapSettingsData* map = scene ? _mapSettingsDataRepository.TryGetData(scene->Id) : nullptr;
  // A scene without settings, or settings without an address, is no error: the handle stays empty.
  if (!map || map->NavigationSystemConfiguration.empty()) co_return;
  const std::string& address = map->NavigationSystemConfiguration;
  _operationHandle = engine::Load<engine::NavigationSceneConfiguration>(address);
  co_await _operationHandle.Finished();
  if (!_operationHandle.IsSucceeded()) throw engine::Error("Failed to load " + address);
}

}  // namespace ui
