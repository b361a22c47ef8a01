/*
 * Fills a message box with text, an item or a sprite, buttons and callbacks, and fades it out once
 * it is answered or its time is up. SetMessage resets the previous message's settings before it
 * applies new ones. A click publishes its scripting events, then normally goes through Close,
 * which runs the click's callback after the fade and hides the box through SetVisible.
 * SetVisible(false) drops the callbacks, so they have to be set again for the next message.
 */
#include "ui/controllers/MessageBox.h"

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "battle/client/photostudio/IPhotoStudio.h"
#include "core/events/EventManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/anim/ClipPlayer.h"
#include "engine/scope/Scope.h"
#include "engine/tween/Sequence.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/UiTweens.h"
#include "meta/guidance/GuidanceEvents.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

void MessageBox::Describe(engine::TypeBuilder<MessageBox>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &MessageBox::_view);
  t.Field("_message", &MessageBox::_message);
  t.Field("_confirmButton", &MessageBox::_confirmButton);
  t.Field("_cancelButton", &MessageBox::_cancelButton);
  t.Field("_closeButton", &MessageBox::_closeButton);
  t.Field("_confirmButtonStyle", &MessageBox::_confirmButtonStyle);
  t.Field("_cancelButtonStyle", &MessageBox::_cancelButtonStyle);
  t.Field("_confirmOnClose", &MessageBox::_confirmOnClose);
  t.Field("_confirmButtonText", &MessageBox::_confirmButtonText);
  t.Field("_cancelButtonText", &MessageBox::_cancelButtonText);
  t.Field("_assetImageController", &MessageBox::_assetImageController);
  t.Field("_itemView", &MessageBox::_itemView);
  t.Field("_disableAutoAlignment", &MessageBox::_disableAutoAlignment);
  t.Field("_animator", &MessageBox::_animator);
  t.Field("_canvasGroup", &MessageBox::_canvasGroup);
  t.Field("_nestedCanvasGroups", &MessageBox::_nestedCanvasGroups);
  t.Field("_closeAnimationTime", &MessageBox::_closeAnimationTime);
  t.Field("_closeAnimationDelayTime", &MessageBox::_closeAnimationDelayTime);
  t.Field("_closeAnimationEase", &MessageBox::_closeAnimationEase);
}

void MessageBox::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager);
  // Optional: without a photo studio SetItem still shows or hides the item view, but requests no
  // icon.
  _photoStudioManager = scope.TryGet<battle::IPhotoStudio>();
}

void MessageBox::OnCreate() {
  ConfirmButton().OnClick().Add(this, [this] {
    // The fade-out takes time, so a second click during it must not publish the events again.
    if (_isClosing) return;
    if (_eventManager) ButtonScriptingEvents::OnConfirm(_onButtonClickEvents, *_eventManager);
    OnClick(_openUrlOnConfirm, _callbacks.Confirm);
  });
  CancelButton().OnClick().Add(this, [this] {
    if (_isClosing) return;
    if (_eventManager) ButtonScriptingEvents::OnCancel(_onButtonClickEvents, *_eventManager);
    OnClick(_openUrlOnCancel, _callbacks.Cancel);
  });
  CloseButton().OnClick().Add(this, [this] {
    if (_isClosing) return;
    if (_eventManager) ButtonScriptingEvents::OnClose(_onButtonClickEvents, *_eventManager);
    // Closes the box even when _disableClosingByConfirmOrCancelClick is set; that flag concerns
    // the other two buttons.
    Close(_callbacks.Close);
  });
}

// --- Message

void MessageBox::SetMessage(const std::string& message) {
  _message->SetEnabled(false);  // otherwise it would overwrite this text
  MessageLabel().SetText(message);
  Reset();
}

void MessageBox::SetMessage(const engine::LocalizedString& message) {
  _message->SetString(message);
  _message->SetEnabled(true);
  Reset();
}

void MessageBox::Reset() {
  _disableClosingByConfirmOrCancelClick = false;
  // Saved only once, at the first reset, before a configuration can replace the style. Later
  // resets return to this one.
  if (!_fontStyle) _fontStyle = MessageLabel().Style();
  MessageLabel().SetStyle(*_fontStyle);
  SetConfirmButtonText({});
  SetCancelButtonText({});
  _guideConfirmButton = false;
  _confirmOnClose->SetEnabled(true);
  SetItem(nullptr);
  SetSprite({}, {});
}

