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

// A note at the edge of the screen, which slides in over the previous one. Pinned notes stay, others disappear.
class PinnedNotificationController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(PinnedNotificationController)

  struct Notification {
    std::string Description;
    bool IsDone = false;  // shows a tick
    bool IsPinned = false;
    float PauseTime = -1;  // seconds until the note disappears; below 0: the usual time
    std::function<void()> FinishAnimationCallback;
  };
  void ShowNotification(Notification notification);

 private:
  void Fill(const Notification& notification) const;

  engine::Ref<engine::Label> _description;
  engine::Ref<engine::SceneObject> _doneMark;
  engine::Ref<engine::SceneObject> _openMark;
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  engine::Ref<engine::RectTransform> _entry;  // its resting position is (0, 0)
  engine::Ease _animationEase = engine::Ease::OutSine;
  float _animationTime = 0.5f;  // seconds for each movement
  float _animationPauseTime = 3;

  engine::Tween _animationSequence;
};

}  // namespace ui
