#pragma once

#include <unordered_map>
#include <vector>

#include "battle/stage/effects/IVisualFxManager.h"
#include "core/time/SparseUpdateManager.h"
#include "engine/assets/AssetService.h"
#include "engine/base/Event.h"
#include "engine/scene/Template.h"
#include "engine/tasks/TaskOwner.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

class ObjectsPool;

// On the template of an effect that may be spawned more often than its pool has instances: only the nearest are shown.
class VisualFxObjectConfiguration final : public engine::Component {
 public:
  ENGINE_TYPE(VisualFxObjectConfiguration)

  bool EnableDrawNearest() const { return _enableDrawNearest; }
  // The distance by which effects are sorted. Squared for effects behind the target, if effects in front are preferred.
  float GetSortingDistance(const engine::Pose& target, engine::Vec3 position) const;

 private:
  bool _enableDrawNearest = false;
  bool _priorityForObjectsInFront = false;
  float _backAngleStart = 90;  // degrees from the target's view, where "behind" begins
};

// Shows effects with instances from a pool.
class VisualFxManager final : public IVisualFxManager, public core::ISparseTickable, public engine::TaskOwner {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit VisualFxManager(ObjectsPool& objectsPool);
  ~VisualFxManager() override;

  void SetTarget(PositionProviderPtr target) override { _targetPositionProvider = std::move(target); }
  using IVisualFxManager::Spawn;  // the overloads for asset addresses
  void Prepare(const engine::SceneObject& effectTemplate, std::optional<uint32_t> count) override;
  engine::Task<bool> Prepare(std::string assetAddress, std::optional<uint32_t> count) override;
  bool IsAssetPrepared(const std::string& assetAddress) const override { return _assetHandles.contains(assetAddress); }
  core::Handle Spawn(const engine::SceneObject& effectTemplate, const engine::Pose& pose) override;
  core::Handle Spawn(const engine::SceneObject& effectTemplate, engine::SceneObject& parent,
                     const engine::Pose& localPose) override;
  void Destroy(core::Handle handle) override;
  engine::SceneObject* FindInstance(core::Handle handle) const override;

  int32_t GetUpdateFrequencyPerSecond() const override;
  // Gives the instances to the nearest effects.
  void SparseTick(float deltaTime) override;

 private:
  struct ActiveFx {
    engine::Vec3 GetPosition() const;
    void Place(engine::SceneObject& instance);  // shows the instance at the effect's pose

    core::Handle Handle;
    const engine::SceneObject* Template;
    engine::Ref<engine::SceneObject> Parent;  // null: Pose is in world space
    engine::Pose Pose;
    engine::Ref<engine::SceneObject> Instance;  // null while nearer effects use all instances
    float SortingDistance = 0;
  };

  const engine::SceneObject* FindTemplate(const std::string& assetAddress) const override;
  core::Handle Spawn(const engine::SceneObject& effectTemplate, engine::SceneObject* parent, const engine::Pose& pose);
  void DrawNearest(const engine::SceneObject& effectTemplate, const engine::Pose& target);

  ObjectsPool& _objectsPool;
  std::vector<const engine::SceneObject*> _registeredTemplates;  // in the order of their preparation
  std::unordered_map<std::string, engine::AssetHandle<engine::Template>> _assetHandles;
  std::vector<ActiveFx> _activeFxs;  // sorted by handle
  int32_t _activeFxIndex = 0;
  PositionProviderPtr _targetPositionProvider;
  std::vector<ActiveFx*> _sortingList;  // only used within DrawNearest
  engine::Subscription _objectReturnedToPool;
};

}  // namespace battle
