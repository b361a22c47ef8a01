/*
 * Keeps a stack of screens whose views sit in one container while they are stacked. Push and Pop
 * work on the last record in _controllers, which also holds the parent that the view came from.
 * Both finish with UpdateObjectsToDisable, so the objects in _toDisable follow whether the stack
 * is empty.
 */
#include "ui/controllers/tabs/StackViewController.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace ui {

void StackViewController::Describe(engine::TypeBuilder<StackViewController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &StackViewController::_view);
  t.Field("_container", &StackViewController::_container);
  t.Field("_toDisable", &StackViewController::_toDisable);
}

void StackViewController::Push(AbstractController& controller) {
  if (AbstractController* top = Peek()) top->SetVisible(false);
  engine::SceneObject& view = controller.View().Object();
  // The parent has to be recorded before SetParent, or Pop would put the view back into
  // _container.
  _controllers.push_back({engine::Ref(&controller), engine::Ref(view.Parent())});
  view.SetParent(_container.Get(), false);
  UpdateObjectsToDisable();
}

AbstractController& StackViewController::Pop() {
  AbstractController* controller = Peek();
  if (!controller) throw engine::InvalidOperation("There is no elements in stack");
  // Needs the record's parent, so it comes before pop_back destroys the record.
  controller->View().Object().SetParent(_controllers.back().InitialParent.Get(), false);
  _controllers.pop_back();
  if (AbstractController* top = Peek()) top->SetVisible(true);
  UpdateObjectsToDisable();
  return *controller;
}

AbstractController* StackViewController::Peek() const {
  return _controllers.empty() ? nullptr : _controllers.back().Controller.Get();
}

bool StackViewController::Contains(const AbstractController& controller) const {
  return std::ranges::any_of(_controllers, [&](const auto& data) { return data.Controller.Get() == &controller; });
}

void StackViewController::UpdateObjectsToDisable() const {
  for (const auto& object : _toDisable) object->SetActive(_controllers.empty());
}

}  // namespace ui
