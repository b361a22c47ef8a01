/*
 * Connects characters with their figures in each update: new figures get hit colliders, then the
 * animators are fed with movement and held items, and at last the records of vanished characters
 * are dropped.
 */
#include "battle/character/CharacterVisualSystem.h"

#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterState.h"
#include "battle/character/HitColliders.h"
#include "battle/scene/HybridCompanion.h"
#include "engine/anim/Animator.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;

namespace {

// Marks characters that the first loop has dealt with; the query for new figures leaves them out,
// so colliders aren't added again in every update.
struct HasHitColliders {};

}  // namespace

void CharacterVisualSystem::Describe(engine::TypeBuilder<CharacterVisualSystem>& t) {
  t.Base<engine::System>();
}
void CharacterVisualSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup");
}

void CharacterVisualSystem::OnCreate() {
  _newFigures = NewQuery().All<IsCharacterTag, HybridCompanionLink>().None<HasHitColliders>();
  _figures = NewQuery().All<IsCharacterTag, HybridCompanionLink>();
}

void CharacterVisualSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_newFigures, [&](Entity character) {
    world.Add(character, HasHitColliders());
    if (const engine::SceneObject* figure = FindCompanion(world, character)) AddHitColliders(world, character, *figure);
  });
  Each(_figures, [&](Entity character) {
    const engine::SceneObject* figure = FindCompanion(world, character);
    auto* animator = figure ? figure->Find<engine::Animator>() : nullptr;
    // Without a figure or an animator, the held item isn't updated either.
    if (!animator) return;
    AnimateMovement(*animator, world, character);
    _heldItems.Update(world, character, *animator);
  });
  // Characters that no longer exist don't turn up in the loop above, so their held items are
  // cleared separately.
  _heldItems.Clean(world);
}

}  // namespace battle
