/*
 * Turns the number of a visual state into an animation, a visual effect and a sound.
 * SetVisualStateId looks the number up in the configured records and hands the match to one helper
 * for each kind of output that the record switches on. Each helper passes the record's index to
 * its own controller, a reference that may be null. The age of the state decides how a late visual
 * catches up: the animation is moved to that time, while effects and sounds are either played or
 * left out.
 */
#include "battle/stage/visuals/InteractiveObjectVisualController.h"

#include <algorithm>

#include "battle/stage/effects/AnimationFxController.h"
#include "battle/stage/effects/SoundFxController.h"
#include "battle/stage/effects/VisualFxController.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("InteractiveObjectVisualController");

void InteractiveObjectVisualController::VisualState::Describe(engine::TypeBuilder<VisualState>& t) {
  t.Field("VisualStateId", &VisualState::VisualStateId);
  t.Field("Duration", &VisualState::Duration);
  t.Field("PlayAnimation", &VisualState::PlayAnimation);
  t.Field("AnimationFxIndex", &VisualState::AnimationFxIndex);
  t.Field("PlayVisualFx", &VisualState::PlayVisualFx);
  t.Field("VisualFxIndex", &VisualState::VisualFxIndex);
  t.Field("PlaySoundFx", &VisualState::PlaySoundFx);
  t.Field("SoundFxIndex", &VisualState::SoundFxIndex);
}
void InteractiveObjectVisualController::Describe(engine::TypeBuilder<InteractiveObjectVisualController>& t) {
  using Controller = InteractiveObjectVisualController;
  t.Base<engine::Component>();
  t.Field("_visualStates", &Controller::_visualStates);
  t.Field("_animationFxController", &Controller::_animationFxController);
  t.Field("_visualFxController", &Controller::_visualFxController);
  t.Field("_soundFxController", &Controller::_soundFxController);
  t.Field("InteractionAnchorPointType", &Controller::_interactionAnchorPointType);
  t.Field("InteractionAnchorPivot", &Controller::_interactionAnchorPivot);
  t.Field("HighlightAnchorPivot", &Controller::_highlightAnchorPivot);
}

// If several records share a number, the first one wins. An unknown number is logged and starts
// nothing.
void InteractiveObjectVisualController::SetVisualStateId(int32_t visualStateId, float durationSinceStarted) {
  const auto state = std::ranges::find(_visualStates, visualStateId, &VisualState::VisualStateId);
  if (state == _visualStates.end())
    return kLog.Error("Can't find visual state for state (VisualSateId={VisualSateId};ObjectName={ObjectName})",
                      visualStateId, Object().Name());
  // The switches are independent, and a missing controller costs only its own part: without an
  // AnimationFxController, the effect and the sound of the state are still played.
  if (state->PlayAnimation) UpdateAnimation(*state, durationSinceStarted);
  if (state->PlayVisualFx) UpdateVisualFx(*state, durationSinceStarted);
  if (state->PlaySoundFx) UpdateSoundFx(*state, durationSinceStarted);
}

void InteractiveObjectVisualController::UpdateAnimation(const VisualState& visualState,
                                                        float durationSinceStarted) const {
  if (!_animationFxController)
    return kLog.Error(
        "Can't play animation due missing AnimationFxController "
        "(VisualSateId={VisualSateId};ObjectName={ObjectName})",
        visualState.VisualStateId, Object().Name());
  // Duration isn't consulted here, so the animation is applied at any age: for a state that began
  // 3 seconds ago, it is played and then set to 3 seconds.
  _animationFxController->Play(visualState.AnimationFxIndex);
  _animationFxController->SetAnimationTime(visualState.AnimationFxIndex, durationSinceStarted);
}

void InteractiveObjectVisualController::UpdateVisualFx(const VisualState& visualState,
                                                       float durationSinceStarted) const {
  if (!_visualFxController)
    return kLog.Error(
        "Can't play visual fx due missing VisualFxController "
        "(VisualSateId={VisualSateId};ObjectName={ObjectName})",
        visualState.VisualStateId, Object().Name());
  // The comparison is strict: with a Duration of 2, an age of 0.5 plays the effect and an age of 2
  // doesn't. Play gets only the index, not the age.
  if (durationSinceStarted < visualState.Duration) _visualFxController->Play(visualState.VisualFxIndex);
}

void InteractiveObjectVisualController::UpdateSoundFx(const VisualState& visualState,
                                                      float durationSinceStarted) const {
  if (!_soundFxController)
    return kLog.Error(
        "Can't play sound fx due missing SoundFxController "
        "(VisualSateId={VisualSateId};ObjectName={ObjectName})",
        visualState.VisualStateId, Object().Name());
  // A record whose Duration is left at 0 makes no sound even at age 0, because 0 < 0 is false.
  if (durationSinceStarted < visualState.Duration) _soundFxController->Play(visualState.SoundFxIndex);
}

}  // namespace battle
