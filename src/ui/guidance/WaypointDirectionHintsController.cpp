/*
 * Applies the two wanted arrow states to the scene objects on update, so hiding and showing an
 * arrow again between two updates doesn't switch the object off.
 */
#include "ui/guidance/WaypointDirectionHintsController.h"

#include "engine/types/TypeBuilder.h"
#include "ui/screens/UiManager.h"

namespace ui {

void WaypointDirectionHintsController::Describe(engine::TypeBuilder<WaypointDirectionHintsController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &WaypointDirectionHintsController::_view);
  t.Field("_leftLookingPointer", &WaypointDirectionHintsController::_leftLookingPointer);
  t.Field("_rightLookingPointer", &WaypointDirectionHintsController::_rightLookingPointer);
}

void WaypointDirectionHintsController::OnUpdate() {
  // Without a UiManager, nothing counts as covering the arrows. The flags stay as they are under a
  // modal screen, so the arrows return after it.
  const bool isCovered = _uiManager && _uiManager->IsModalCanvasVisible();
  _leftLookingPointer->SetActive(_showLeftLookingPointer && !isCovered);
  _rightLookingPointer->SetActive(_showRightLookingPointer && !isCovered);
}

}  // namespace ui
