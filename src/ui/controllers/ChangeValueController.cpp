#include "ui/controllers/ChangeValueController.h"

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

void ChangeValueController::Describe(engine::TypeBuilder<ChangeValueController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ChangeValueController::_view);
  t.Field("_slider", &ChangeValueController::_slider);
  t.Field("_cancelButton", &ChangeValueController::_cancelButton);
  t.Field("_confirmButton", &ChangeValueController::_confirmButton);
}

void ChangeValueController::OnCreate() {
  _confirmButton->OnClick().Add(this, [this] {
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
}

void ChangeValueController::InitializeFrom(float value, float min, float max,
                                           std::function<void(float)> onConfirmChanges,
                                           std::function<void()> onCancel) {
  _onConfirmChanges = std::move(onConfirmChanges);
  _onCancel = std::move(onCancel);
  engine::Slider& slider = *_slider;
  slider.SetMin(min);
  slider.SetMax(max);
  slider.SetValue(value);
}

}  // namespace ui
