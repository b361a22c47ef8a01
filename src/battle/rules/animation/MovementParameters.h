#pragma once

#include "battle/rules/animation/CharacterAnimation.h"

namespace battle {

class AnimatorParameterWriter;
struct LocomotionState;

// Writes where a character aims and how it moves to its animator.
struct MovementParameters {
  // Raises the arms towards the aim. Exhausted arms shake while the character only aims.
  void WriteArmsAiming(bool isReloading);
  // `seconds` since the last update.
  void WriteLocomotion(float seconds);

  const engine::World& World;
  engine::Entity Character;
  const AnimatorParameterIds& Ids;
  const CharacterAnimationSettingsData& Settings;
  CharacterAnimationUpdateSystem::State& Told;
  AnimatorParameterWriter& Animator;

 private:
  void WriteTurn(float seconds);
  void WritePhase(const LocomotionState& state);
  bool IsNearGround() const;
};

}  // namespace battle
