#pragma once

#include <vector>

#include "battle/rules/character/CharacterState.h"
#include "battle/rules/ragdoll/RagdollComponents.h"
#include "engine/entity/SystemGroup.h"

namespace battle {

class CharacterRagdollController;

// What becomes of those who died in this tick, and of their bodies.
class CharacterRagdollSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(CharacterRagdollSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Makes the ragdolls of the dead, binds them to their figures, and has physics take over when its time has come.
class CharacterRagdollSpawnSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterRagdollSpawnSystem)
  static void Place(engine::SystemPlace& p);

 private:
  // The one that is being made.
  struct Ragdoll {
    engine::Entity Character;
    engine::Entity Root;
    CharacterRagdollController& Controller;
    std::vector<engine::Entity> Bones, Joints, HitColliders;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void Spawn(engine::Entity character);
  void GatherRagdollEntityGroups(Ragdoll& ragdoll) const;
  void InitializeRagdollBones(const Ragdoll& ragdoll, const RagdollState& state, bool keepsImpulse);
  void InitializeRagdollBone(engine::Entity bone, const RagdollSettings& settings);
  void DismemberBodyParts(Ragdoll& ragdoll);
  // Hands it over to physics at once, with all that hangs on it.
  void DisconnectBone(engine::Entity bone, const std::vector<engine::Entity>& joints);
  void DisableHitColliders(const Ragdoll& ragdoll, int32_t bodyPartId);
  void InitializeRagdollController(const Ragdoll& ragdoll, const IsDeadState& death) const;
  void ActivateRagdoll();

  engine::EntityQuery _dead, _withoutRagdoll, _inactive, _hitColliders;
};

}  // namespace battle
