#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Newest.h"
#include "engine/scene/Component.h"

namespace engine {

class FrameHost;

// Base class of what moves objects in the animation step of the frame, after the entity worlds.
class AnimatedComponent : public Component {
 public:
  ENGINE_TYPE(AnimatedComponent)

  void OnEnable() override;
  void OnDisable() override;

 protected:
  friend class AnimationHost;
  // The animation step, with the scaled seconds of the frame.
  virtual void Advance(float seconds) = 0;
};

// Runs the animation step, in the order in which the components were enabled. There is one, made at start-up before the
// scene host; without it, animators and clip players only move when they are told to.
class AnimationHost {
 public:
  explicit AnimationHost(FrameHost& frames);
  AnimationHost(const AnimationHost&) = delete;
  AnimationHost& operator=(const AnimationHost&) = delete;

 private:
  friend class AnimatedComponent;

  void Advance();

  std::vector<Component*> _enabled;
  std::vector<Component*> _running;  // the same during the step, in which the other changes
  Subscription _step;
  Newest<AnimationHost> _newest{this};
};

}  // namespace engine
