#pragma once

#include <vector>

#include "ui/controllers/AbstractController.h"

// Controllers for screens, and parts of screens, that need no code of their own.
namespace ui {

// Has only a view.
class EmptyController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(EmptyController)
};

// Has a view, and controllers that open and close with it.
class AdvancedEmptyController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(AdvancedEmptyController)
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

 private:
  std::vector<engine::Ref<AbstractController>> _additionalControllers;
};

// Several screens in one place, of which at most one is shown.
class ControllersCollectionController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ControllersCollectionController)

  // Call it once. Adds the screens that the template names; pass false if your code adds all screens itself.
  void InitializeFrom(bool initializeNested);
  // Hides the controller, and moves its view below the collection's view.
  void AddController(AbstractController& controller);

  void SetSelected(size_t index);
  void SetSelected(AbstractController& controller);
  AbstractController* GetSelected() const { return _currentController.Get(); }  // null if none is selected

  // The selected controller opens and closes with the collection.
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

 private:
  std::vector<engine::Ref<AbstractController>> _nestedControllers;
  engine::Ref<AbstractController> _currentController;
};

}  // namespace ui
