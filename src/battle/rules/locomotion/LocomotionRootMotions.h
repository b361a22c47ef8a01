#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/anim/Curve.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/scene/TemplateReader.h"

namespace battle {

// How animations move characters onto ladders and off them. The simulation moves the bodies by these curves, alike on
// servers and clients, whatever the animators of the figures do meanwhile.
class LocomotionRootMotionsAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(LocomotionRootMotionsAsset)

  enum class Animations : int32_t {
    LadderBottomIn = 0,
    LadderBottomOutRight = 1,  // with the right hand above
    LadderBottomOutLeft = 2,
    LadderTopIn = 3,
    LadderTopOutRight = 4,
    LadderTopOutLeft = 5
  };
  friend void Describe(engine::TypeBuilder<Animations>& t);

  // Curves over seconds, of metres in the body's space: x to the right, z ahead. An axis without a curve doesn't move.
  struct AnimationDescription {
    ENGINE_RECORD(AnimationDescription)
    Animations Type{};
    std::optional<engine::Curve> RootMotionTranslationX;
    std::optional<engine::Curve> RootMotionTranslationY;
    std::optional<engine::Curve> RootMotionTranslationZ;

    engine::Vec3 GetDeltaMovement(float currentTime, float previousTime) const;
  };

  const AnimationDescription* Get(Animations animation) const;  // null without such an animation

 private:
  std::vector<AnimationDescription> _animations;
};

// On a character's figure.
class LocomotionRootMotions final : public engine::Component {
 public:
  ENGINE_TYPE(LocomotionRootMotions)
  const LocomotionRootMotionsAsset* Motions() const { return _motions.Get(); }  // null when none is set

 private:
  engine::AssetRef<LocomotionRootMotionsAsset> _motions;
};

}  // namespace battle
