#pragma once

#include "engine/anim/AnimatedComponent.h"
#include "engine/audio/AudioHost.h"
#include "engine/render/RenderHost.h"
#include "engine/scene/SceneHost.h"
#include "engine/tween/TweenHost.h"
#include "engine/ui/UiHost.h"

namespace app {

// Runs the steps of scenes in the frames of the process. Create it after the frame host, the asset service, the input
// devices and the drawing backend, and destroy it before them.
class Stage {
 public:
  explicit Stage(engine::FrameHost& frames)
      : _tweens(frames), _animation(frames), _scenes(frames), _sound(frames), _rendering(frames), _ui(frames) {}

  engine::SceneHost& Scenes() { return _scenes; }

 private:
  engine::TweenHost _tweens;
  engine::AnimationHost _animation;
  engine::SceneHost _scenes;
  engine::AudioHost _sound;
  engine::RenderHost _rendering;
  engine::UiHost _ui;
};

}  // namespace app
