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

// Makes an instance of the template at that address and hands it to the callback, who owns it from then on. Fails when
// it can't be had. When the owner ends, or the task is stopped, before it is ready, the callback never hears of it.
engine::Task<> InstantiateWithCallback(engine::TaskOwner& owner, std::string path,
                                       std::function<void(engine::SceneObject&)> callback,
                                       engine::Ref<engine::SceneObject> parent = {});

// The same for an asset. It stays loaded as long as somebody holds the reference that the callback gets.
engine::Task<> LoadAssetWithCallback(engine::TaskOwner& owner, std::string path, const engine::TypeInfo& type,
                                     std::function<void(const engine::AnyAssetRef&)> callback);
template <class T>
engine::Task<> LoadAssetWithCallback(engine::TaskOwner& owner, std::string path,
                                     std::function<void(engine::AssetRef<T>)> callback) {
  return LoadAssetWithCallback(
      owner, std::move(path), T::StaticType(),
      [callback = std::move(callback)](const engine::AnyAssetRef& asset) { callback(engine::AssetRef<T>(asset)); });
}

// Ends an instance and clears the reference; nothing for an empty one. One that was made in another way ends, too, but
// is an error in the log.
void ReleaseInstance(engine::Ref<engine::SceneObject>& instance);
// The object that carries the component.
template <class T>
void ReleaseInstance(engine::Ref<T>& instanceComponent) {
  const T* component = instanceComponent.Get();
  engine::Ref<engine::SceneObject> object = component ? &component->Object() : nullptr;
  AssetLoadUtils::ReleaseInstance(object);
  instanceComponent = {};
}

}  // namespace battle::AssetLoadUtils
