/*
 * Wraps asset loads in tasks that hand their result to a callback, and gives instances back. The
 * two load tasks wait until the load has ended, then either throw an error or call the callback
 * once. ReleaseInstance is the counterpart for instances.
 */
#include "battle/stage/scene/AssetLoadUtils.h"

#include "engine/assets/AssetService.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/scene/Template.h"
#include "engine/tasks/FrameWaits.h"

namespace battle::AssetLoadUtils {

namespace {

const engine::Logger kLog = engine::Logger::Get("AssetLoadUtils");

}

engine::Task<> InstantiateWithCallback(engine::TaskOwner&, std::string path,
                                       std::function<void(engine::SceneObject&)> callback,
                                       engine::Ref<engine::SceneObject> parent) {
  engine::InstanceLoad load = engine::InstantiateAsync(path, parent);
  while (!load.IsDone()) co_await engine::NextFrame();
  engine::SceneObject* instance = load.Result().object.Get();
  if (!load.Result().succeeded || !instance) throw engine::Error("Failed to load object at path: " + path);
  callback(*instance);
}

engine::Task<> LoadAssetWithCallback(engine::TaskOwner&, std::string path, const engine::TypeInfo& type,
                                     std::function<void(const engine::AnyAssetRef&)> callback) {
  // This handle lives until the callback returns, so the asset is there during the call even if
  // the callback keeps no copy.
  engine::AnyAssetHandle load = engine::AssetService::Current().Load(path, type);
  co_await load.Finished();
  if (!load.IsSucceeded()) throw engine::Error("Failed to load " + path);
  callback(load.AnyResult());
}

void ReleaseInstance(engine::Ref<engine::SceneObject>& instance) {
  // A reference whose object is gone already is only cleared. When engine::ReleaseInstance returns
  // false, the object is destroyed directly instead.
  if (engine::SceneObject* object = instance.Get(); object && !engine::ReleaseInstance(instance)) {
    kLog.Error("{Object} is no instance of the asset service", object->Path());
    engine::Destroy(object);
  }
  instance = {};
}

}  // namespace battle::AssetLoadUtils
