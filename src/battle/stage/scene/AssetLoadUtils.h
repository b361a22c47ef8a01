#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/assets/Asset.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Task.h"

namespace engine {
class TaskOwner;
}

namespace battle::AssetLoadUtils {

// Makes an instance of the template at that address and passes it to the callback, whose owner then owns it. Fails when
// the template can't be loaded. The callback isn't called if `owner` ends, or the task is stopped, before that.
engine::Task<> InstantiateWithCallback(engine::TaskOwner& owner, std::string path,
                                       std::function<void(engine::SceneObject&)> callback,
                                       engine::Ref<engine::SceneObject> parent = {});

// Loads an asset for the callback, like InstantiateWithCallback. It stays loaded while a copy of the reference exists.
engine::Task<> LoadAssetWithCallback(engine::TaskOwner& owner, std::string path, const engine::TypeInfo& type,
                                     std::function<void(const engine::AnyAssetRef&)> callback);
template <class T>
engine::Task<> LoadAssetWithCallback(engine::TaskOwner& owner, std::string path,
                                     std::function<void(engine::AssetRef<T>)> callback) {
  return LoadAssetWithCallback(
      owner, std::move(path), T::StaticType(),
      [callback = std::move(callback)](const engine::AnyAssetRef& asset) { callback(engine::AssetRef<T>(asset)); });
}

// Destroys an instance and clears the reference. Does nothing for an empty reference. Also destroys instances that were
// made in another way, with an error in the log.
void ReleaseInstance(engine::Ref<engine::SceneObject>& instance);
// Destroys the object of the component.
template <class T>
void ReleaseInstance(engine::Ref<T>& instanceComponent) {
  const T* component = instanceComponent.Get();
  engine::Ref<engine::SceneObject> object = component ? &component->Object() : nullptr;
  AssetLoadUtils::ReleaseInstance(object);
  instanceComponent = {};
}

}  // namespace battle::AssetLoadUtils
