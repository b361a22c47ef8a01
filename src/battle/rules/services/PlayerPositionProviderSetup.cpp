/*
 * Points the managers for area visibility, visual effects, environment and culling at their
 * targets when the player spawns, and clears these targets on despawn. A config variable chooses
 * between camera and character for two of them, so it must be registered before a spawn that finds
 * a main camera.
 */
#include "battle/rules/services/PlayerPositionProviderSetup.h"

#include "battle/rules/environment/EnvironmentalConditionsManager.h"
#include "battle/stage/culling/AreaVisibilityManager.h"
#include "battle/stage/culling/ScriptableCullingManager.h"
#include "battle/stage/effects/IVisualFxManager.h"
#include "core/config/ConfigVarManager.h"
#include "engine/render/Camera.h"

namespace battle {

static core::ConfigVar* _usePlayerPosition;

void PlayerPositionProviderSetup::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_usePlayerPosition,
                         {"game.area_visibility_use_player_position", "false", "Enable area visibility"});
}

void PlayerPositionProviderSetup::OnPlayerSpawned(engine::Entity playerEntity, const engine::World& world) {
  engine::Camera* camera = engine::Camera::Main();
  const auto character = std::make_shared<EntitiesPositionProvider>(playerEntity, world);
  PositionProviderPtr target = character;
  // Without a main camera the character is the target, and the variable isn't read. Its default is
  // false, so area visibility and visual effects follow the camera; the environment's effects
  // follow the character either way.
  if (camera && !_usePlayerPosition->BoolValue())
    target = std::make_shared<SceneObjectPositionProvider>(camera->Object());
  _areaVisibilityManager.SetTarget(target);
  _visualFxManager.SetTarget(target);
  _environmentalConditionsManager.SetTargetForAttachableVisualEffects(character);
  _scriptableCullingManager.SetTargetCamera(camera);
}

void PlayerPositionProviderSetup::OnPlayerDespawned() {
  _areaVisibilityManager.SetTarget({});
  _visualFxManager.SetTarget({});
  _scriptableCullingManager.SetTargetCamera(nullptr);
  _environmentalConditionsManager.SetTargetForAttachableVisualEffects({});
}

}  // namespace battle
