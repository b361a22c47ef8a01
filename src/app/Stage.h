#pragma once

#include "engine/anim/AnimatedComponent.h"
#include "engine/render/RenderHost.h"
#include "engine/scene/SceneHost.h"
#include "engine/tween/TweenHost.h"

namespace app {

// What scenes need in order to live: runs their steps in the frames of the process. Made after the frame host, the
// asset service and whatever draws; gone before them.
class Stage {
 public:
  explicit Stage(engine::FrameHost& frames)
      : _tweens(frames), _animation(frames), _scenes(frames), _rendering(frames) {}

  engine::SceneHost& Scenes() { return _scenes; }

 private:
  engine::TweenHost _tweens;
  engine::AnimationHost _animation;
  engine::SceneHost _scenes;
  engine::RenderHost _rendering;
};

}  // namespace app
