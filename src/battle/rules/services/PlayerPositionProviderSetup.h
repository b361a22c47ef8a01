/*
 * Holds references to four managers and switches their targets as the player's character comes and
 * goes. The spawn call sets the targets and the despawn call empties them. Nothing about the
 * player is stored here, so the managers hold whatever outlasts a call.
 */
#pragma once

#include "engine/entity/Entity.h"

namespace core {
class ConfigVarManager;
}

namespace engine {
class World;
}

namespace battle {

class AreaVisibilityManager;
class EnvironmentalConditionsManager;
class IVisualFxManager;
class ScriptableCullingManager;

// Provides the player's position to the subsystems that show a raid.
class PlayerPositionProviderSetup {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Takes no ownership: the four managers must outlive this object, since both calls below use the
  // stored references.
  PlayerPositionProviderSetup(AreaVisibilityManager& areaVisibilityManager,
                              ScriptableCullingManager& scriptableCullingManager, IVisualFxManager& visualFxManager,
                              EnvironmentalConditionsManager& environmentalConditionsManager)
      : _areaVisibilityManager(areaVisibilityManager),
        _scriptableCullingManager(scriptableCullingManager),
        _visualFxManager(visualFxManager),
        _environmentalConditionsManager(environmentalConditionsManager) {}

  void OnPlayerSpawned(engine::Entity playerEntity, const engine::World& world);
  void OnPlayerDespawned();

 private:
  AreaVisibilityManager& _areaVisibilityManager;
  ScriptableCullingManager& _scriptableCullingManager;
  IVisualFxManager& _visualFxManager;
  EnvironmentalConditionsManager& _environmentalConditionsManager;
};

}  // namespace battle
