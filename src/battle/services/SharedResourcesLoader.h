#pragma once

#include <string>

#include "engine/assets/AssetService.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"

namespace battle {

// Keeps what several states of a client need loaded until the client ends, so that the way from the shelter to a raid
// and back loads it only once.
class SharedResourcesLoader final : public engine::IDisposable, public engine::TaskOwner {
 public:
  ~SharedResourcesLoader() override { EndTasks(); }

  // The template at that address, for copies. Fails when it can't be loaded; the next request tries again.
  engine::Task<engine::AssetRef<engine::Template>> GetOrLoad(std::string key);
  void Dispose() override { _operationHandles.Clear(); }

 private:
  engine::OrderedMap<std::string, engine::AssetHandle<engine::Template>> _operationHandles;
};

}  // namespace battle
