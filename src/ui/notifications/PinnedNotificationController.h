#pragma once

#include <functional>

#include "engine/tween/Tween.h"
#include "ui/notifications/NotificationController.h"

namespace engine {
class Sequence;
}

namespace ui {

// A note at the edge of the screen, which slides in over the previous one. Pinned notes stay, others disappear. A cover
// can take the note's place.
class PinnedNotificationController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(PinnedNotificationController)
  using Callback = std::function<void(const NotificationController::Data&)>;

  void InitializeFrom(NotificationController::IEventsHandler& eventsHandler);
  void Shutdown();

  struct Options {
    bool IsPinned = false;
    bool CoverLast = false;  // the cover comes when the note's time is over
    float PauseTime = -1;    // seconds that the note stays; below 0: the usual time
  };
  // Calls back when the note's time is over; at once for a note that looks like the one that is shown.
  void ShowNotification(const NotificationController::Data& notificationData, const Options& options,
                        const Callback& finishAnimationCallback = {});
  void HideNotification();
  void CoverPinnedNotification();
  // Shows the note at once; null hides the current one.
  void SetPinnedNotification(const NotificationController::Data* notificationData);

  const std::optional<NotificationController::Data>& GetCurrentData() const;
  bool IsCurrentData(const NotificationController::Data& notificationData) const;

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Move(engine::Sequence& sequence, float alpha, engine::Vec2 to) const;
  void SetCoverVisible(bool value) const;
  void AppendHide(engine::Sequence& sequence) const;
  void AppendCover(engine::Sequence& sequence) const;

  engine::Ref<NotificationController> _pinnedNotificationController;
  engine::Ref<engine::CanvasGroup> _notificationCover;  // may be null
  engine::Ease _animationEase = engine::Ease::OutSine;
  float _animationTime = 0.5f;  // seconds for each movement
  float _animationPauseTime = 3;

  engine::Tween _animationSequence;
};

}  // namespace ui
