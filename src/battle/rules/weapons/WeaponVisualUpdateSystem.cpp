/*
 * Copies the grip mode from each weapon's interpolated state to the WeaponVisual on its companion
 * model. Data flows one way, from the simulation to the scene.
 */
#include "battle/rules/weapons/WeaponVisualUpdateSystem.h"

#include "battle/rules/state/WeaponState.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/WeaponVisual.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void WeaponVisualUpdateSystem::Describe(engine::TypeBuilder<WeaponVisualUpdateSystem>& t) {
  t.Base<engine::System>();
}
void WeaponVisualUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup");
}

void WeaponVisualUpdateSystem::OnCreate() {
  _weapons = NewQuery().All<WeaponInterpolatedState, Weapon, HybridCompanionLink>();
}

void WeaponVisualUpdateSystem::OnUpdate() {
  const engine::World& world = GetWorld();
  Each(_weapons, [&](engine::Entity weapon) {
    const engine::SceneObject* model = FindCompanion(world, weapon);
    // A weapon without a companion, or with a model that has no WeaponVisual, is passed over.
    // Nothing is remembered between updates, so it is simply tried again at the next one.
    if (auto* visual = model ? model->Find<WeaponVisual>() : nullptr)
      visual->SetGripMode(world.Get<WeaponInterpolatedState>(weapon)->GripMode);
  });
}

}  // namespace battle
