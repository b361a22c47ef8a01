/*
 * Shows a message in a box that fades in and out, and closes by a click on its button, by a timer
 * or by a call. ShowHint stores the settings and fills the label, then SetVisible stops the
 * running animation and starts Show or Hide. Both build a sequence that is kept in _sequence, so
 * that it can be paused and replaced. The timer is separate and ends in SetVisible(false), too.
 */
#include "ui/controllers/HintBoxController.h"

#include "engine/tween/Sequence.h"
#include "engine/tween/TransformTweens.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/UiTweens.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

void HintBoxController::Describe(engine::TypeBuilder<HintBoxController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &HintBoxController::_view);
  t.Field("_label", &HintBoxController::_label);
  t.Field("_button", &HintBoxController::_button);
  t.Field("_canvasGroup", &HintBoxController::_canvasGroup);
  t.Field("_labelCanvasGroup", &HintBoxController::_labelCanvasGroup);
  t.Field("_buttonCanvasGroup", &HintBoxController::_buttonCanvasGroup);
  t.Field("_contentRect", &HintBoxController::_contentRect);
  t.Field("_useAnimation", &HintBoxController::_useAnimation);
  t.Field("_animationTime", &HintBoxController::_animationTime);
  t.Field("_hidePosition", &HintBoxController::_hidePosition);
  t.Field("_showFromScale", &HintBoxController::_showFromScale);
  t.Field("_smallFontSize", &HintBoxController::_smallFontSize);
  t.Field("_mediumFontSize", &HintBoxController::_mediumFontSize);
  t.Field("_largeFontSize", &HintBoxController::_largeFontSize);
}

void HintBoxController::OnCreate() {
  _button->OnClick().Add(this, [this] { SetVisible(false); });
}

// Resumes the animation, which pauses while another screen covers the hint box.
void HintBoxController::OnEnable() {
  if (_sequence.IsActive()) _sequence.Play();
  _button->SetGuidelineVisible(_hasButton, nullptr);
}
void HintBoxController::OnDisable() {
  _sequence.Pause();
}

// Changes only the text. The button, the close animation and a running timer stay as the last
// configured call left them.
void HintBoxController::ShowHint(const engine::LocalizedString& message) {
  _label->SetText(message.Text());
  SetVisible(true);
}

void HintBoxController::ShowHint(const engine::LocalizedString& message, const Configuration& configuration) {
  ButtonController& button = *_button;
  _closeCallback = configuration.CloseCallback;
  // An empty hint still opens, but transparent and without a button, so its timer and its close
  // callback work as usual.
  _isEmpty = configuration.IsEmpty;
  _hasButton = configuration.ShowButton && !_isEmpty;
  _closeAnimationType = configuration.CloseAnimation;
  button.SetVisible(_hasButton);
  if (!_isEmpty) {
    _label->SetText(message.Text());
    SetFontSize(configuration.Font);
    if (configuration.ButtonText) button.SetName(*configuration.ButtonText);
  }
  SetVisible(true);
  // A timer left from the previous hint would close this one too early. A hint with a button gets
  // no new timer here.
  _autoHideSequence.Kill();
  if (!_hasButton) SetTime(configuration.Duration);
}

void HintBoxController::SetTime(std::optional<float> seconds) {
  if (!seconds || *seconds <= 0) return;
  _autoHideSequence.Kill();
  // Adds the time in which first the box and then the text fade in, so that the text can be read
  // for the full duration. With 3 seconds and an animation time of 0.25, the box starts to close
  // after 3.5 seconds. A missing or non-positive time leaves a running timer alone.
  _autoHideSequence = engine::After(
      *seconds + (_useAnimation ? 2 * _animationTime : 0), [this] { SetVisible(false); }, this);
}

void HintBoxController::SetFontSize(std::optional<FontSize> fontSize) const {
  if (!fontSize) return;
  const bool isSmall = *fontSize == FontSize::Small, isMedium = *fontSize == FontSize::Medium;
  _label->SetFontSize(isSmall ? _smallFontSize : isMedium ? _mediumFontSize : _largeFontSize);
}

void HintBoxController::SetButtonInteractable(bool interactable) const {
  // Show and Hide set the same flag, so this lasts only until one of them, or a step of a running
  // sequence, changes it.
  _buttonCanvasGroup->SetInteractable(interactable);
}

void HintBoxController::SetVisible(bool value) {
  // Otherwise an old fade and a new one would drive the same alphas at once.
  _sequence.Kill();
  if (value) {
    Show();
  } else {
    _autoHideSequence.Kill();
    Hide();
  }
}

void HintBoxController::Show() {
  engine::CanvasGroup &box = *_canvasGroup, &text = *_labelCanvasGroup, &button = *_buttonCanvasGroup;
  engine::RectTransform& content = *_contentRect;
  if (!_useAnimation) {
    for (engine::CanvasGroup* group : {&box, &text, &button}) group->SetAlpha(_isEmpty ? 0.0f : 1.0f);
    content.SetLocalScale(engine::Vec3::One());
    content.SetAnchoredPosition({});
    button.SetInteractable(true);
    return AbstractController::SetVisible(true);
  }
  // Has to be tested before the box is made visible below. A box that is already open keeps its
  // current alphas, so a new message doesn't make it flash.
  if (!IsVisible() || _isEmpty) {
    for (engine::CanvasGroup* group : {&box, &text, &button}) group->SetAlpha(0);
    content.SetLocalScale({_showFromScale.x, _showFromScale.y, 0});
    content.SetAnchoredPosition({});
    button.SetInteractable(false);
  }
  AbstractController::SetVisible(true);
  if (_isEmpty) return;
  // With an animation time of 0.2, the box fades and grows until 0.2 and the text fades in until
  // 0.4. After a wait of 0.1, the button becomes clickable at 0.5 and is fully visible at 0.7.
  engine::Sequence sequence(this);
  sequence.Append(FadeTo(box, 1, _animationTime)).Join(ScaleTo(content, engine::Vec3::One(), _animationTime));
  sequence.Append(FadeTo(text, 1, _animationTime));
  if (_hasButton)
    sequence.Wait(_animationTime / 2)
        .Call([&button] { button.SetInteractable(true); })
        .Append(FadeTo(button, 1, _animationTime));
  _sequence = sequence.Play();
}

void HintBoxController::Hide() {
  if (!IsVisible()) return;
  const auto close = [this] {
    // Taking the callback out before the call makes sure that it runs at most once for each
    // configured hint.
    if (const auto callback = std::exchange(_closeCallback, {})) callback();
    AbstractController::SetVisible(false);
  };
  // Locked at once, so that a second click can't start the closing again while the box fades.
  _buttonCanvasGroup->SetInteractable(false);
  if (_isEmpty || !_useAnimation) return close();
  engine::Sequence sequence(this);
  // With an animation time of 0.2, the button takes 0.1 to fade and another 0.1 passes before the
  // box follows, so closing lasts 0.4 instead of 0.2.
  if (_hasButton) sequence.Append(FadeTo(*_buttonCanvasGroup, 0, _animationTime / 2)).Wait(_animationTime / 2);
  sequence.Append(FadeTo(*_canvasGroup, 0, _animationTime));
  if (_closeAnimationType == HideAnimationType::MoveToPosition)
    sequence.Join(MoveTo(*_contentRect, _hidePosition, _animationTime));
  _sequence = sequence.Call(close).Play();
}

}  // namespace ui