void MessageBox::SetMessage(const battle::MessageBoxConfiguration& configuration) {
  // Both branches run Reset, so the settings below have to come after it or they would be lost.
  // With an empty message the label isn't written; SetVisible(false) has already emptied it.
  if (configuration.Message.IsEmpty()) {
    Reset();
  } else {
    SetMessage(configuration.Message);
  }
  _disableClosingByConfirmOrCancelClick = configuration.DisableClosingByConfirmOrCancelClick;
  if (configuration.MakeTextNormal) MessageLabel().SetStyle(engine::FontStyle());
  // SetCallbacks sets the button styles too, so whichever of the two is called last decides.
  SetButtonStyles(configuration.ConfirmButtonStyleId, configuration.CancelButtonStyleId);
  if (configuration.OverrideConfirmButton) SetConfirmButtonText(configuration.ConfirmButton);
  if (configuration.OverrideCancelButton) SetCancelButtonText(configuration.CancelButton);
  _guideConfirmButton = configuration.GuideConfirmButton;
  _confirmOnClose->SetEnabled(!configuration.ConfirmByButtonOnly);
  if (configuration.Item) {
    SetItem(configuration.Item.get());
  } else {
    SetSprite(configuration.SpriteName, configuration.SpriteAtlasName);
  }
  // Replaces a time set earlier through AutoCloseAt, so call that after this method.
  _autoCloseTime = configuration.AutoCloseAt;
}

void MessageBox::SetItem(const items::Item* item) const {
  BaseView* view = _itemView.Get();
  auto* icon = dynamic_cast<battle::IIconListener*>(view);
  if (!icon) return;
  view->SetVisible(item != nullptr);
  if (!_photoStudioManager) return;
  // Withdraws the request for the previous item, whose icon is no longer wanted.
  if (!item) return _photoStudioManager->CancelRequestForItemView(*icon);
  icon->SetBusyIndicatorVisible(false);
  _photoStudioManager->SetItemIcon(item, *icon, true);
}

void MessageBox::SetSprite(const std::string& spriteName, const std::string& atlasName) const {
  AssetImageController* image = _assetImageController.Get();
  if (!image) return;
  // A name that is empty or consists only of spaces counts as no sprite: the image is hidden and
  // nothing is loaded.
  const bool isBlank = spriteName.find_first_not_of(' ') == std::string::npos;
  image->SetVisible(!isBlank);
  if (!isBlank) image->InitializeFrom(atlasName, spriteName);
}

void MessageBox::SetConfirmButtonText(const engine::LocalizedString& text) const {
  // An empty text brings back the button's default text, which is how Reset undoes an override.
  ConfirmButton().SetName(text.IsEmpty() ? _confirmButtonText : text);
}

void MessageBox::SetCancelButtonText(const engine::LocalizedString& text) const {
  CancelButton().SetName(text.IsEmpty() ? _cancelButtonText : text);
}

void MessageBox::SetOperationInProgressOnConfirmButton(bool inProgress) const {
  ConfirmButton().SetOperationInProgress(inProgress);
}

void MessageBox::SetButtonStyles(int32_t confirm, int32_t cancel) const {
  _confirmButtonStyle.SetValue(confirm);
  _cancelButtonStyle.SetValue(cancel);
}

// --- Callbacks

void MessageBox::SetCallbacks(Callbacks callbacks) {
  _callbacks = std::move(callbacks);
  SetButtonStyles(_callbacks.ConfirmButtonStyle, _callbacks.CancelButtonStyle);
  CancelButton().SetVisible(_callbacks.ShowCancelButton);
  CloseButton().SetVisible(_callbacks.ShowCloseButton);
}

void MessageBox::SetAdditionalCallbacks(ButtonScriptingEvents::Configuration onButtonClickEvents) {
  _onButtonClickEvents = std::move(onButtonClickEvents);
}

void MessageBox::SetOpenUrlOnClick(std::string openUrlOnConfirm, std::string openUrlOnCancel) {
  _openUrlOnConfirm = std::move(openUrlOnConfirm);
  _openUrlOnCancel = std::move(openUrlOnCancel);
}

void MessageBox::OnClick(const std::string& openUrl, const Callback& callback) {
  if (_eventManager && !openUrl.empty()) _eventManager->Publish(meta::OpenUrlButtonScriptingEventArgsArgs(openUrl));
  // If closing is allowed, the callback waits for the end of the fade. Otherwise it runs at once
  // and the box stays open until CloseManually, the close button, the automatic closing or a
  // direct SetVisible(false).
  if (!_disableClosingByConfirmOrCancelClick) return Close(callback);
  if (const Callback call = callback) call();  // a copy: the call may close the box
}

