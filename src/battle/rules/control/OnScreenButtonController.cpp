/*
 * Sends 1 when a touch button is pressed and 0 when it is let go, and shows or hides the mark of a
 * quest guideline.
 */
#include "battle/rules/control/OnScreenButtonController.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void OnScreenButtonController::Describe(engine::TypeBuilder<OnScreenButtonController>& t) {
  t.Base<TouchControl>().Implements<IQuestUiElementGuidelineController>();
  t.Field("_guidelineView", &OnScreenButtonController::_guidelineView);
}

void OnScreenButtonController::OnPointer(engine::PointerKind kind, engine::PointerEvent&) {
  // A finger that slides during a hold must not release the button.
  if (kind == engine::Pointer::Drag) return;
  // Without a manager each press counts; a press that the manager refuses sends 0.
  const bool isPressed =
      kind == engine::Pointer::Press &&
      (!_questGuidelineManager || _questGuidelineManager->IsCorrectGuidelineUiElementInteraction(&Object(), true));
  SendValue(isPressed ? 1 : 0);
}

void OnScreenButtonController::SetGuidelineVisible(bool visible, const meta::AbstractQuestGuidelineNotificationData*) {
  if (engine::SceneObject* view = _guidelineView.Get()) view->SetActive(visible);
}

}  // namespace battle
