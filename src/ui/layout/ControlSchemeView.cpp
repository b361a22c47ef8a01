/*
 * Decides at injection whether its object is active, by comparing the input manager's scheme with
 * the template's flag.
 */
#include "ui/layout/ControlSchemeView.h"

#include "battle/rules/input/InputManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void ControlSchemeView::Describe(engine::TypeBuilder<ControlSchemeView>& t) {
  t.Base<engine::Component>().Implements<engine::IInjectable>();
  t.Field("_isForKeyboard", &ControlSchemeView::_isForKeyboard);
}

void ControlSchemeView::InjectFrom(engine::Scope& scope) {
  // Equality serves both kinds: with the flag off and no desktop scheme, false == false shows the
  // object.
  Object().SetActive(scope.Get<battle::InputManager>().IsDesktopSchemeEnabled() == _isForKeyboard);
}

}  // namespace ui
