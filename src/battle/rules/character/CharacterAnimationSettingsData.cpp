/*
 * Describes the fields of the animation settings to the type system and finds the durations of an
 * interaction's animation, falling back to a default type.
 */
#include "battle/rules/character/CharacterAnimationSettingsData.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace battle {

void CharacterAnimationSettingsData::InteractionAnimation::Describe(engine::TypeBuilder<InteractionAnimation>& t) {
  t.Field("Type", &InteractionAnimation::Type);
  t.Field("StartDuration", &InteractionAnimation::StartDuration);
  t.Field("Duration", &InteractionAnimation::Duration);
  t.Field("EndDuration", &InteractionAnimation::EndDuration);
}

void CharacterAnimationSettingsData::Describe(engine::TypeBuilder<CharacterAnimationSettingsData>& t) {
  using Data = CharacterAnimationSettingsData;
  t.Field("MinDistanceToTheGround", &Data::MinDistanceToTheGround);
  t.Field("TurnMagnitudeStretching", &Data::TurnMagnitudeStretching);
  t.Field("TurnSmooth", &Data::TurnSmooth);
  t.Field("MaxAngleForHandsAimingCorrection", &Data::MaxAngleForHandsAimingCorrection);
  t.Field("ArmsAimingSmooth", &Data::ArmsAimingSmooth);
  t.Field("DefaultInteractionAnimationType", &Data::DefaultInteractionAnimationType);
  t.Field("InteractionAnimations", &Data::InteractionAnimations);
}

CharacterAnimationSettingsData::InteractionAnimation CharacterAnimationSettingsData::GetInteractionAnimation(
    int32_t interactionAnimationType) const {
  // Tested before the search, since type 0 would otherwise get the row of the default type.
  if (interactionAnimationType == 0) return {};
  // The order gives the type's own row precedence. With rows 1 and 2 and default 1, type 2 gets
  // row 2 and type 7 gets row 1. If two rows share a type, the first one counts.
  for (const int32_t type : {interactionAnimationType, DefaultInteractionAnimationType}) {
    const auto found = std::ranges::find(InteractionAnimations, type, &InteractionAnimation::Type);
    // Returns a copy, which stays valid when the table changes.
    if (found != InteractionAnimations.end()) return *found;
  }
  return {};
}

}  // namespace battle
