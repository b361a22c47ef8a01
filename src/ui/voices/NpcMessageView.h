#pragma once

#include <functional>

#include "engine/tween/SequencePlayer.h"
#include "ui/framework/Bindings.h"

namespace ui {

class TextAnimator;

struct NpcMessageViewData {
  Property<engine::LocalizedString> Name;  // empty when nobody in particular speaks
  Property<bool> HasName{Name, [](const engine::LocalizedString& name) { return !name.IsEmpty(); }};
  Property<engine::LocalizedString> Message;
  Property<SpriteData> NpcPicture;
  Property<bool> Visible;
  Property<float> ShowTime;        // seconds for which it stays, once it is all there
  Property<bool> OkButtonVisible;  // it stays until the player closes it
  Property<bool> GuideOkButton;
  std::function<void()> ShowFingerHint = [] {};  // the player wants to go on
  std::function<void()> MessageSeen = [] {};
};

// The banner on which somebody speaks to the player: the words appear letter by letter. The first tap shows them all,
// the second closes it, the third hides it at once. Covered by another screen, it waits.
class NpcMessageView final : public BoundView<NpcMessageViewData> {
 public:
  ENGINE_TYPE(NpcMessageView)

  // As the button does.
  void Close() { _closeMessageCommand.OnNext(); }

  // For the animations of its template: the banner has come, is on its way out by itself, and is gone.
  void EnterAnimationFinished();
  void SetHideAfterPress() { _hidesAfterPress = true; }
  void MessageSeen();

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Initialize(NpcMessageViewData& viewData) override;
  void Cleanup(NpcMessageViewData& viewData) override;
  void Play(const engine::Ref<engine::SequencePlayer>& animation);
  void OnClose();

  LocalizedTextBinding _name;
  BaseViewBinding _nameVisibility;
  LocalizedTextBinding _message;
  SpriteBinding _portrait;
  ButtonBinding _okButton;
  BaseViewBinding _okButtonVisibility;
  BaseViewBinding _okButtonGuideline;
  engine::Ref<engine::SequencePlayer> _enterAnimation;
  engine::Ref<engine::SequencePlayer> _showUntilClosedAnimation;
  engine::Ref<engine::SequencePlayer> _pauseAndShowExitAnimation;  // its first step is the pause
  engine::Ref<engine::SequencePlayer> _exitAnimation;
  engine::Ref<TextAnimator> _textAnimator;

  Property<Unit> _closeMessageCommand;
  engine::Subscription _closing;
  engine::Subscription _visibleChanges;
  engine::Subscription _showTimeChanges;
  engine::Ref<engine::SequencePlayer> _animation;  // the present one
  bool _hidesAfterPress = false;
  bool _isWaiting = false;  // covered by another screen
};

}  // namespace ui
