/*
 * Applies a saved layout to the customizable elements below its object, reads a layout back from
 * them, and switches the HUD into and out of edit mode. The elements are searched anew when
 * needed, so no list has to be kept up to date. Ids connect elements with the entries of a layout,
 * which is why Validation looks for duplicates. Apply places the elements that the layout knows,
 * then gives the same list to KeepInside.
 */
#include "ui/layout/CustomLayoutController.h"

#include <algorithm>
#include <string_view>
#include <unordered_set>

#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "ui/screens/UiElements.h"

namespace ui {

namespace {

const engine::Logger kLog = engine::Logger::Get("CustomLayoutController");

// Null references are logged and skipped, so the remaining parts are still switched.
template <class T, class F>
void ForEach(const std::vector<engine::Ref<T>>& parts, std::string_view messageForMissing, const F& f) {
  for (const engine::Ref<T>& part : parts) {
    if (part) {
      f(*part);
    } else {
      kLog.Error(messageForMissing);
    }
  }
}

}  // namespace

void CustomLayoutController::Describe(engine::TypeBuilder<CustomLayoutController>& t) {
  t.Base<engine::Component>();
  t.Field("_disableObjectsInEditMode", &CustomLayoutController::_disableObjectsInEditMode);
  t.Field("_disableScriptsInEditMode", &CustomLayoutController::_disableScriptsInEditMode);
  t.Field("_enableObjectsInEditMode", &CustomLayoutController::_enableObjectsInEditMode);
}

std::vector<CustomizableElement*> CustomLayoutController::Elements() const {
  return Object().FindAllBelow<CustomizableElement>();
}

void CustomLayoutController::Apply(const core::LayoutSettings& layoutSettings) const {
  if (!layoutSettings.IsValid()) return;
  std::vector<CustomizableElement*> elements = Elements();
  // Elements without an entry are dropped first, since the next line dereferences the result of
  // FindElement.
  std::erase_if(elements, [&](const auto* element) { return !layoutSettings.FindElement(element->Id()); });
  for (const CustomizableElement* element : elements) element->Apply(*layoutSettings.FindElement(element->Id()));
  if (engine::RootCanvas(Object())) KeepInside(elements);
}

// A layout from a wider window can leave the screen. Then each half of it moves as a whole, because elements that were
// moved to the edge one by one would cover each other.
void CustomLayoutController::KeepInside(const std::vector<CustomizableElement*>& elements) const {
  const engine::Rect layout = engine::RectTransform::Of(Object())->LocalRect();
  const float middle = layout.Center().x;
  float left = 0, right = 0;  // how far the halves are outside
  for (const CustomizableElement* element : elements) {
    const engine::Rect area = element->AreaInLayout();
    // If the layout starts at -500 and an area at -560, left becomes 60. Areas inside give
    // negative numbers or 0, so they never pull a half outwards.
    left = std::max(left, layout.x - area.x);
    right = std::max(right, area.Max().x - layout.Max().x);
  }
  for (const CustomizableElement* element : elements) {
    const engine::Rect area = element->AreaInLayout();
    // Only elements entirely on one side of the middle move with that half; one that crosses it
    // isn't shifted. Both tests use the area from before the move, so no element is shifted twice.
    if (area.Max().x < middle) element->MoveInLayout({left, 0});
    if (area.x > middle) element->MoveInLayout({-right, 0});
    // The shift is only horizontal and leaves out the middle, so each element is still limited on
    // its own.
    element->KeepInLayout();
  }
}

core::LayoutSettings CustomLayoutController::CreateLayoutSettings(
    core::LayoutSettings::ElementSettings::PositionTypes positionType) const {
  // Each call makes a new id, even if no element has changed.
  core::LayoutSettings layout{.Id = core::UniqueId::New(), .Name = "Custom"};
  for (const CustomizableElement* element : Elements())
    layout.Elements.push_back(element->CreateElementSettings(positionType));
  return layout;
}

void CustomLayoutController::SetEditModeEnabled(bool value,
                                                CustomizableElementEditModeController::IEventsHandler* eventsHandler) {
  for (UiElementComponent* element : Object().FindAllBelow<UiElementComponent>()) element->SetEditModeEnabled(value);
  for (CustomizableElement* element : Elements()) {
    element->SetEditModeEnabled(value);
    element->SetEditModeEventsHandler(eventsHandler);
  }
  // The first two lists get the negated value, so leaving edit mode turns them on again and the
  // third list off.
  ForEach(_disableObjectsInEditMode, "Object to disable in EditMode is null",
          [value](engine::SceneObject& object) { object.SetActive(!value); });
  ForEach(_disableScriptsInEditMode, "Script to disable in EditMode is null",
          [value](engine::Component& script) { script.SetEnabled(!value); });
  ForEach(_enableObjectsInEditMode, "Object to enable in EditMode is null",
          [value](engine::SceneObject& object) { object.SetActive(value); });
}

bool CustomLayoutController::Validation() const {
  std::unordered_set<int32_t> ids;
  bool isValid = true;
  for (const CustomizableElement* element : Elements()) {
    // Inserting fails for an id seen before: with 3, 5, 3 only the second 3 is logged. The loop
    // goes on, so one run reports all duplicates.
    if (ids.insert(element->Id()).second) continue;
    kLog.Error("CustomizableElement {Name} has a duplicated Id {Id}", element->Object().Name(), element->Id());
    kLog.Error("The duplicate is {Object}", element->Object().Path());
    isValid = false;
  }
  return isValid;
}

}  // namespace ui
