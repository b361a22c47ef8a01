#pragma once

#include <string>

#include "engine/anim/ClipPlayer.h"

namespace battle {

// On an effect: lets it appear and vanish by clips.
class EffectStateAnimation final : public engine::Component {
 public:
  ENGINE_TYPE(EffectStateAnimation)

  enum class State : int32_t { None = 0, Enabled = 1, Disabled = 2 };
  friend void Describe(engine::TypeBuilder<State>& t);

  State CurrentState() const { return _currentState; }
  void SetState(bool enable);
  // Only play the clips: the state stays as it is.
  void PlayEnable();
  void PlayDisable();

  void OnUpdate() override;

 private:
  engine::Ref<engine::ClipPlayer> _animation;
  std::string _enableAnimationName;
  std::string _disableAnimationName;
  bool _destroyAfterDisableAnimation = false;  // returns the object to its pool, or destroys it
  State _currentState = State::None;
};

}  // namespace battle
