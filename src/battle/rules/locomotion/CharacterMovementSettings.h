#pragma once

#include "battle/rules/locomotion/LocomotionSettingsAsset.h"
#include "battle/rules/locomotion/MovablePhysicalBodyAuthoring.h"
#include "engine/entity/Entity.h"

namespace engine {
class World;
}

namespace battle {

// On a character's figure: how the character moves. Until the figure is there, the character moves as the template of
// its entity says.
class CharacterMovementSettings final : public engine::Component {
 public:
  ENGINE_TYPE(CharacterMovementSettings)
  // What the figure doesn't set stays as it is.
  void ApplyTo(engine::World& world, engine::Entity character) const;

 private:
  engine::AssetRef<MovablePhysicalBodyAssets> _movableBodySettings;
  engine::AssetRef<engine::ShapeSettingsAsset> _physicsMaterial;
  engine::AssetRef<LocomotionSettingsAsset> _locomotionSettings;
};

}  // namespace battle
