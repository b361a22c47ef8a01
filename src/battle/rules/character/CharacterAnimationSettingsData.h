#pragma once

#include <cstdint>
#include <vector>

#include "core/data/SingleObjectDataRepository.h"
#include "engine/types/TypeInfo.h"

namespace battle {

// How characters move their bodies, and how long the parts of an interaction take.
struct CharacterAnimationSettingsData {
  ENGINE_RECORD(CharacterAnimationSettingsData)

  // Seconds for raising the hands, for the work itself and for taking the hands back.
  struct InteractionAnimation {
    ENGINE_RECORD(InteractionAnimation)
    int32_t Type = 0;
    float StartDuration = 0;
    float Duration = 0;
    float EndDuration = 0;
  };

  float MinDistanceToTheGround = 0;
  float TurnMagnitudeStretching = 0;
  float TurnSmooth = 0;
  float MaxAngleForHandsAimingCorrection = 30;
  float ArmsAimingSmooth = 0.016f;
  int32_t DefaultInteractionAnimationType = 0;  // used for types that InteractionAnimations lacks
  std::vector<InteractionAnimation> InteractionAnimations;

  // All zeros for type 0, which means no animation, and when not even the default type has a row.
  InteractionAnimation GetInteractionAnimation(int32_t interactionAnimationType) const;
};

using ICharacterAnimationSettingsDataRepository = core::ISingleObjectDataRepository<CharacterAnimationSettingsData>;
class CharacterAnimationSettingsDataRepository final
    : public core::SingleObjectDataRepository<CharacterAnimationSettingsData> {
 public:
  std::string_view FilePath() const override { return "character_animation_settings.json"; }
};

}  // namespace battle
