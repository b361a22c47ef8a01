#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "battle/stage/animation/AnimationEventExtensions.h"
#include "engine/anim/ClipPlayer.h"
#include "engine/base/OrderedMap.h"
#include "engine/math/Types.h"

// Objects of the map that move when their state changes, such as gates and lifts. Nothing plays their clips: every
// world poses them by the tick in which the state began, so that all worlds agree on where they are.
namespace battle {

class SoundFxController;
class VisualFxController;

// Belongs on the companion of the object, beside a ClipPlayer: poses the companion by the clip of a state.
class SceneObjectAnimationController final : public engine::Component {
 public:
  ENGINE_TYPE(SceneObjectAnimationController)

  // A point that solid bodies can follow.
  struct AnimationAnchor {
    ENGINE_RECORD(AnimationAnchor)
    int32_t AnchorId = 0;
    engine::Ref<engine::Transform> Transform;
  };
  struct StateSettings {
    ENGINE_RECORD(StateSettings)
    int32_t StateId = 0;  // of the InteractiveObject
    engine::AssetRef<engine::Clip> Clip;
  };

  const std::vector<AnimationAnchor>& Anchors() const { return _anchors; }

  // Logs an error, and changes nothing, when the state has no clip.
  void SetCurrentState(int32_t stateId);
  // Poses the object as it is `time` seconds after the start of its state, and raises the clip's events up to there,
  // each once. An earlier time only changes the pose, unless `forceSync` is true: then the events after it come again.
  void SetCurrentTime(float time, bool forceSync);
  // Where the anchor is now. The origin, with an error in the log, for an unknown id.
  engine::Pose GetPositionAndRotation(int32_t anchorId) const;

  void SetSoundFxEnabled(bool isEnabled);
  void SetVisualFxEnabled(bool isEnabled);

  void OnCreate() override;

 private:
  void GatherAnimationArgsType();
  void TriggerAnimationEvents(float lastTime, float currentTime);

  engine::Ref<engine::ClipPlayer> _animation;
  std::vector<AnimationAnchor> _anchors;
  std::vector<StateSettings> _statesSettings;

  engine::OrderedMap<std::string, std::optional<AnimationEventExtensions::ArgumentType>> _animationArgsType;
  StateSettings _currentState{.StateId = -1};
  float _currentStateTime = 0;  // the latest in this state, in seconds
  engine::Ref<SoundFxController> _soundFxController;
  engine::Ref<VisualFxController> _visualFxController;
};

// On the entity of an animated object.
struct SceneObjectAnimationControllerLink {
  engine::Ref<SceneObjectAnimationController> Controller;
  int32_t InitialStateId = 0;
  float SpeedModifier = 0;
  uint32_t LastSyncTick = 0;  // the StateSyncTick for which the object was last posed
};

// On an object, and on the bodies that follow it: the current state moves them.
struct MotionUpdateEnabled {};
// The same for a new state that doesn't move them: they take their new places once.
struct MotionUpdateOnce {};

// Belongs beside an InteractiveObjectStatesAuthoring and the component that requests the companion.
class SceneObjectAnimationAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(SceneObjectAnimationAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  engine::Ref<SceneObjectAnimationController> _animationController;
  float _speedModifier = 0;  // 1: the clips' own speed
  int32_t _initialStateId = 0;
};

}  // namespace battle
