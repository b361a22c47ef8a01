/*
 * Plays each note as one tween sequence: a visible old note leaves to the left, the new text is
 * filled in, the note slides to its resting place and waits. An unpinned note then sinks away and
 * is hidden. The callback comes last.
 */
#include "ui/tutorial/PinnedNotificationController.h"

#include "engine/tween/Sequence.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/UiTweens.h"

namespace ui {

void PinnedNotificationController::Describe(engine::TypeBuilder<PinnedNotificationController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &PinnedNotificationController::_view);
  t.Field("_description", &PinnedNotificationController::_description);
  t.Field("_doneMark", &PinnedNotificationController::_doneMark);
  t.Field("_openMark", &PinnedNotificationController::_openMark);
  t.Field("_canvasGroup", &PinnedNotificationController::_canvasGroup);
  t.Field("_entry", &PinnedNotificationController::_entry);
  t.Field("_animationEase", &PinnedNotificationController::_animationEase);
  t.Field("_animationTime", &PinnedNotificationController::_animationTime);
  t.Field("_animationPauseTime", &PinnedNotificationController::_animationPauseTime);
}

void PinnedNotificationController::ShowNotification(Notification notification) {
  // The old sequence has to end first. Otherwise both would move the same entry, and the old one's
  // final step could hide the new note.
  _animationSequence.Kill();
  engine::CanvasGroup& group = *_canvasGroup;
  engine::RectTransform& entry = *_entry;
  const engine::Vec2 size = entry.Size();
  engine::Sequence sequence(this);
  // Append starts a step after the previous ones and Join runs beside it, so fading and moving
  // take _animationTime together, not twice that.
  const auto move = [&](float alpha, engine::Vec2 to) {
    sequence.Append(FadeTo(group, alpha, _animationTime).SetEase(_animationEase));
    sequence.Join(MoveTo(entry, to, _animationTime).SetEase(_animationEase));
  };
  if (IsVisible()) move(0, {-size.x, 0});
  const bool isPinned = notification.IsPinned;
  // Only negative values select the usual pause; 0 means no wait at all.
  const float pause = notification.PauseTime < 0 ? _animationPauseTime : notification.PauseTime;
  // This runs after ShowNotification has returned, so the note is captured as a copy. Filling it
  // earlier would change the old note's text while it is still leaving. For an entry 300 wide, a
  // pinned note starts at x = -300, another at x = 300.
  sequence.Call([this, &entry, start = engine::Vec2{isPinned ? -size.x : size.x, 0}, notification] {
    Fill(notification);
    SetVisible(true);
    entry.SetAnchoredPosition(start);
  });
  move(1, {});
  sequence.Wait(pause);
  if (!isPinned) {
    move(0, {0, -size.y});
    sequence.Call([this] { SetVisible(false); });
  }
  // A pinned note is still visible at this point, an unpinned one is already hidden. With the
  // default times and no earlier note, that is after 0.5 + 3 = 3.5 seconds when pinned, and 4
  // seconds otherwise.
  if (notification.FinishAnimationCallback) sequence.Call(std::move(notification.FinishAnimationCallback));
  _animationSequence = sequence.Play();
}

void PinnedNotificationController::Fill(const Notification& notification) const {
  _description->SetText(notification.Description);
  _doneMark->SetActive(notification.IsDone);
  _openMark->SetActive(!notification.IsDone);
}

}  // namespace ui
