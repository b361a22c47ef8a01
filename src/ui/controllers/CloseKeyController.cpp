/*
 * Checks the close action in each update and passes it to the button on the same object, unless a
 * text field has the keyboard or the canvas takes no input.
 */
#include "ui/controllers/CloseKeyController.h"

#include <utility>

#include "battle/rules/input/InputManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/ButtonController.h"

namespace ui {

void CloseKeyController::Describe(engine::TypeBuilder<CloseKeyController>& t) {
  t.Base<engine::Component>().Implements<engine::IInjectable>().Mark(engine::Steps::kUpdate);
}

void CloseKeyController::InjectFrom(engine::Scope& scope) {
  _input = &scope.Get<battle::InputManager>();
}

void CloseKeyController::OnUpdate() {
  const bool isTyping = engine::TextField::Active() != nullptr;
  // Stored before the return below, so that it is right in every update. If typing ends in frame
  // 10, an Escape in that frame is ignored, and one in frame 11 counts.
  const bool hasTyped = std::exchange(_isTyping, isTyping);  // Escape has ended the typing
  if (!_input || isTyping || hasTyped || !_input->InputActions().GameplayUI.Close.TriggeredThisFrame()) return;
  // Message boxes and waits keep the canvas from receiving input.
  const engine::Canvas* canvas = engine::RootCanvas(Object());
  if (canvas && canvas->ReceivesInput()) Find<ButtonController>()->Click();
}

}  // namespace ui
