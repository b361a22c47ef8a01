#pragma once

#include <functional>
#include <string>

#include "engine/tween/Tween.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class CanvasGroup;
class Label;
class RectTransform;
}  // namespace engine

namespace ui {

// A note at the edge of the screen that slides in over the former one. A pinned one stays, others go after a while.
class PinnedNotificationController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(PinnedNotificationController)

  struct Notification {
    std::string Description;
    bool IsDone = false;  // ticked off
    bool IsPinned = false;
    float PauseTime = -1;  // seconds for which it is shown; below 0 the usual time
    std::function<void()> FinishAnimationCallback;
  };
  void ShowNotification(Notification notification);

 private:
  void Fill(const Notification& notification) const;

  engine::Ref<engine::Label> _description;
  engine::Ref<engine::SceneObject> _doneMark;
  engine::Ref<engine::SceneObject> _openMark;
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  engine::Ref<engine::RectTransform> _entry;  // rests at (0, 0)
  engine::Ease _animationEase = engine::Ease::OutSine;
  float _animationTime = 0.5f;  // seconds of each movement
  float _animationPauseTime = 3;

  engine::Tween _animationSequence;
};

}  // namespace ui
