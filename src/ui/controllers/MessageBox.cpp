#include "ui/controllers/MessageBox.h"

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/time/DateTimeUtils.h"
#include "engine/tween/Sequence.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/UiTweens.h"

namespace ui {

void MessageBox::Describe(engine::TypeBuilder<MessageBox>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &MessageBox::_view);
  t.Field("_message", &MessageBox::_message);
  t.Field("_confirmButton", &MessageBox::_confirmButton);
  t.Field("_cancelButton", &MessageBox::_cancelButton);
  t.Field("_closeButton", &MessageBox::_closeButton);
  t.Field("_confirmButtonText", &MessageBox::_confirmButtonText);
  t.Field("_cancelButtonText", &MessageBox::_cancelButtonText);
  t.Field("_canvasGroup", &MessageBox::_canvasGroup);
  t.Field("_closeAnimationTime", &MessageBox::_closeAnimationTime);
  t.Field("_closeAnimationDelayTime", &MessageBox::_closeAnimationDelayTime);
}

void MessageBox::OnCreate() {
  ConfirmButton().OnClick().Add(this, [this] { OnClick(_callbacks.Confirm); });
  CancelButton().OnClick().Add(this, [this] { OnClick(_callbacks.Cancel); });
  CloseButton().OnClick().Add(this, [this] { Close(_callbacks.Close); });
}

void MessageBox::SetMessage(const battle::MessageBoxConfiguration& configuration) {
  _message.Get()->SetString(configuration.Message);
  auto& label = *_message.Get()->Find<engine::Label>();
  if (!_fontStyle) _fontStyle = label.Style();
  label.SetStyle(configuration.MakeTextNormal ? engine::FontStyle() : *_fontStyle);
  const auto textOr = [](bool isOverridden, const engine::LocalizedString& text, const engine::LocalizedString& usual) {
    return isOverridden && !text.IsEmpty() ? text : usual;
  };
  ConfirmButton().SetName(textOr(configuration.OverrideConfirmButton, configuration.ConfirmButton, _confirmButtonText));
  CancelButton().SetName(textOr(configuration.OverrideCancelButton, configuration.CancelButton, _cancelButtonText));
  _disableClosingByConfirmOrCancelClick = configuration.DisableClosingByConfirmOrCancelClick;
  _autoCloseAt = configuration.AutoCloseAt;
}

void MessageBox::SetCallbacks(Callbacks callbacks) {
  _callbacks = std::move(callbacks);
  CancelButton().SetVisible(_callbacks.ShowCancelButton);
  CloseButton().SetVisible(_callbacks.ShowCloseButton);
}

void MessageBox::OnUpdate() {
  if (_autoCloseAt && core::DateTimeUtils::UtcNow() > *_autoCloseAt) Close({});
  // Short messages stand in the middle, longer ones read like a text.
  auto& label = *_message.Get()->Find<engine::Label>();
  label.SetAlignment(label.LineCount() > 1 ? engine::Alignment::MiddleLeft : engine::Alignment::MiddleCenter);
}

void MessageBox::OnClick(Callback callback) {
  if (!_disableClosingByConfirmOrCancelClick) return Close(std::move(callback));
  if (callback) callback();
}

void MessageBox::CloseManually() {
  if (_disableClosingByConfirmOrCancelClick) Close({});
}

void MessageBox::Close(Callback callback) {
  _autoCloseAt.reset();
  engine::CanvasGroup& group = *_canvasGroup.Get();
  group.SetInteractable(false);
  group.SetBlocksPointer(false);
  engine::Sequence(this)
      .Append(FadeTo(group, 0, _closeAnimationTime).SetEase(engine::Ease::OutSine))
      .Wait(_closeAnimationDelayTime)
      .Call([this, callback = std::move(callback)] {
        if (callback) callback();
        SetVisible(false);
        engine::CanvasGroup& shownAgain = *_canvasGroup.Get();
        shownAgain.SetAlpha(1);
        shownAgain.SetInteractable(true);
        shownAgain.SetBlocksPointer(true);
        if (const Callback onClose = std::exchange(_callbacks, {}).OnMessageClose) onClose();
      })
      .Play();
}

}  // namespace ui
