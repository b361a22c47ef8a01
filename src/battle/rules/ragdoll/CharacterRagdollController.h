#pragma once

#include <span>
#include <vector>

#include "battle/rules/damage/Health.h"
#include "engine/anim/Animator.h"
#include "engine/entity/Worlds.h"
#include "engine/scene/Component.h"

namespace battle {

class BodyPartVisualController;

// On a character's figure: lets physics move the figure instead of its animator, and back.
class CharacterRagdollController final : public engine::Component {
 public:
  ENGINE_TYPE(CharacterRagdollController)

  // The controller on the character's figure; null while the character has no figure.
  static CharacterRagdollController* Of(const engine::World& world, engine::Entity character);

  // Call it when the ragdoll is made, while its bones still follow the figure.
  void InitializeFrom(engine::World& world, engine::Entity character, std::vector<engine::Entity> ragdollBones,
                      std::vector<engine::Entity> hitColliders);
  bool IsAnimatorEnabled() const;

  // Physics takes over now, or at the end of the death animation.
  void ActivateRagdoll();
  void ActivateRagdollFromAnimation() { _activationFromAnimationEnabled = true; }
  void OnDeathAnimationFinishedEvent();  // raised by the clip

  // The animator takes over again: the character lives after all.
  void RollbackRagdoll();

  // The horizontal direction in which the figure looks.
  engine::Quat CalculateLookDirection() const;

  // The figure shows that the part was cut off at that joint; see DamagedPartsController.
  void UpdateVisualForDismemberedBodyPart(int32_t bodyPartId, BodyPartJointType jointType) const;
  // Parts that lie elsewhere don't light up with the figure.
  void DisableHighlightForDismemberedBodyParts() const;
  static void DisableHighlightForBodyPart(std::span<BodyPartVisualController* const> bodyPartVisuals,
                                          int32_t bodyPartId);

 private:
  void DisableAnimator();
  void EnableRagdoll();
  void TriggerDisable();
  void EnableHitColliders();
  void InitializeDismemberBodyParts();

  engine::Ref<engine::Animator> _animator;
  std::vector<engine::Entity> _ragdollBonesList;  // bones that physics doesn't move yet
  std::vector<engine::Entity> _hitColliderList;
  std::vector<int32_t> _dismemberBodyParts;  // the ids of the parts that were cut off
  engine::WorldRef _world;
  engine::Entity _characterEntity;
  bool _activationFromAnimationEnabled = false;
};

}  // namespace battle
