/*
 * Leads the banner through its animations and binds the view data to its widgets. Play keeps a
 * single animation current: a change of Visible starts the first one, and the template's
 * animations call back into the view, which then picks the next one or passes the end on to the
 * view data. A tap goes through OnClose, which shortens whatever phase the banner is in. When the
 * object is disabled, the running animation stops where it is, and it goes on when the object is
 * enabled again.
 */
#include "ui/voices/NpcMessageView.h"

#include "engine/types/TypeBuilder.h"
#include "ui/framework/animation/TextAnimators.h"

namespace ui {

void NpcMessageView::Describe(engine::TypeBuilder<NpcMessageView>& t) {
  t.Base<BaseView>();
  t.Field("_name", &NpcMessageView::_name);
  t.Field("_nameVisibility", &NpcMessageView::_nameVisibility);
  t.Field("_message", &NpcMessageView::_message);
  t.Field("_portrait", &NpcMessageView::_portrait);
  t.Field("_okButton", &NpcMessageView::_okButton);
  t.Field("_okButtonVisibility", &NpcMessageView::_okButtonVisibility);
  t.Field("_okButtonGuideline", &NpcMessageView::_okButtonGuideline);
  t.Field("_enterAnimation", &NpcMessageView::_enterAnimation);
  t.Field("_showUntilClosedAnimation", &NpcMessageView::_showUntilClosedAnimation);
  t.Field("_pauseAndShowExitAnimation", &NpcMessageView::_pauseAndShowExitAnimation);
  t.Field("_exitAnimation", &NpcMessageView::_exitAnimation);
  t.Field("_textAnimator", &NpcMessageView::_textAnimator);
  t.Method("Close", &NpcMessageView::Close);
  t.Method("EnterAnimationFinished", &NpcMessageView::EnterAnimationFinished);
  t.Method("SetHideAfterPress", &NpcMessageView::SetHideAfterPress);
  t.Method("MessageSeen", &NpcMessageView::MessageSeen);
}

void NpcMessageView::Initialize(NpcMessageViewData& viewData) {
  _name.Bind(viewData.Name);
  _nameVisibility.Bind(viewData.HasName);
  _message.Bind(viewData.Message);
  _portrait.Bind(viewData.NpcPicture);
  _okButton.Bind(_closeMessageCommand);
  _okButtonVisibility.Bind(viewData.OkButtonVisible);
  _okButtonGuideline.Bind(viewData.GuideOkButton);
  _closing = _closeMessageCommand.Subscribe([this](Unit) { OnClose(); });
  // A new time that comes while this animation runs starts it again with the full pause. With 2 of
  // 3 seconds gone, a change to 5 keeps the message for 5 more seconds.
  _showTimeChanges = viewData.ShowTime.Subscribe([this](float seconds) {
    engine::SequencePlayer& pause = *_pauseAndShowExitAnimation;
    pause.SetStepLength(0, seconds);
    if (pause.IsPlaying()) Play(_pauseAndShowExitAnimation);
  });
  _visibleChanges = viewData.Visible.Subscribe([this](bool isVisible) {
    Play(isVisible ? _enterAnimation : nullptr);
    // Play(nullptr) just stops the animation where it is, so the view has to be hidden separately.
    if (!isVisible) SetVisible(false);
  });
}

void NpcMessageView::Cleanup(NpcMessageViewData&) {
  Play(nullptr);
  _closing.End();
  _showTimeChanges.End();
  _visibleChanges.End();
  _name.Clear();
  _nameVisibility.Clear();
  _message.Clear();
  _portrait.Clear();
  _okButton.Clear();
  _okButtonVisibility.Clear();
  _okButtonGuideline.Clear();
}

// Plays an animation from its start, in place of the current one.
void NpcMessageView::Play(const engine::Ref<engine::SequencePlayer>& animation) {
  if (engine::SequencePlayer* former = _animation.Get()) former->Pause();
  // Both flags describe the animation that is being left. If they stayed, the first tap on the
  // next banner could hide it at once.
  _hidesAfterPress = _isWaiting = false;
  _animation = animation;
  if (engine::SequencePlayer* next = _animation.Get()) next->Restart();
  if (!Object().IsActiveInHierarchy()) OnDisable();  // a message box is in front
}

void NpcMessageView::OnDisable() {
  engine::SequencePlayer* animation = _animation.Get();
  // Marks just an animation that was running, so that OnEnable doesn't start one that had already
  // ended.
  _isWaiting = animation && animation->IsPlaying();
  if (_isWaiting) animation->Pause();
}
void NpcMessageView::OnEnable() {
  if (std::exchange(_isWaiting, false)) _animation->Play();
}

void NpcMessageView::EnterAnimationFinished() {
  // With an OK button, the message stays until OnClose starts the exit. Without one, the timed
  // animation brings both the pause and the exit.
  if (ViewData()) Play(ViewData()->OkButtonVisible.Value() ? _showUntilClosedAnimation : _pauseAndShowExitAnimation);
}

void NpcMessageView::MessageSeen() {
  if (ViewData()) ViewData()->MessageSeen();
}

void NpcMessageView::OnClose() {
  if (_animation == _enterAnimation) _animation->Complete();  // its end starts the next animation
  if (_textAnimator->IsAnimating()) {
    _textAnimator->SkipAnimation();
    ViewData()->ShowFingerHint();
  } else if (_hidesAfterPress || _animation == _exitAnimation) {
    // The timed animation holds its exit within itself, so comparing with _exitAnimation isn't
    // enough: SetHideAfterPress marks that part.
    _animation->Complete();  // its end reports the message as seen
  } else {
    Play(_exitAnimation);
  }
}

}  // namespace ui
