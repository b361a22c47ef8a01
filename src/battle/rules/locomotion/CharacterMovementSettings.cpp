/*
 * Puts the movement settings of a figure onto its character's entity as components. The body and
 * the locomotion settings are applied independently, so a figure may bring just one of them.
 */
#include "battle/rules/locomotion/CharacterMovementSettings.h"

#include "engine/entity/World.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void CharacterMovementSettings::Describe(engine::TypeBuilder<CharacterMovementSettings>& t) {
  t.Base<Component>();
  t.Field("_movableBodySettings", &CharacterMovementSettings::_movableBodySettings);
  t.Field("_physicsMaterial", &CharacterMovementSettings::_physicsMaterial);
  t.Field("_locomotionSettings", &CharacterMovementSettings::_locomotionSettings);
}

void CharacterMovementSettings::ApplyTo(engine::World& world, engine::Entity character) const {
  // The body is built from both assets, so one alone changes nothing.
  if (_movableBodySettings && _physicsMaterial)
    world.Add(character,
              MovablePhysicalBodyAuthoring::CreateMovablePhysicalBody(*_movableBodySettings, *_physicsMaterial));
  // Poses and locomotion settings are added together or not at all. The dereference below relies
  // on getting no poses when the asset isn't set.
  const auto poses = LocomotionAuthoring::CopyPoseSettings(Object().Name(), _locomotionSettings.Get());
  if (!poses) return;
  world.Add(character, *poses);
  world.Add(character, _locomotionSettings->GetSettings());
}

}  // namespace battle
