#pragma once

#include <cstdint>
#include <vector>

#include "engine/anim/ClipPlayer.h"

namespace battle {

// Plays clips on its object by their index, one at a time. Unknown indexes do nothing.
class AnimationFxController final : public engine::Component {
 public:
  ENGINE_TYPE(AnimationFxController)

  void Play(int32_t index);
  void Stop(int32_t index);  // stops all clips
  void StopOnDeath();        // stops all clips
  // Poses the object as the clip does at that time, in seconds. Only for the default clip of the object's player.
  void SetAnimationTime(int32_t index, float time);

  // For the events of clips.
  void OnAnimationPlayAnimationFx(int32_t index) { Play(index); }
  void OnAnimationStopAnimationFx(int32_t index) { Stop(index); }

 private:
  struct AnimationFx {
    ENGINE_RECORD(AnimationFx)
    engine::AssetRef<engine::Clip> Clip;
    bool StopOnDeath = false;
  };

  const engine::Clip* FindClip(int32_t index) const;

  engine::Ref<engine::ClipPlayer> _animation;
  std::vector<AnimationFx> _animationFx;
};

}  // namespace battle
