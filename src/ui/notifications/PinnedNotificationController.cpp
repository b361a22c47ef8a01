/*
 * Animates one note view and an optional cover, with one sequence of tweens at a time. Methods
 * that show, hide or cover the note first kill the running sequence, then build a new one from the
 * steps at the end and keep it in _animationSequence, where disabling pauses it and enabling
 * resumes it. The old and the new note share the view, so the new record is loaded by a step
 * inside the sequence, after the old note has slid out.
 */
#include "ui/notifications/PinnedNotificationController.h"

#include "engine/tween/Sequence.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/UiTweens.h"

namespace ui {

using engine::RectTransform;
using engine::Sequence;
using engine::Vec2;

void PinnedNotificationController::Describe(engine::TypeBuilder<PinnedNotificationController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &PinnedNotificationController::_view);
  t.Field("_pinnedNotificationController", &PinnedNotificationController::_pinnedNotificationController);
  t.Field("_notificationCover", &PinnedNotificationController::_notificationCover);
  t.Field("_animationEase", &PinnedNotificationController::_animationEase);
  t.Field("_animationTime", &PinnedNotificationController::_animationTime);
  t.Field("_animationPauseTime", &PinnedNotificationController::_animationPauseTime);
}

void PinnedNotificationController::OnCreate() {
  // A record set before creation keeps its note visible; only a view without one is hidden.
  if (!GetCurrentData()) _pinnedNotificationController->SetVisible(false);
  SetCoverVisible(false);
}
void PinnedNotificationController::OnEnable() {
  if (_animationSequence.IsActive()) _animationSequence.Play();
}
void PinnedNotificationController::OnDisable() {
  _animationSequence.Pause();
}

void PinnedNotificationController::InitializeFrom(NotificationController::IEventsHandler& eventsHandler) {
  _pinnedNotificationController->SetEventsHandler(&eventsHandler);
  _pinnedNotificationController->SetVisible(false);
}

void PinnedNotificationController::Shutdown() {
  _pinnedNotificationController->SetEventsHandler(nullptr);
  _animationSequence.Kill();
}

const std::optional<NotificationController::Data>& PinnedNotificationController::GetCurrentData() const {
  return _pinnedNotificationController->GetData();
}

bool PinnedNotificationController::IsCurrentData(const NotificationController::Data& notificationData) const {
  return GetCurrentData() && GetCurrentData()->IsCompareView(notificationData);
}

void PinnedNotificationController::ShowNotification(const NotificationController::Data& notificationData,
                                                    const Options& options, const Callback& finishAnimationCallback) {
  NotificationController& entry = *_pinnedNotificationController;
  const bool isReplacing = entry.IsVisible();
  // A note with the same look only swaps the reason: no sound, no movement, and a running sequence
  // goes on. The callback comes at once, so a caller that waits for it isn't held up.
  if (isReplacing && IsCurrentData(notificationData)) {
    entry.SetNotificationData(notificationData.NotificationData);
    if (finishAnimationCallback) finishAnimationCallback(notificationData);
    return;
  }
  // Two sequences would move the same view at once, so the old one has to end first.
  _animationSequence.Kill();
  entry.PlaySound();
  Sequence sequence(this);
  const float width = entry.ContentRect().Size().x;
  // SetCoverVisible sets the alpha to 0 or 1, so 0.5 tells a shown cover from a hidden one. The
  // cover leaves to the left before the note's steps start.
  if (_notificationCover && _notificationCover->Alpha() > 0.5f) {
    RectTransform& cover = *RectTransform::Of(_notificationCover->Object());
    sequence.Append(MoveTo(cover, {-width, 0}, _animationTime).SetEase(_animationEase));
    sequence.Call([this] { SetCoverVisible(false); });
  }
  if (isReplacing) {
    // The killed sequence may have left the old note half faded or off its place, so it is put at
    // rest before it slides out.
    entry.ContentRoot().SetAlpha(1);
    entry.ContentRect().SetAnchoredPosition({});
    Move(sequence, 0, {-width, 0});
  }
  // This step runs later, so it holds the record by value; the caller's reference may be gone by
  // then. With a width of 400 a pinned note starts at -400 and another at 400, and both move to 0.
  sequence.Call([&entry, notificationData, start = Vec2{options.IsPinned ? -width : width, 0}] {
    entry.InitializeFrom(notificationData);
    entry.SetVisible(true);
    entry.ContentRoot().SetAlpha(0);
    entry.ContentRect().SetAnchoredPosition(start);
  });
  Move(sequence, 1, {});
  // Only a negative time means the usual one; 0 is a real value and leaves no pause. With the
  // default times, an unpinned note that replaces nothing takes 0.5 s in, 3 s of rest and 0.5 s
  // out: 4 s until the callback.
  sequence.Wait(options.PauseTime < 0 ? _animationPauseTime : options.PauseTime);
  // CoverLast hides even a pinned note, since the cover takes its place.
  if (!options.IsPinned || options.CoverLast) AppendHide(sequence);
  if (options.CoverLast) AppendCover(sequence);
  if (finishAnimationCallback)
    sequence.Call([finishAnimationCallback, notificationData] { finishAnimationCallback(notificationData); });
  _animationSequence = sequence.Play();
}

