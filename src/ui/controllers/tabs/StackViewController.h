#pragma once

#include <vector>

#include "ui/controllers/AbstractController.h"

namespace ui {

// Screens that open over each other in one place: only the last one is shown.
class StackViewController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(StackViewController)

  // Hides the previous screen and takes over the view of the new one. The caller shows the new screen.
  void Push(AbstractController& controller);
  // Puts the last screen's view back to its former place, without hiding it, and shows the previous screen. Throws if
  // there is no screen.
  AbstractController& Pop();

  AbstractController* Peek() const;  // the last screen; null if there is none
  size_t Count() const { return _controllers.size(); }
  bool Contains(const AbstractController& controller) const;
  void UpdateObjectsToDisable() const;

 private:
  struct ControllerData {
    engine::Ref<AbstractController> Controller;
    engine::Ref<engine::SceneObject> InitialParent;
  };

  engine::Ref<engine::SceneObject> _container;
  std::vector<engine::Ref<engine::SceneObject>> _toDisable;  // objects that are only shown while there is no screen
  std::vector<ControllerData> _controllers;
};

}  // namespace ui
