/*
 * Shows and hides controllers together with the view that holds them. AdvancedEmptyController
 * passes visibility on to its whole list, while ControllersCollectionController passes it only to
 * the selected screen. AddController hides screens and SetSelected shows one. The selection
 * outlives closing, so reopening shows the same screen.
 */
#include "ui/controllers/StockControllers.h"

#include <utility>

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void EmptyController::Describe(engine::TypeBuilder<EmptyController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &EmptyController::_view);
}

void AdvancedEmptyController::Describe(engine::TypeBuilder<AdvancedEmptyController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &AdvancedEmptyController::_view);
  t.Field("_additionalControllers", &AdvancedEmptyController::_additionalControllers);
}

void AdvancedEmptyController::SetVisible(bool value) {
  for (const auto& controller : _additionalControllers) controller->SetVisible(value);
  AbstractController::SetVisible(value);
}

void ControllersCollectionController::Describe(engine::TypeBuilder<ControllersCollectionController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ControllersCollectionController::_view);
  t.Field("_nestedControllers", &ControllersCollectionController::_nestedControllers);
}

void ControllersCollectionController::InitializeFrom(bool initializeNested) {
  // The list is emptied first because AddController appends to it: looping over the member itself
  // would grow it under the loop. Two screens from the template take it from 2 to 0 and back to 2;
  // with false they just leave the list.
  const auto nested = std::exchange(_nestedControllers, {});
  if (!initializeNested) return;
  for (const auto& controller : nested) AddController(*controller);
}

void ControllersCollectionController::AddController(AbstractController& controller) {
  controller.SetVisible(false);
  _nestedControllers.emplace_back(&controller);
  controller.View().Object().SetParent(&View().Object());
}

void ControllersCollectionController::SetSelected(size_t index) {
  // With three screens, 2 is the last valid index and 3 throws.
  if (index >= _nestedControllers.size())
    throw engine::OutOfRange("index", "Index should be less than " + std::to_string(_nestedControllers.size()));
  SetSelected(*_nestedControllers[index]);
}

void ControllersCollectionController::SetSelected(AbstractController& controller) {
  AbstractController* current = _currentController.Get();
  // Selecting the shown screen again must not close it first.
  if (current && current != &controller) current->SetVisible(false);
  _currentController = &controller;
  controller.SetVisible(true);
}

void ControllersCollectionController::SetVisible(bool value) {
  if (AbstractController* current = _currentController.Get()) current->SetVisible(value);
  AbstractController::SetVisible(value);
}

}  // namespace ui
