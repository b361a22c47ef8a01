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

// Keeps resources that several states of a client need, until the client ends. So the change from the shelter to a raid
// and back loads them only once.
class SharedResourcesLoader final : public engine::IDisposable, public engine::TaskOwner {
 public:
  explicit SharedResourcesLoader(core::ILoadableRepositoryManager& loadableRepositoryManager);
  ~SharedResourcesLoader() override;

  // The template at that address, for making copies. Fails when it can't be loaded; the next call tries again.
  engine::Task<engine::AssetRef<engine::Template>> GetOrLoad(std::string key);
  // The loader keeps the resources. A call while another call loads them returns before all are loaded.
  engine::Task<ProjectilesResources*> GetProjectilesResources();
  void Dispose() override;

 private:
  core::ILoadableRepositoryManager& _loadableRepositoryManager;
  engine::OrderedMap<std::string, engine::AssetHandle<engine::Template>> _operationHandles;
  std::unique_ptr<ProjectilesResources> _projectilesResources;  // null until the first request
};

}  // namespace battle
