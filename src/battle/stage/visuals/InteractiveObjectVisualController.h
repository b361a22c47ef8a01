#pragma once

#include <cstdint>
#include <vector>

#include "battle/stage/effects/BoundsPoint.h"
#include "engine/scene/Component.h"

namespace battle {

class AnimationFxController;
class SoundFxController;
class VisualFxController;

// On the visual of an item that can be used: shows the state of the item's VisualStateComponent.
class InteractiveObjectVisualController final : public engine::Component {
 public:
  ENGINE_TYPE(InteractiveObjectVisualController)

  // `durationSinceStarted` is the time since the state began, in seconds: a visual that comes later is posed as if it
  // had been there, but plays effects and sounds only if they aren't over yet.
  void SetVisualStateId(int32_t visualStateId, float durationSinceStarted);

  // Where the mark for players is shown: at the pivot, or at this point of the visual when there is none.
  BoundsPointType InteractionAnchorPointType() const { return _interactionAnchorPointType; }
  engine::Transform* InteractionAnchorPivot() const { return _interactionAnchorPivot.Get(); }
  // The place of the effect that highlights the visual; may be null.
  engine::Transform* HighlightAnchorPivot() const { return _highlightAnchorPivot.Get(); }

 private:
  struct VisualState {
    ENGINE_RECORD(VisualState)
    int32_t VisualStateId = 0;
    float Duration = 0;  // of effects and sounds, in seconds
    bool PlayAnimation = false;
    int32_t AnimationFxIndex = 0;
    bool PlayVisualFx = false;
    int32_t VisualFxIndex = 0;
    bool PlaySoundFx = false;
    int32_t SoundFxIndex = 0;
  };

  void UpdateAnimation(const VisualState& visualState, float durationSinceStarted) const;
  void UpdateVisualFx(const VisualState& visualState, float durationSinceStarted) const;
  void UpdateSoundFx(const VisualState& visualState, float durationSinceStarted) const;

  std::vector<VisualState> _visualStates;
  engine::Ref<AnimationFxController> _animationFxController;
  engine::Ref<VisualFxController> _visualFxController;
  engine::Ref<SoundFxController> _soundFxController;
  BoundsPointType _interactionAnchorPointType{};
  engine::Ref<engine::Transform> _interactionAnchorPivot;
  engine::Ref<engine::Transform> _highlightAnchorPivot;
};

}  // namespace battle
