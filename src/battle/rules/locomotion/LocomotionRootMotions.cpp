/*
 * Holds the movement that ladder animations give a character, as one curve of positions for each
 * axis. A caller picks the description of an animation with Get and asks it in each step for the
 * movement between two times. The rest describes the types to the engine.
 */
#include "battle/rules/locomotion/LocomotionRootMotions.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace battle {

using Motions = LocomotionRootMotionsAsset;

void Describe(engine::TypeBuilder<Motions::Animations>& t) {
  using enum Motions::Animations;
  t.Value("LadderBottomIn", LadderBottomIn).Value("LadderBottomOutRight", LadderBottomOutRight);
  t.Value("LadderBottomOutLeft", LadderBottomOutLeft).Value("LadderTopIn", LadderTopIn);
  t.Value("LadderTopOutRight", LadderTopOutRight).Value("LadderTopOutLeft", LadderTopOutLeft);
}
void Motions::AnimationDescription::Describe(engine::TypeBuilder<AnimationDescription>& t) {
  t.Field("Type", &AnimationDescription::Type);
  t.Field("RootMotionTranslationX", &AnimationDescription::RootMotionTranslationX);
  t.Field("RootMotionTranslationY", &AnimationDescription::RootMotionTranslationY);
  t.Field("RootMotionTranslationZ", &AnimationDescription::RootMotionTranslationZ);
}
void Motions::Describe(engine::TypeBuilder<Motions>& t) {
  t.Base<SettingsAsset>();
  t.Field("_animations", &Motions::_animations);
}
void LocomotionRootMotions::Describe(engine::TypeBuilder<LocomotionRootMotions>& t) {
  t.Base<Component>();
  t.Field("_motions", &LocomotionRootMotions::_motions);
}

engine::Vec3 Motions::AnimationDescription::GetDeltaMovement(float currentTime, float previousTime) const {
  const auto delta = [&](const std::optional<engine::Curve>& curve) {
    // The curves hold positions, not speeds, so the movement is a difference: 0.75 now and 0.5
    // before give 0.25. Steps that follow each other without gaps add up to the whole way, however
    // long each is. An axis without a curve doesn't move.
    return curve ? curve->Evaluate(currentTime) - curve->Evaluate(previousTime) : 0;
  };
  return {delta(RootMotionTranslationX), delta(RootMotionTranslationY), delta(RootMotionTranslationZ)};
}

const Motions::AnimationDescription* Motions::Get(Animations animation) const {
  const auto found = std::ranges::find(_animations, animation, &AnimationDescription::Type);
  // Null when the asset has no such animation, so callers must check. Of duplicates the first one
  // counts. The pointer leads into the asset's own list and is valid only as long as that is
  // unchanged.
  return found == _animations.end() ? nullptr : &*found;
}

}  // namespace battle
