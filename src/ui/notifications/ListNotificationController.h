#pragma once

#include <vector>

#include "engine/tween/Tween.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"
#include "ui/notifications/NotificationController.h"

namespace engine {
class Image;
}

namespace ui {

// A list of notes that the player can open and close.
class ListNotificationController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ListNotificationController)

  void InjectFrom(engine::Scope& scope) override;
  // Clears the list.
  void InitializeFrom(NotificationController::IEventsHandler& eventsHandler);

  NotificationController& AddNotificationToScroll(const NotificationController::Data& data, size_t index);
  void RemoveNotification(NotificationController& notification);

  // The first note is hidden while it stands at the top of the screen.
  void ShowFirstNotification();
  void HideIfFirstNotification(const NotificationController::Data& data);

  bool IsExpand() const { return _isExpand; }
  void HideNotificationsList();
  void HideNotificationsListImmediate();

  void OnCreate() override;

 private:
  void ExpandNotificationsList();
  void Refresh();
  void Animate(float target);
  void SetInteractable(bool value) const;

  engine::Ref<ButtonController> _expandButton;
  engine::Ref<engine::SceneObject> _notificationsRoot;
  GrowOnlyBehaviourPool _notificationsPool;
  float _animationTime = 0.5f;  // seconds
  engine::Ease _animationEase = engine::Ease::InSine;
  engine::Ref<engine::CanvasGroup> _notificationsListCanvasGroup;
  engine::Ref<engine::Image> _notificationsListImage;

  std::vector<NotificationController*> _notifications;  // from the top
  NotificationController::IEventsHandler* _eventsHandler = nullptr;
  bool _isExpand = false;
  engine::Tween _animation;
};

}  // namespace ui
