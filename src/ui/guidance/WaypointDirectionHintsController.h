#pragma once

#include "ui/controllers/AbstractController.h"

namespace ui {

class UiManager;

// Arrows at the edges of the screen that tell the player to turn. Modal screens hide the arrows.
class WaypointDirectionHintsController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(WaypointDirectionHintsController)
  void InitializeFrom(const UiManager& uiManager) { _uiManager = &uiManager; }

  void SetLeftLookingPointerVisible(bool visible) { _showLeftLookingPointer = visible; }
  void SetRightLookingPointerVisible(bool visible) { _showRightLookingPointer = visible; }
  void HideAllLookingPointers() { _showLeftLookingPointer = _showRightLookingPointer = false; }

  void OnUpdate() override;

 private:
  engine::Ref<engine::SceneObject> _leftLookingPointer;
  engine::Ref<engine::SceneObject> _rightLookingPointer;

  const UiManager* _uiManager = nullptr;  // the UiManager of the same screens
  bool _showLeftLookingPointer = false;
  bool _showRightLookingPointer = false;
};

}  // namespace ui
