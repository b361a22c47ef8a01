#pragma once

#include <functional>
#include <string>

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
