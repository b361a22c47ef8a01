#pragma once

#include <functional>

#include "engine/tween/SequencePlayer.h"
#include "ui/controllers/Bindings.h"

namespace ui {

class TextAnimator;

struct NpcMessageViewData {
  Property<engine::LocalizedString> Name;  // empty without a sender
  Property<bool> HasName{Name, [](const engine::LocalizedString& name) { return !name.IsEmpty(); }};
  Property<engine::LocalizedString> Message;
  Property<SpriteData> NpcPicture;
  Property<bool> Visible;
  Property<float> ShowTime;        // seconds for which the complete message stays
  Property<bool> OkButtonVisible;  // the message stays until the player closes it
  Property<bool> GuideOkButton;
  std::function<void()> ShowFingerHint = [] {};  // called when the player wants to continue
  std::function<void()> MessageSeen = [] {};
};

// The banner with a character's message. The text appears letter by letter. The first tap completes the text, the
// second closes the banner, the third hides it at once. While another screen covers the banner, it waits.
class NpcMessageView final : public BoundView<NpcMessageViewData> {
 public:
  ENGINE_TYPE(NpcMessageView)

  // Closes the banner like its button.
  void Close() { _closeMessageCommand.OnNext(); }

  // Called by the template's animations: when the banner has appeared, begins to disappear, and has disappeared.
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
  engine::Ref<engine::SequencePlayer> _animation;  // the running animation
  bool _hidesAfterPress = false;
  bool _isWaiting = false;  // another screen covers the banner
};

}  // namespace ui
