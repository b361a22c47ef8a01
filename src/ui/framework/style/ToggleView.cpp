/*
 * Stores an on/off flag and hands it to the style controller at once, so the look and the flag
 * can't drift apart.
 */
#include "ui/framework/style/ToggleView.h"

#include "engine/types/TypeBuilder.h"
#include "ui/framework/style/StyleControllers.h"

namespace ui {

void ToggleView::Describe(engine::TypeBuilder<ToggleView>& t) {
  t.Base<BaseView>();
  t.Field("_styleController", &ToggleView::_styleController);
  t.Field("_isOn", &ToggleView::_isOn);
  t.Method("SetOn", &ToggleView::SetOn);
}

void ToggleView::SetOn(bool isOn) {
  _isOn = isOn;
  _styleController->SetState(isOn);
}

}  // namespace ui
