/*
 * Loads effect templates by address and shows each effect as an instance of its template. Prepare
 * has to succeed before Spawn can show anything, as Spawn only looks the address up and never
 * loads. The handle that Spawn returns leads Destroy and FindInstance to the instance.
 */
#include "battle/effects/VisualFxManager.h"

#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"

namespace battle {

static const engine::Logger _logger = engine::Logger::Get("VisualFxManager");

VisualFxManager::~VisualFxManager() {
  EndTasks();
  for (const auto& [handle, instance] : _activeFxs) engine::Destroy(instance.Get());
}

engine::Task<bool> VisualFxManager::Prepare(std::string assetAddress) {
  engine::AssetHandle<engine::Template>& asset = _assetHandles[assetAddress];  // stays in place
  // Calls for one address share this entry, so a later one waits for the load that the first
  // began.
  if (!asset) asset = engine::Load<engine::Template>(assetAddress);
  co_await asset.Finished();
  if (!asset.IsSucceeded()) _logger.Error("Can't load an effect (Address={Address})", assetAddress);
  co_return asset.IsSucceeded();
}

core::Handle VisualFxManager::Spawn(const std::string& assetAddress, engine::Vec3 position,
                                    const engine::Quat& rotation) {
  const auto asset = _assetHandles.find(assetAddress);
  if (asset == _assetHandles.end() || !asset->second.IsSucceeded()) return core::Handle::Null;
  engine::SceneObject* instance =
      engine::Instantiate(*asset->second.Result(), nullptr, engine::Place(engine::Pose{position, rotation}));
  if (!instance) return core::Handle::Null;
  const core::Handle handle{++_activeFxIndex, 0};
  _activeFxs.emplace(handle, instance);
  return handle;
}

void VisualFxManager::Destroy(core::Handle handle) {
  // Looked up before the erase, after which the handle leads nowhere.
  engine::Destroy(FindInstance(handle));
  _activeFxs.erase(handle);
}

engine::SceneObject* VisualFxManager::FindInstance(core::Handle handle) const {
  const auto found = _activeFxs.find(handle);
  return found == _activeFxs.end() ? nullptr : found->second.Get();
}

}  // namespace battle
