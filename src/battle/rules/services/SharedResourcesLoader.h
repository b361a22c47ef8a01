#pragma once

#include <memory>
#include <string>

#include "engine/assets/AssetService.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"

namespace core {
class ILoadableRepositoryManager;
}

namespace battle {

class ProjectilesResources;

// Keeps what several states of a client need loaded until the client ends, so that the way from the shelter to a raid
// and back loads it only once.
class SharedResourcesLoader final : public engine::IDisposable, public engine::TaskOwner {
 public:
  explicit SharedResourcesLoader(core::ILoadableRepositoryManager& loadableRepositoryManager);
  ~SharedResourcesLoader() override;

  // The template at that address, for copies. Fails when it can't be loaded; the next request tries again.
  engine::Task<engine::AssetRef<engine::Template>> GetOrLoad(std::string key);
  // Stays this object's. Who asks while another one waits for it gets it before all is loaded.
  engine::Task<ProjectilesResources*> GetProjectilesResources();
  void Dispose() override;

 private:
  core::ILoadableRepositoryManager& _loadableRepositoryManager;
  engine::OrderedMap<std::string, engine::AssetHandle<engine::Template>> _operationHandles;
  std::unique_ptr<ProjectilesResources> _projectilesResources;  // null until it is asked for
};

}  // namespace battle
