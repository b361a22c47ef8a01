#pragma once

#include "engine/entity/Query.h"
#include "engine/scope/EntryPoints.h"

namespace battle {

// What ragdolls need once the figures are posed. Bones that still follow a death animation get its speed, with which
// they go on when physics takes over; limbs that have come off stay where physics has them.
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
