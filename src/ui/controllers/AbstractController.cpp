#include "ui/controllers/AbstractController.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void AbstractController::Describe(engine::TypeBuilder<AbstractController>& t) {
  t.Base<engine::Component>();
}

void AbstractController::SetVisible(bool value) {
  if (value == IsVisible()) return;
  if (value) {
    OnBeforeOpen();
    View().SetVisible(true);
    OnAfterOpen();
  } else {
    OnBeforeClose();
    View().SetVisible(false);
    OnAfterClose();
  }
}

void AbstractController::SetVisible(bool value, const std::function<void()>& successCallback) {
  SetVisible(value);
  successCallback();
}

void EmptyController::Describe(engine::TypeBuilder<EmptyController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &EmptyController::_view);
}

}  // namespace ui
