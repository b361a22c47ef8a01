#pragma once

#include <vector>

#include "battle/rules/ragdoll/RagdollComponents.h"
#include "battle/rules/state/CharacterState.h"
#include "engine/entity/SystemGroup.h"

namespace battle {

class CharacterRagdollController;

// The group of the systems that handle the ragdolls of characters that died in this tick or before.
class CharacterRagdollSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(CharacterRagdollSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Makes the ragdolls of dead characters, binds them to their figures, and lets physics take over in time.
class CharacterRagdollSpawnSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterRagdollSpawnSystem)
  static void Place(engine::SystemPlace& p);

 private:
  // The ragdoll that is being made.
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
  // Lets physics move the bone at once, and all bones that hang on it.
  void DisconnectBone(engine::Entity bone, const std::vector<engine::Entity>& joints);
  void DisableHitColliders(const Ragdoll& ragdoll, int32_t bodyPartId);
  void InitializeRagdollController(const Ragdoll& ragdoll, const IsDeadState& death) const;
  void ActivateRagdoll();

  engine::EntityQuery _dead, _withoutRagdoll, _inactive, _hitColliders;
};

}  // namespace battle
