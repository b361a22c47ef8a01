#pragma once

#include <vector>

#include "ui/controllers/AbstractController.h"

namespace ui {

// Screens that open over one another in one place: only the last one is shown.
class StackViewController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(StackViewController)

  // Hides the one before and takes the view of this one in; showing it is for the caller.
  void Push(AbstractController& controller);
  // Gives the last one's view back to where it was, as visible as it is, and shows the one before. Throws when there is
  // none.
  AbstractController& Pop();

  AbstractController* Peek() const;  // null when there is none
  size_t Count() const { return _controllers.size(); }
  bool Contains(const AbstractController& controller) const;
  void UpdateObjectsToDisable() const;

 private:
  struct ControllerData {
    engine::Ref<AbstractController> Controller;
    engine::Ref<engine::SceneObject> InitialParent;
  };

  engine::Ref<engine::SceneObject> _container;
  std::vector<engine::Ref<engine::SceneObject>> _toDisable;  // shown only while there is none
  std::vector<ControllerData> _controllers;
};

}  // namespace ui
