#pragma once

#include <vector>

#include "battle/rules/damage/Health.h"
#include "engine/anim/Animator.h"
#include "engine/entity/Worlds.h"
#include "engine/scene/Component.h"

namespace battle {

// On the figure of a character: hands it over from its animator to physics, and back.
class CharacterRagdollController final : public engine::Component {
 public:
  ENGINE_TYPE(CharacterRagdollController)

  // The one on the character's figure. None while it has no figure.
  static CharacterRagdollController* Of(const engine::World& world, engine::Entity character);

  // The bones still follow the figure.
  void InitializeFrom(engine::World& world, engine::Entity character, std::vector<engine::Entity> ragdollBones,
                      std::vector<engine::Entity> hitColliders);
  bool IsAnimatorEnabled() const;

  // Now, or at the end of the death animation.
  void ActivateRagdoll();
  void ActivateRagdollFromAnimation() { _activationFromAnimationEnabled = true; }
  void OnDeathAnimationFinishedEvent();  // raised by the clip

  // It lives after all.
  void RollbackRagdoll();

  // Where the figure looks, over the ground.
  engine::Quat CalculateLookDirection() const;

 private:
  void DisableAnimator();
  void EnableRagdoll();
  void TriggerDisable();
  void EnableHitColliders();

  engine::Ref<engine::Animator> _animator;
  std::vector<engine::Entity> _ragdollBonesList;  // that physics hasn't got yet
  std::vector<engine::Entity> _hitColliderList;
  engine::WorldRef _world;
  engine::Entity _characterEntity;
  bool _activationFromAnimationEnabled = false;
};

}  // namespace battle