void PinnedNotificationController::HideNotification() {
  // Killed before the test, so that a note which is still waiting for its turn in the sequence is
  // cancelled as well.
  _animationSequence.Kill();
  if (!_pinnedNotificationController->IsVisible()) return;
  Sequence sequence(this);
  AppendHide(sequence);
  _animationSequence = sequence.Play();
}

void PinnedNotificationController::CoverPinnedNotification() {
  _animationSequence.Kill();
  Sequence sequence(this);
  if (_pinnedNotificationController->IsVisible()) AppendHide(sequence);
  AppendCover(sequence);
  _animationSequence = sequence.Play();
}

void PinnedNotificationController::SetPinnedNotification(const NotificationController::Data* notificationData) {
  _animationSequence.Kill();
  NotificationController& entry = *_pinnedNotificationController;
  entry.SetVisible(notificationData);
  if (!notificationData) return;
  entry.InitializeFrom(*notificationData);
  // Undoes whatever fade and offset a killed sequence has left behind.
  entry.ContentRoot().SetAlpha(1);
  entry.ContentRect().SetAnchoredPosition({});
}

// --- Steps of the animations

void PinnedNotificationController::SetCoverVisible(bool value) const {
  if (!_notificationCover) return;
  _notificationCover->SetAlpha(value ? 1 : 0);
  // Follows the alpha, so an invisible cover doesn't catch the taps meant for the note.
  _notificationCover->SetBlocksPointer(value);
}

void PinnedNotificationController::Move(Sequence& sequence, float alpha, Vec2 to) const {
  const NotificationController& entry = *_pinnedNotificationController;
  // The fade is appended and the movement joined to it, so both run together and take one
  // _animationTime, not two.
  sequence.Append(FadeTo(entry.ContentRoot(), alpha, _animationTime).SetEase(_animationEase));
  sequence.Join(MoveTo(entry.ContentRect(), to, _animationTime).SetEase(_animationEase));
}

void PinnedNotificationController::AppendHide(Sequence& sequence) const {
  NotificationController& entry = *_pinnedNotificationController;
  // Slides down by the note's own height. The view counts as visible until the movement is over,
  // so a ShowNotification in the meantime treats it as a note to replace.
  Move(sequence, 0, {0, -entry.ContentRect().Size().y});
  sequence.Call([&entry] { entry.SetVisible(false); });
}

void PinnedNotificationController::AppendCover(Sequence& sequence) const {
  if (!_notificationCover) return;
  RectTransform& cover = *RectTransform::Of(_notificationCover->Object());
  sequence.Call([this, &cover] {
    // Placed when the step runs, not when the sequence is built, because a cover that is still
    // shown must not jump away during the steps before.
    cover.SetAnchoredPosition({-cover.Size().x, 0});
    SetCoverVisible(true);
  });
  sequence.Append(MoveTo(cover, {}, _animationTime).SetEase(_animationEase));
}

}  // namespace ui
