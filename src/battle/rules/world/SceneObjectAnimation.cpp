/*
 * Poses a companion by sampling the clip of its current state at a time that the caller gives.
 * SetCurrentState chooses the clip and starts its time at 0; SetCurrentTime then raises the events
 * passed since the latest time and samples the pose, from which GetPositionAndRotation reads the
 * anchors. So the calls must come in that order. The argument types of events are gathered once,
 * in OnCreate, for use whenever an event fires.
 */
#include "battle/rules/world/SceneObjectAnimation.h"

#include <algorithm>
#include <cmath>

#include "battle/stage/effects/SoundFxController.h"
#include "battle/stage/effects/VisualFxController.h"
#include "engine/bridge/Conversion.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("SceneObjectAnimationController");

void SceneObjectAnimationController::AnimationAnchor::Describe(engine::TypeBuilder<AnimationAnchor>& t) {
  t.Field("AnchorId", &AnimationAnchor::AnchorId);
  t.Field("Transform", &AnimationAnchor::Transform);
}
void SceneObjectAnimationController::StateSettings::Describe(engine::TypeBuilder<StateSettings>& t) {
  t.Field("StateId", &StateSettings::StateId);
  t.Field("Clip", &StateSettings::Clip);
}
void SceneObjectAnimationController::Describe(engine::TypeBuilder<SceneObjectAnimationController>& t) {
  t.Base<engine::Component>();
  t.Field("_animation", &SceneObjectAnimationController::_animation);
  t.Field("_anchors", &SceneObjectAnimationController::_anchors);
  t.Field("_statesSettings", &SceneObjectAnimationController::_statesSettings);
}

void SceneObjectAnimationController::OnCreate() {
  // The player must not advance the clip by itself: SetCurrentTime sets the time and samples.
  _animation->SetEnabled(false);
  // Either controller may be missing; the setters for effects check for that.
  _soundFxController = Object().FindBelow<SoundFxController>();
  _visualFxController = Object().FindBelow<VisualFxController>();
  GatherAnimationArgsType();
}

void SceneObjectAnimationController::GatherAnimationArgsType() {
  const auto nameOf = [](auto type) { return type ? static_cast<int>(*type) : 0; };
  for (const StateSettings& settings : _statesSettings) {
    if (!settings.Clip) continue;
    for (const engine::ClipEvent& event : settings.Clip->Events()) {
      const auto type = AnimationEventExtensions::GetArgumentType(event, Object().Components());
      const auto* known = _animationArgsType.Find(event.function);
      // Types are kept by function name, across the clips of all states. When two events of one
      // name disagree, the later one counts.
      if (known && *known != type)
        kLog.Error(
            "Animation event argument type conflict "
            "(functrionName={FunctionName};currentArgumentType={CurrentArgumentType};newArgumentType={NewArgumentType}"
            ")",
            event.function, nameOf(*known), nameOf(type));
      _animationArgsType.Set(event.function, type);
    }
  }
}

// --- State and time

void SceneObjectAnimationController::SetCurrentState(int32_t stateId) {
  // Callers repeat the state at every update, so an unchanged one must not start the clip's time
  // again.
  if (stateId == _currentState.StateId) return;
  const auto settings = std::ranges::find(_statesSettings, stateId, &StateSettings::StateId);
  if (settings == _statesSettings.end())
    return kLog.Error("Can't find settings for state (stateId={StateId})", stateId);
  if (!settings->Clip) return kLog.Error("Clip is not defined for state (stateId={StateId})", stateId);
  // Reached only with a clip, so any state other than -1 has one, and SetCurrentTime can use it
  // unchecked. On an error above, the former state stays.
  _currentState = *settings;
  _animation->Play(_currentState.Clip->Name());
  _currentStateTime = 0;
}

void SceneObjectAnimationController::SetCurrentTime(float time, bool forceSync) {
  if (_currentState.StateId == -1)
    return kLog.Error("Can't set time fo undefined state(stateId={StateId})", _currentState.StateId);
  // Events come only when time moves forward, and before the new pose is sampled.
  if (time > _currentStateTime) {
    TriggerAnimationEvents(_currentStateTime, time);
    _currentStateTime = time;
  }
  // With a latest time of 5, a forced 3 raises nothing now but makes 3 the latest, so a following
  // 4 raises the events after 3 up to 4. Unforced, the latest stays 5 and only the pose goes back.
  if (forceSync) _currentStateTime = time;
  engine::ClipPlayer::State* state = _animation->Find(_currentState.Clip->Name());
  if (!state) return;
  state->time = time;
  state->enabled = true;
  _animation->Sample();
}

void SceneObjectAnimationController::TriggerAnimationEvents(float lastTime, float currentTime) {
  const engine::Clip& clip = *_currentState.Clip;
  // The length is checked because fmod by 0 gives NaN, and then no event would compare as reached.
  if (clip.Wrap() == engine::ClipWrap::Loop && clip.Length() > 0) {
    lastTime = std::fmod(lastTime, clip.Length());
    currentTime = std::fmod(currentTime, clip.Length());
  }
  // The start is left out and the end counts, so that steps that meet don't raise an event twice:
  // with steps from 0.2 to 0.5 and from 0.5 to 0.8, an event at 0.5 comes in the first. Find can't
  // fail here, since GatherAnimationArgsType entered the events of every state's clip.
  for (const engine::ClipEvent& event : clip.Events())
    if (lastTime < event.time && event.time <= currentTime)
      AnimationEventExtensions::FireEvent(event, Object(), *_animationArgsType.Find(event.function));
}

engine::Pose SceneObjectAnimationController::GetPositionAndRotation(int32_t anchorId) const {
  // Reads the transform as it is now, so the wanted time must have been sampled before.
  const auto anchor = std::ranges::find(_anchors, anchorId, &AnimationAnchor::AnchorId);
  if (anchor != _anchors.end() && anchor->Transform) return anchor->Transform->WorldPose();
  kLog.Error("Can't find scene object anchor (anchorId={AnchorId})", anchorId);
  return {};
}

void SceneObjectAnimationController::SetSoundFxEnabled(bool isEnabled) {
  if (_soundFxController) _soundFxController->SetEnabled(isEnabled);
}
void SceneObjectAnimationController::SetVisualFxEnabled(bool isEnabled) {
  if (_visualFxController) _visualFxController->SetEnabled(isEnabled);
}

// --- SceneObjectAnimationAuthoring

void SceneObjectAnimationAuthoring::Describe(engine::TypeBuilder<SceneObjectAnimationAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_animationController", &SceneObjectAnimationAuthoring::_animationController);
  t.Field("_speedModifier", &SceneObjectAnimationAuthoring::_speedModifier);
  t.Field("_initialStateId", &SceneObjectAnimationAuthoring::_initialStateId);
}

void SceneObjectAnimationAuthoring::Convert(engine::ConvertContext& context) {
  // This controller is only the one set in the map; SceneObjectAnimationInitializationSystem
  // replaces it with the companion's.
  context.Add(SceneObjectAnimationControllerLink{
      .Controller = _animationController, .InitialStateId = _initialStateId, .SpeedModifier = _speedModifier});
}

}  // namespace battle
