#pragma once

#include <vector>

#include "core/prefs/LayoutSettings.h"
#include "ui/layout/CustomizableElement.h"

namespace ui {

// The root of a HUD whose elements the player can arrange.
class CustomLayoutController final : public engine::Component {
 public:
  ENGINE_TYPE(CustomLayoutController)

  // Elements that the layout doesn't have stay as they are. An invalid layout changes nothing.
  void Apply(const core::LayoutSettings& layoutSettings) const;
  core::LayoutSettings CreateLayoutSettings(core::LayoutSettings::ElementSettings::PositionTypes positionType) const;
  // Makes the HUD a picture of itself, whose elements tell the handler about touches. Call it before the components are
  // created, so that the picture's elements aren't known to quests and scripts.
  void SetEditModeEnabled(bool value, CustomizableElementEditModeController::IEventsHandler* eventsHandler);
  // Whether all elements have different ids. Logs the others.
  bool Validation() const;

 private:
  std::vector<CustomizableElement*> Elements() const;
  void KeepInside(const std::vector<CustomizableElement*>& elements) const;

  std::vector<engine::Ref<engine::SceneObject>> _disableObjectsInEditMode;
  std::vector<engine::Ref<engine::Component>> _disableScriptsInEditMode;
  std::vector<engine::Ref<engine::SceneObject>> _enableObjectsInEditMode;
};

}  // namespace ui
