#pragma once

#include <functional>

#include "engine/scene/Ref.h"
#include "engine/tween/Tween.h"

namespace engine {
class CanvasGroup;
}

namespace ui {

// Fades a part of a screen out and in again, so that its content changes unseen. A described field of whoever changes
// it.
class FadeAnimation final {
 public:
  ENGINE_RECORD(FadeAnimation)

  // Calls when nothing is to be seen: at once without a group. What was playing before is dropped, with its call.
  void Play(std::function<void()> change);
  // Drops it as well, and shows the part.
  void ForceShow();

 private:
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  float _delay = 0;  // seconds
  float _fadeTime = 0.3f;
  engine::Ease _hideEase = engine::Ease::OutSine;
  engine::Ease _showEase = engine::Ease::InQuart;
  engine::Tween _tween;
};

}  // namespace ui
