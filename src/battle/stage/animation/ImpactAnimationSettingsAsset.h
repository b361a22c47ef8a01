#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/TemplateReader.h"

namespace battle {

// How figures flinch when they are hit.
class ImpactAnimationSettingsAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(ImpactAnimationSettingsAsset)

  // What the animator gets as "DamageSide".
  struct ImpactAnimation {
    ENGINE_RECORD(ImpactAnimation)
    int32_t Front = 0;     // for hits that come from ahead
    int32_t Backward = 0;  // for all others
  };
  // A rule for hits on one kind of hit box. Vectors are parts of half the size of the box along its axes forward, to
  // the left and up.
  struct AnimationSettings {
    ENGINE_RECORD(AnimationSettings)
    int32_t BodyPartId = 0;
    int32_t HitBoxType = 0;
    bool EnableHitArea = false;  // the hit has to be in the area below
    bool IsMelee = false;        // the first such rule is for all melee hits without another rule
    engine::Vec3 AreaCenter;
    engine::Vec3 AreaSize;  // 2 means the whole box
    ImpactAnimationSettingsAsset::ImpactAnimation ImpactAnimation;
  };

  std::vector<AnimationSettings> Animations;  // the first rule that fits counts
  float AnimationCooldownDuration = 0;        // seconds from one reaction to the next
};

}  // namespace battle
