/*
 * Passes a character's movement sound multipliers on to the sound components of its figure, once
 * per attribute change. It runs after CharacterAttributesUpdateSystem and visits living characters
 * that have a companion link. AttributesChangedTick in the character's state is compared with the
 * tick remembered in AttributesAppliedTick, so unchanged characters cost only the comparison.
 */
#include "battle/rules/attributes/CharacterAttributesApplySystem.h"

#include "battle/rules/sound/CharacterMovementSfx.h"
#include "battle/rules/sound/FootstepsGenerator.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void CharacterAttributesApplySystem::Describe(engine::TypeBuilder<CharacterAttributesApplySystem>& t) {
  t.Base<engine::System>();
}
void CharacterAttributesApplySystem::Place(engine::SystemPlace& p) {
  p.In("CharacterAttributesUpdateSystemGroup").After("CharacterAttributesUpdateSystem");
}

void CharacterAttributesApplySystem::OnCreate() {
  _characters = NewQuery().All<CharacterBase, HybridCompanionLink, CharacterAttributesState>().None<IsDeadState>();
}

void CharacterAttributesApplySystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_characters, [&](engine::Entity character) {
    const auto& state = *world.Get<CharacterAttributesState>(character);
    const auto* applied = world.Get<AttributesAppliedTick>(character);
    // A character without AttributesAppliedTick counts as 0, so nothing is applied until its
    // attributes change for the first time. With 120 applied and 135 in the state, the code below
    // runs once and then stores 135.
    if (state.AttributesChangedTick == (applied ? applied->Value : 0)) return;
    const engine::SceneObject* figure = FindCompanion(world, character);
    // A figure may lack either sound component, so null is accepted here.
    const auto apply = [&](auto* sounds) {
      if (!sounds) return;
      sounds->SetSoundVolumeMultiplier(state.MovementSoundVolumeMultiplier);
      sounds->SetSoundMaxDistanceMultiplier(state.MovementSoundMaxDistanceMultiplier);
    };
    if (figure) {
      apply(figure->Find<FootstepsGenerator>());
      apply(figure->Find<CharacterMovementSfx>());
    }
    world.Add(character, AttributesAppliedTick{state.AttributesChangedTick});
  });
}

}  // namespace battle
