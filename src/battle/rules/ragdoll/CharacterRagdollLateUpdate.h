#pragma once

#include "engine/entity/Query.h"
#include "engine/scope/EntryPoints.h"

namespace battle {

// Updates ragdolls after the figures are posed. Bones that still follow a death animation get its speed, and keep it
// when physics takes over; limbs that were cut off stay where physics has moved them.
class CharacterRagdollLateUpdate final : public engine::IStartable, public engine::ILateTickable {
 public:
  explicit CharacterRagdollLateUpdate(engine::World& world) : _world(world) {}
  void Start() override;
  void LateTick() override;

 private:
  void UpdateRagdollImpulse(engine::Entity bone, float frameRate);
  void UpdateRagdollDismember(engine::Entity bone);

  engine::World& _world;
  engine::EntityQuery _animatedBones, _cutOffBones;
};

}  // namespace battle
