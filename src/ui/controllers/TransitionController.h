#pragma once

#include <functional>

#include "engine/tween/Tween.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class CanvasGroup;
}

namespace ui {

// Covers the screen and uncovers it again, so that what is below changes unseen.
class TransitionController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(TransitionController)

  // Shows itself, and calls back when nothing else is to be seen any more.
  void FadeIn(std::function<void()> onFinished = {});
  // From where it is; then it hides.
  void FadeOut(std::function<void()> onFinished = {});
  // Hides it at once. What was to be called isn't.
  void Stop();

 private:
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  float _fadeInDuration = 0.5f;  // seconds
  float _fadeOutDuration = 0.5f;
  engine::Tween _fade;
};

}  // namespace ui
