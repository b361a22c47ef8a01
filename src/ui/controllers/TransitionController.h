#pragma once

#include <functional>

#include "engine/tween/Tween.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class CanvasGroup;
}

namespace ui {

// Covers the screen and uncovers it again, so that the player doesn't see the changes below.
class TransitionController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(TransitionController)

  // Covers the screen, and calls back when the cover is complete.
  void FadeIn(std::function<void()> onFinished = {});
  // Uncovers the screen, beginning with the current state, then hides this controller.
  void FadeOut(std::function<void()> onFinished = {});
  // Hides the controller at once, and drops the callbacks.
  void Stop();

 private:
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  float _fadeInDuration = 0.5f;  // seconds
  float _fadeOutDuration = 0.5f;
  engine::Tween _fade;
};

}  // namespace ui
