#pragma once

#include <vector>

#include "ui/controllers/AbstractController.h"

// Controllers for screens and parts that need no code of their own.
namespace ui {

// Only a view.
class EmptyController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(EmptyController)
};

// A view, and controllers that open and close with it.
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

  // Once, with those that the template names or, for code that adds all by itself, without.
  void InitializeFrom(bool initializeNested);
  // Hides it, and takes its view into the own one.
  void AddController(AbstractController& controller);

  void SetSelected(size_t index);
  void SetSelected(AbstractController& controller);
  AbstractController* GetSelected() const { return _currentController.Get(); }  // null when none is

  // The selected one follows.
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

 private:
  std::vector<engine::Ref<AbstractController>> _nestedControllers;
  engine::Ref<AbstractController> _currentController;
};

}  // namespace ui
