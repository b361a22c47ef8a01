#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Newest.h"
#include "engine/scene/Component.h"

namespace engine {

class FrameHost;

// Base class of components that move objects in the animation step of a frame, after the entity worlds.
class AnimatedComponent : public Component {
 public:
  ENGINE_TYPE(AnimatedComponent)

  void OnEnable() override;
  void OnDisable() override;

 protected:
  friend class AnimationHost;
  // Runs the animation step, with the scaled seconds of the frame.
  virtual void Advance(float seconds) = 0;
};

// Runs the animation step of all animated components, in the order in which they were enabled. There is one host, made
// at start-up before the scene host; without it, animators and clip players only move when code calls them.
class AnimationHost {
 public:
  explicit AnimationHost(FrameHost& frames);
  AnimationHost(const AnimationHost&) = delete;
  AnimationHost& operator=(const AnimationHost&) = delete;

 private:
  friend class AnimatedComponent;

  void Advance();

  std::vector<Component*> _enabled;
  std::vector<Component*> _running;  // a copy for the step, during which the other list may change
  Subscription _step;
  Newest<AnimationHost> _newest{this};
};

}  // namespace engine
