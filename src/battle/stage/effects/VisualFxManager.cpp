/*
 * Keeps a list of running effects and lends them instances from an ObjectsPool. A template must go
 * through Prepare before Spawn accepts it; the handle from Spawn then leads FindInstance and
 * Destroy to the effect. Templates with nearest drawing may have more effects than instances:
 * those spawned when no instance is free are listed without one, and SparseTick moves instances
 * from far effects to near ones. An instance that returns to the pool takes its effect off the
 * list.
 */
#include "battle/stage/effects/VisualFxManager.h"

#include <algorithm>

#include "battle/stage/scene/ObjectsPool.h"
#include "core/config/ConfigVarManager.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::SceneObject;

namespace {

const engine::Logger kLog = engine::Logger::Get("VisualFxManager");

core::ConfigVar* _updateRate;

bool IsNearestDrawn(const SceneObject& effectTemplate) {
  const auto* configuration = effectTemplate.Find<VisualFxObjectConfiguration>();
  return configuration && configuration->EnableDrawNearest();
}

}  // namespace

void VisualFxObjectConfiguration::Describe(engine::TypeBuilder<VisualFxObjectConfiguration>& t) {
  t.Base<Component>();
  t.Field("_enableDrawNearest", &VisualFxObjectConfiguration::_enableDrawNearest);
  t.Field("_priorityForObjectsInFront", &VisualFxObjectConfiguration::_priorityForObjectsInFront);
  t.Field("_backAngleStart", &VisualFxObjectConfiguration::_backAngleStart);
}

// With _priorityForObjectsInFront and a _backAngleStart of 90, an effect 5 units straight behind
// the target sorts as 25 and comes after one at 20 in front.
float VisualFxObjectConfiguration::GetSortingDistance(const engine::Pose& target, engine::Vec3 position) const {
  const engine::Vec3 way = position - target.position;
  const float distance = Length(way);
  const bool isBehind = _priorityForObjectsInFront && Angle(ForwardOf(target.rotation), way) > _backAngleStart;
  return isBehind ? distance * distance : distance;
}

void VisualFxManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_updateRate, {"graphics.visual_fx_manager.update_rate", "10", "Updates per second"});
}

VisualFxManager::VisualFxManager(ObjectsPool& objectsPool) : _objectsPool(objectsPool) {
  // Forgets effects that have ended by themselves.
  _objectReturnedToPool =
      _objectsPool.ObjectReturnedToPoolEvent.Subscribe([this](const SceneObject&, SceneObject& object) {
        // Effects without an instance hold null here and so stay in the list, waiting for one.
        std::erase_if(_activeFxs, [&](const ActiveFx& fx) { return fx.Instance.Get() == &object; });
      });
}

// The subscription ends before the instances go, because its handler would erase from _activeFxs
// while the loop walks it.
VisualFxManager::~VisualFxManager() {
  EndTasks();
  _objectReturnedToPool.End();
  for (const ActiveFx& fx : _activeFxs)
    if (fx.Instance) ObjectsPool::DestroyObject(*fx.Instance);
}

void VisualFxManager::Prepare(const SceneObject& effectTemplate, std::optional<uint32_t> count) {
  if (!std::ranges::count(_registeredTemplates, &effectTemplate)) _registeredTemplates.push_back(&effectTemplate);
  if (count) return _objectsPool.Prepare(effectTemplate, *count);
  _objectsPool.Prepare(effectTemplate);
}

engine::Task<bool> VisualFxManager::Prepare(std::string assetAddress, std::optional<uint32_t> count) {
  engine::AssetHandle<engine::Template>& asset = _assetHandles[assetAddress];  // valid while others are added
  // A new address starts with an empty handle and begins to load; a second call meanwhile waits
  // for the same load.
  if (!asset) asset = engine::Load<engine::Template>(assetAddress);
  co_await asset.Finished();
  if (asset.IsSucceeded()) {
    Prepare(asset.Result()->Root(), count);
  } else {
    kLog.Error("Can't load an effect (Address={Address})", assetAddress);
  }
  co_return asset.IsSucceeded();
}

const SceneObject* VisualFxManager::FindTemplate(const std::string& assetAddress) const {
  const auto asset = _assetHandles.find(assetAddress);
  return asset != _assetHandles.end() && asset->second.IsSucceeded() ? &asset->second.Result()->Root() : nullptr;
}

core::Handle VisualFxManager::Spawn(const SceneObject& effectTemplate, const engine::Pose& pose) {
  return Spawn(effectTemplate, nullptr, pose);
}
core::Handle VisualFxManager::Spawn(const SceneObject& effectTemplate, SceneObject& parent,
                                    const engine::Pose& localPose) {
  return Spawn(effectTemplate, &parent, localPose);
}

