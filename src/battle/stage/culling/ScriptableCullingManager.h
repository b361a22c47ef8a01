#pragma once

#include <memory>

#include "battle/stage/culling/ScriptableCullingGroup.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Ref.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

class ScriptableLodGroupBehaviour;

// Adds objects that appear during a raid to culling groups, so that they save work while far away or out of sight.
class IScriptableCullingManager {
 public:
  virtual ~IScriptableCullingManager() = default;
  virtual void AddLodGroupBehaviour(ScriptableLodGroupBehaviour& lodGroupBehaviour) = 0;
  virtual void AddLodGroup(ScriptableLodGroup& lodGroup) = 0;
};

// Does nothing: for clients that draw nothing.
class NullScriptableCullingManager final : public IScriptableCullingManager {
 public:
  void AddLodGroupBehaviour(ScriptableLodGroupBehaviour&) override {}
  void AddLodGroup(ScriptableLodGroup&) override {}
};

// Owns the culling groups from the design data, and adds the map's objects to them when the raid begins.
class ScriptableCullingManager final : public IScriptableCullingManager,
                                       public engine::IStartable,
                                       public engine::ITickable {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit ScriptableCullingManager(const IScriptableCullingGroupDataRepository& scriptableCullingGroupDataRepository)
      : _scriptableCullingGroupDataRepository(scriptableCullingGroupDataRepository) {}

  void AddLodGroupBehaviour(ScriptableLodGroupBehaviour& lodGroupBehaviour) override;
  void AddLodGroup(ScriptableLodGroup& lodGroup) override;
  // Null: the current main camera of the scene.
  void SetTargetCamera(engine::Camera* camera);

  void Start() override;
  void Tick() override;

 private:
  const IScriptableCullingGroupDataRepository& _scriptableCullingGroupDataRepository;
  engine::OrderedMap<int32_t, std::unique_ptr<ScriptableCullingGroup>> _scriptableCullingGroups;
};

}  // namespace battle
