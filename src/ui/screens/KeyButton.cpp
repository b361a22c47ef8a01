/*
 * Decides with a hit test at the button's middle whether a key press belongs to this button, and
 * clicks it if it can be used.
 */
#include "ui/screens/KeyButton.h"

#include "engine/input/InputActions.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/PointerEvents.h"
#include "engine/ui/RectTransform.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

void KeyButton::Describe(engine::TypeBuilder<KeyButton>& t) {
  t.Base<engine::Component>();
  t.Field("_action", &KeyButton::_action);
  t.Field("_button", &KeyButton::_button);
}

bool KeyButton::TryPress(const engine::InputAction& action) const {
  const ButtonController* button = _button.Get();
  if (!IsEnabled() || action.Name() != _action || !button || !button->Object().IsActiveInHierarchy()) return false;
  const auto corners = engine::RectTransform::Of(button->Object())->WorldCorners();
  // Halfway between opposite corners: (100, 40) and (300, 100) give (200, 70).
  const engine::Vec3 middle = (corners[0] + corners[2]) * 0.5f;
  const std::vector<engine::SceneObject*> hits = engine::HitAll({middle.x, middle.y});
  // The hit may be a child of the button, such as its label, so the search goes upwards from it.
  if (hits.empty() || hits[0]->FindAbove<ButtonController>() != button) return false;
  if (button->IsInteractable()) button->Click();
  return true;
}

}  // namespace ui
