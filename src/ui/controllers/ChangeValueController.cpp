/*
 * Lets the player pick a number on a slider and reports the outcome through a confirm or a cancel
 * callback. InitializeFrom stores both callbacks and sets up the slider. From then on, each change
 * of the slider goes through ShowValue into a variable that the shown text shares, scaled by the
 * factor from SetTexts.
 */
#include "ui/controllers/ChangeValueController.h"

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

void ChangeValueController::Describe(engine::TypeBuilder<ChangeValueController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ChangeValueController::_view);
  t.Field("_slider", &ChangeValueController::_slider);
  t.Field("_header", &ChangeValueController::_header);
  t.Field("_valueText", &ChangeValueController::_valueText);
  t.Field("_cancelButton", &ChangeValueController::_cancelButton);
  t.Field("_confirmButton", &ChangeValueController::_confirmButton);
}

void ChangeValueController::OnCreate() {
  _confirmButton->OnClick().Add(this, [this] {
    // The copy keeps the function alive if it calls InitializeFrom, which overwrites the member.
    // The callback gets the unscaled value: with 0.5 on the slider and a factor of 100, the text
    // shows 50, but 0.5 is passed on.
    const auto callback = _onConfirmChanges;
    const float value = _slider->Value();
    SetVisible(false);
    if (callback) callback(value);
  });
  _cancelButton->OnClick().Add(this, [this] {
    const auto callback = _onCancel;
    SetVisible(false);
    if (callback) callback();
  });
  _slider->OnChanged().Add(this, [this] { ShowValue(); });
}

void ChangeValueController::InitializeFrom(float value, float min, float max,
                                           std::function<void(float)> onConfirmChanges,
                                           std::function<void()> onCancel) {
  _onConfirmChanges = std::move(onConfirmChanges);
  _onCancel = std::move(onCancel);
  engine::Slider& slider = *_slider;
  // The limits go in first, so that the value meets the new range and not that of an earlier use.
  slider.SetMin(min);
  slider.SetMax(max);
  slider.SetValue(value);
}

void ChangeValueController::SetStep(float step) const {
  _slider->SetStep(step);
}

void ChangeValueController::SetTexts(const engine::LocalizedString& header, const engine::LocalizedString& valueText,
                                     float shownFactor) {
  if (engine::LocalizedText* label = _header.Get()) label->SetString(header);
  _shownFactor = shownFactor;
  ShowValue();
  if (engine::LocalizedText* label = _valueText.Get()) {
    engine::LocalizedString text = valueText;
    text.Variables().Set("value", _shownValue);
    label->SetString(text);
  }
}

void ChangeValueController::ShowValue() const {
  _shownValue->Set(_slider->Value() * _shownFactor);
}

}  // namespace ui