// An effect with nearest drawing and no free instance still gets a handle; FindInstance returns
// null for it until DrawNearest gives it an instance. When the pool is asked but returns no
// instance, nothing is listed and the handle is null.
core::Handle VisualFxManager::Spawn(const SceneObject& effectTemplate, SceneObject* parent, const engine::Pose& pose) {
  if (!std::ranges::count(_registeredTemplates, &effectTemplate)) {
    kLog.Error("Can't find template {Template}. Call Prepare first", effectTemplate.Name());
    return core::Handle::Null;
  }
  ActiveFx fx{.Template = &effectTemplate, .Parent = parent, .Pose = pose};
  if (!IsNearestDrawn(effectTemplate) || _objectsPool.GetFreeInstancesCount(effectTemplate) > 0) {
    SceneObject* instance =
        _objectsPool.Spawn(effectTemplate, parent ? parent->GetTransform().WorldPose() * pose : pose);
    if (!instance) return core::Handle::Null;
    // The pool may have reused the instance of the oldest effect, which ends by that.
    std::erase_if(_activeFxs, [&](const ActiveFx& other) { return other.Instance.Get() == instance; });
    fx.Place(*instance);
  }
  // Numbers only grow and new effects go to the end, which keeps _activeFxs sorted by handle.
  fx.Handle = {++_activeFxIndex, 0};
  _activeFxs.push_back(fx);
  return fx.Handle;
}

// The entry goes before the instance does, so a return of the instance to the pool no longer finds
// it. An unknown handle changes nothing.
void VisualFxManager::Destroy(core::Handle handle) {
  SceneObject* instance = FindInstance(handle);
  std::erase_if(_activeFxs, [&](const ActiveFx& fx) { return fx.Handle == handle; });
  if (instance) ObjectsPool::DestroyObject(*instance);
}

SceneObject* VisualFxManager::FindInstance(core::Handle handle) const {
  const auto fx = std::ranges::find(_activeFxs, handle, &ActiveFx::Handle);
  return fx == _activeFxs.end() ? nullptr : fx->Instance.Get();
}

// --- Choosing the nearest effects when instances are short

engine::Vec3 VisualFxManager::ActiveFx::GetPosition() const {
  const SceneObject* parent = Parent.Get();
  return parent ? parent->Position() + Pose.position : Pose.position;
}

void VisualFxManager::ActiveFx::Place(SceneObject& instance) {
  instance.SetParent(Parent.Get(), false);
  instance.GetTransform().SetLocalPose(Pose.position, Pose.rotation);
  Instance = &instance;
}

int32_t VisualFxManager::GetUpdateFrequencyPerSecond() const {
  return _updateRate->IntValue();
}

void VisualFxManager::SparseTick(float) {
  engine::Pose target;
  if (!_targetPositionProvider || !_targetPositionProvider->TryRetrievePosition(target.position) ||
      !_targetPositionProvider->TryRetrieveRotation(target.rotation))
    return;
  for (const SceneObject* effectTemplate : _registeredTemplates)
    if (IsNearestDrawn(*effectTemplate)) DrawNearest(*effectTemplate, target);
}

void VisualFxManager::DrawNearest(const SceneObject& effectTemplate, const engine::Pose& target) {
  const uint32_t poolSize = _objectsPool.GetPoolSize(effectTemplate);
  _sortingList.clear();
  // The pointers in _sortingList stay valid because _activeFxs neither grows nor shrinks before
  // they are last used.
  for (ActiveFx& fx : _activeFxs) {
    if (fx.Template != &effectTemplate) continue;
    fx.SortingDistance =
        effectTemplate.Find<VisualFxObjectConfiguration>()->GetSortingDistance(target, fx.GetPosition());
    _sortingList.push_back(&fx);
  }
  if (poolSize < 2 || _sortingList.size() <= poolSize) return;
  std::ranges::sort(_sortingList, {}, &ActiveFx::SortingDistance);
  // Two cursors move toward each other: nearest looks for effects without an instance, farthest
  // for the last one that has one. With a pool of 2 and effects A, B and C sorted by distance,
  // where B and C have the instances, A takes C's and B keeps its own. farthest never starts over,
  // since the effects it has passed have no instance left.
  size_t farthest = _sortingList.size();
  for (size_t nearest = 0; nearest < poolSize; ++nearest) {
    if (_sortingList[nearest]->Instance) continue;
    do {
      if (--farthest <= nearest) return;
    } while (!_sortingList[farthest]->Instance);
    // Clears the farther effect's reference in the same step, so that the two effects don't share
    // the instance.
    _sortingList[nearest]->Place(*std::exchange(_sortingList[farthest]->Instance, nullptr).Get());
  }
}

}  // namespace battle