MessageBox& MessageBox::AutoCloseAt(engine::UtcTime time) {
  _autoCloseTime = time;
  return *this;
}

void MessageBox::CloseManually() {
  // Works only for boxes that their confirm and cancel buttons don't close; for others it does
  // nothing.
  if (_disableClosingByConfirmOrCancelClick) Close({});
}

// --- Opening and closing

void MessageBox::OnEnable() {
  AlignText();
  if (engine::ClipPlayer* animator = _animator.Get()) animator->Play();
  ConfirmButton().SetGuidelineVisible(_guideConfirmButton, nullptr);  // again after another screen has covered the box
}

void MessageBox::OnDisable() {
  // A box that is disabled halfway through its opening would otherwise keep a partial
  // transparency.
  DisableShowAnimation();
}

void MessageBox::OnUpdate() {
  // Runs none of the button callbacks, but OnMessageClose still follows when the box is hidden.
  // Close clears the time, so this happens once.
  if (_autoCloseTime && core::DateTimeUtils::UtcNow() > *_autoCloseTime) Close({});
  AlignText();
}

void MessageBox::AlignText() {
  engine::Label& label = MessageLabel();
  const int lines = label.LineCount();
  // Realigns only when the number of lines has changed. Going from 1 to 3, the exchange returns 1
  // and the text moves left; in the next frame it returns 3 and the method stops here.
  if (_disableAutoAlignment || std::exchange(_cachedTextLineCount, lines) == lines) return;
  // A single line is centred, longer messages are aligned left.
  label.SetAlignment(lines > 1 ? engine::Alignment::MiddleLeft : engine::Alignment::MiddleCenter);
}

std::vector<engine::CanvasGroup*> MessageBox::CanvasGroups() const {
  std::vector<engine::CanvasGroup*> groups = {_canvasGroup.Get()};
  for (const auto& nested : _nestedCanvasGroups) groups.push_back(nested.Get());
  // Groups that aren't assigned are dropped, so callers can use each pointer unchecked.
  std::erase(groups, nullptr);
  return groups;
}

void MessageBox::DisableShowAnimation() {
  // The clips stop first, so that they don't overwrite the values set below.
  if (engine::ClipPlayer* animator = _animator.Get()) animator->StopAll();
  for (engine::CanvasGroup* group : CanvasGroups()) {
    group->SetAlpha(1);
    group->SetInteractable(true);
    group->SetBlocksPointer(true);
  }
}

void MessageBox::SetVisible(bool value) {
  // Showing the box during its fade-out cancels the fade, whose last step would hide the new
  // message.
  _closeSequence.Kill();
  _isClosing = false;
  DisableShowAnimation();
  AbstractController::SetVisible(value);
  if (value) return;
  _autoCloseTime.reset();
  _message->SetEnabled(false);
  MessageLabel().SetText({});  // the next message may have no text
  // The callbacks are emptied before this call, so OnMessageClose can set up the next message on
  // the same box without losing its callbacks. Hiding the box again doesn't repeat the call.
  if (const Callback onClose = std::exchange(_callbacks, {}).OnMessageClose) onClose();
}

// Fades the box out, then calls the callback. Does nothing when the box is already closing.
void MessageBox::Close(Callback callback) {
  if (std::exchange(_isClosing, true)) return;
  _autoCloseTime.reset();
  // Has to come before the loop, because it makes the groups interactive again.
  DisableShowAnimation();
  engine::Sequence sequence(this);
  sequence.Wait(0);
  for (engine::CanvasGroup* group : CanvasGroups()) {
    group->SetInteractable(false);
    group->SetBlocksPointer(false);
    sequence.Join(FadeTo(*group, 0, _closeAnimationTime).SetEase(_closeAnimationEase));
  }
  sequence.Wait(_closeAnimationDelayTime).Call([this, callback = std::move(callback)] {
    _closeSequence = {};  // this sequence is done: SetVisible mustn't kill it
    // The button's callback runs while the box is still visible. The hide that follows clears text
    // and callbacks and then runs OnMessageClose, so a follow-up message in this box belongs
    // there.
    if (callback) callback();
    SetVisible(false);
  });
  _closeSequence = sequence.Play();
}

}  // namespace ui
