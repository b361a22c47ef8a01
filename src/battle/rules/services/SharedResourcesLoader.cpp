/*
 * Loads templates by key, and the projectile resources on first request, and keeps both for later
 * callers until Dispose. Both loads are coroutines that go on using this object's members after
 * they resume.
 */
#include "battle/rules/services/SharedResourcesLoader.h"

#include "battle/rules/projectiles/ProjectilesResources.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/base/Error.h"

namespace battle {

SharedResourcesLoader::SharedResourcesLoader(core::ILoadableRepositoryManager& loadableRepositoryManager)
    : _loadableRepositoryManager(loadableRepositoryManager) {}
SharedResourcesLoader::~SharedResourcesLoader() {
  // Called in the destructor's body, while the members that the coroutines use still exist.
  EndTasks();
}

void SharedResourcesLoader::Dispose() {
  _projectilesResources.reset();
  _operationHandles.Clear();
}

engine::Task<engine::AssetRef<engine::Template>> SharedResourcesLoader::GetOrLoad(std::string key) {
  if (const auto* known = _operationHandles.Find(key)) co_return known->Result();
  auto handle = engine::Load<engine::Template>(key);
  co_await handle.Finished();
  // Throws before the handle is stored, so a failed key isn't remembered and a later call loads it
  // again.
  if (!handle.IsSucceeded()) throw engine::Error("Failed to load " + key);
  // Read first, because the next line moves the handle away.
  engine::AssetRef<engine::Template> loaded = handle.Result();
  _operationHandles.Set(std::move(key), std::move(handle));
  co_return loaded;
}

engine::Task<ProjectilesResources*> SharedResourcesLoader::GetProjectilesResources() {
  if (!_projectilesResources) {
    _projectilesResources =
        std::make_unique<ProjectilesResources>(*_loadableRepositoryManager.GetRepository<IProjectileDataRepository>());
    co_await _projectilesResources->LoadAsync();
  }
  co_return _projectilesResources.get();
}

}  // namespace battle
