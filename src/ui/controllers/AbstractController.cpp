/*
 * Opens and closes a controller's view in fixed steps and gives its widgets instances while it is
 * open. InjectFrom has to run before a controller with widgets opens, because CreateWidgets uses
 * the factory fetched there. Derived classes hook in through the virtual steps around
 * SetViewEnabled.
 */
#include "ui/controllers/AbstractController.h"

#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "ui/framework/data/WidgetPooledFactory.h"

namespace ui {

void AbstractController::Describe(engine::TypeBuilder<AbstractController>& t) {
  t.Base<engine::Component>().Implements<engine::IInjectable>();
}

void AbstractController::InjectFrom(engine::Scope& scope) {
  // Without widgets the factory stays null, so Widgets() must not begin to return some after
  // injection.
  if (Widgets().empty()) return;
  scope.Get(_widgetsFactory);
  for (const Widget& widget : Widgets()) _widgetsFactory->Warmup(*widget._template);
}

void AbstractController::SetVisible(bool value) {
  if (value == IsVisible()) return;
  if (value) {
    OnBeforeOpen();
    CreateWidgets();
    SetViewEnabled(true);
    OnAfterOpen();
  } else {
    OnBeforeClose();
    SetViewEnabled(false);
    DestroyWidgets();
    OnAfterClose();
  }
}

void AbstractController::SetVisible(bool value, const std::function<void()>& successCallback) {
  SetVisible(value);
  successCallback();
}

void AbstractController::CreateWidgets() {
  for (Widget& widget : Widgets()) {
    // An instance that is still there is kept, not replaced.
    if (!widget.Instance) widget.Instance = _widgetsFactory->Create(*widget._template, *widget._placement);
    if (widget.Instance) widget.Instance->SetActive(false);
  }
}

void AbstractController::DestroyWidgets() {
  for (Widget& widget : Widgets()) {
    if (widget.Instance) WidgetPooledFactory::Deconstruct(*widget.Instance);
    widget.Instance = nullptr;
  }
}

}  // namespace ui
