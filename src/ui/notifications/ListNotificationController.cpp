/*
 * Shows notifications in a list that a button folds open and shut. The owner chooses the position
 * of each entry; entries come from a pool, and _notifications keeps pointers to them in order.
 * Changes to the entries end in Refresh, which shows the button only while there is something to
 * unfold and otherwise closes the list. InitializeFrom has to run before the first entry is added,
 * since an entry gets the events handler when it is made.
 */
#include "ui/notifications/ListNotificationController.h"

#include <algorithm>

#include "engine/scope/Scope.h"
#include "engine/tween/Sequence.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

void ListNotificationController::Describe(engine::TypeBuilder<ListNotificationController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ListNotificationController::_view);
  t.Field("_expandButton", &ListNotificationController::_expandButton);
  t.Field("_notificationsRoot", &ListNotificationController::_notificationsRoot);
  t.Field("_notificationsPool", &ListNotificationController::_notificationsPool);
  t.Field("_animationTime", &ListNotificationController::_animationTime);
  t.Field("_animationEase", &ListNotificationController::_animationEase);
  t.Field("_notificationsListCanvasGroup", &ListNotificationController::_notificationsListCanvasGroup);
  t.Field("_notificationsListImage", &ListNotificationController::_notificationsListImage);
}

void ListNotificationController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _notificationsPool.SetContainer(scope);
}

void ListNotificationController::OnCreate() {
  _expandButton->OnClick().Add(this, [this] {
    if (_isExpand) return HideNotificationsList();
    ExpandNotificationsList();
  });
  // Starts folded, without an animation; Refresh then hides the button, as there are no entries
  // yet.
  HideNotificationsListImmediate();
  Refresh();
}

void ListNotificationController::InitializeFrom(NotificationController::IEventsHandler& eventsHandler) {
  // Entries of an earlier use still have the old handler, so all are removed. RemoveNotification
  // shortens the list each time, which ends the loop.
  _eventsHandler = &eventsHandler;
  while (!_notifications.empty()) RemoveNotification(*_notifications.back());
}

// --- Notifications

NotificationController& ListNotificationController::AddNotificationToScroll(const NotificationController::Data& data,
                                                                            size_t index) {
  auto& notification = _notificationsPool.Instantiate<NotificationController>(*_notificationsRoot);
  notification.SetEventsHandler(_eventsHandler);
  notification.InitializeFrom(data);
  notification.Object().SetSiblingIndex(index);
  // An index past the end means the end: with two entries, 5 becomes 2.
  index = std::min(index, _notifications.size());
  _notifications.insert(_notifications.begin() + static_cast<ptrdiff_t>(index), &notification);
  // An entry from the pool may have been hidden by HideIfFirstNotification in its last use.
  notification.SetVisible(true);
  Refresh();
  return notification;
}

void ListNotificationController::RemoveNotification(NotificationController& notification) {
  // Forgets the pointer before the object goes back to the pool, so that Refresh doesn't meet it.
  std::erase(_notifications, &notification);
  _notificationsPool.Destroy(notification.Object());
  Refresh();
}

void ListNotificationController::ShowFirstNotification() {
  if (_notifications.empty()) return;
  _notifications.front()->SetVisible(true);
  Refresh();
}

void ListNotificationController::HideIfFirstNotification(const NotificationController::Data& data) {
  // The entry stays in the list and is only hidden, until ShowFirstNotification makes it visible
  // again.
  if (_notifications.empty() || !_notifications.front()->GetData()->IsCompareView(data)) return;
  _notifications.front()->SetVisible(false);
  Refresh();
}

void ListNotificationController::Refresh() {
  // Only a first entry gets hidden, so two or more always give something to unfold. A single one
  // counts only while visible: if it is hidden, the button goes and an open list closes.
  const bool hasNotes = _notifications.size() > 1 || (_notifications.size() == 1 && _notifications[0]->IsVisible());
  _expandButton->SetVisible(hasNotes);
  if (!hasNotes && _isExpand) HideNotificationsList();
}

// --- Opening and closing

void ListNotificationController::ExpandNotificationsList() {
  if (_notifications.empty()) return HideNotificationsList();
  // Set before Animate, which reads it to decide whether the list takes input at the end.
  _isExpand = true;
  Animate(1);
}

void ListNotificationController::HideNotificationsList() {
  _isExpand = false;
  // Closing stops the input at once, whereas opening allows it only when the animation is over.
  SetInteractable(false);
  Animate(0);
}

void ListNotificationController::HideNotificationsListImmediate() {
  _isExpand = false;
  // Stopped first, or a running animation would overwrite the values set below.
  _animation.Kill();
  _notificationsListCanvasGroup->SetAlpha(0);
  _notificationsListImage->SetFillAmount(0);
  SetInteractable(false);
}

void ListNotificationController::Animate(float target) {
  // Ends the animation under way, so that two of them don't drive the same alpha and fill.
  _animation.Kill();
  engine::Sequence sequence(this);
  sequence.Append(FadeTo(*_notificationsListCanvasGroup, target, _animationTime).SetEase(_animationEase));
  sequence.Join(FillTo(*_notificationsListImage, target, _animationTime).SetEase(_animationEase));
  if (_isExpand) sequence.Call([this] { SetInteractable(true); });
  _animation = sequence.Play();
}

// Both go together: a list with alpha 0 that still blocked the pointer would catch taps meant for
// what lies behind it.
void ListNotificationController::SetInteractable(bool value) const {
  _notificationsListCanvasGroup->SetInteractable(value);
  _notificationsListCanvasGroup->SetBlocksPointer(value);
}

}  // namespace ui
