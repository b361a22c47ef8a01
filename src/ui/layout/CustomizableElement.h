#pragma once

#include "core/prefs/LayoutSettings.h"
#include "core/values/DataRecords.h"
#include "engine/scene/Component.h"
#include "engine/ui/PointerEvents.h"

namespace engine {
class Canvas;
class CanvasGroup;
class RectTransform;
class SceneObject;
}  // namespace engine

namespace ui {

class CustomizableElement;

// Lets the player select and drag an element. Exists while the element is in edit mode, and keeps touches from the
// buttons of the element.
class CustomizableElementEditModeController final : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(CustomizableElementEditModeController)

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    virtual void OnSelected(CustomizableElement& element) = 0;
    virtual void OnDrag(CustomizableElement& element) = 0;
  };
  // The handler has to outlive the edit mode.
  void SetEventsHandler(IEventsHandler* handler) { _eventsHandler = handler; }

  engine::PointerKinds Handles() const override { return engine::Pointer::Press | engine::Pointer::Drag; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnCreate() override;
  void OnDestroy() override;

 private:
  CustomizableElement& Owner() const;
  void MoveTo(engine::Vec2 screenPoint) const;

  IEventsHandler* _eventsHandler = nullptr;
  engine::Ref<engine::SceneObject> _touchArea;
};

// A control of the HUD that the player can move, enlarge and fade. Sizes and opacities are percentages of the control's
// own ones. Buttons change their scale when they are pressed, so the element is an object around the button.
class CustomizableElement final : public engine::Component {
 public:
  ENGINE_TYPE(CustomizableElement)
  using ElementSettings = core::LayoutSettings::ElementSettings;

  int32_t Id() const { return _id; }  // players' layouts contain it
  const core::MinMaxRange& SizePercentRange() const { return _sizePercentRange; }
  const core::MinMaxRange& OpacityPercentRange() const { return _opacityPercentRange; }
  bool AllowSizeCustomization() const { return _allowSizeCustomization; }
  bool AllowOpacityCustomization() const { return _allowOpacityCustomization; }
  bool AllowPositionCustomization() const { return _allowPositionCustomization; }
  engine::Canvas* CachedCanvas() const;                   // the root canvas; null when there is none
  engine::RectTransform* CachedLayoutController() const;  // the rectangle of the layout; null when there is none

  // These setters limit the value, and do nothing if the element doesn't allow the change.
  void SetSizePercent(float percent) const;
  float GetSizeInPercent() const;
  void SetOpacityPercent(float percent) const;
  float GetOpacityInPercent() const;
  // The element's rectangle and a way of it, in the space of the layout, which has to exist.
  engine::Rect AreaInLayout() const;
  void MoveInLayout(engine::Vec2 way) const;
  // Moves the element back as far as it has left the layout.
  void KeepInLayout() const;

  void Apply(const ElementSettings& elementSettings) const;
  ElementSettings CreateElementSettings(ElementSettings::PositionTypes positionType) const;

  void SetEditModeSelectedState(bool value) const;
  void SetEditModeEnabled(bool value);
  void SetEditModeEventsHandler(CustomizableElementEditModeController::IEventsHandler* handler) const;

  void OnFieldsSet() override;

 private:
  void ApplyPosition(const ElementSettings& elementSettings) const;

  int32_t _id = 0;
  bool _allowSizeCustomization = true;
  engine::Vec3 _baseSize = {1, 1, 1};
  core::MinMaxRange _sizePercentRange = {1, 200};
  bool _allowOpacityCustomization = true;
  float _baseOpacity = 1;
  core::MinMaxRange _opacityPercentRange = {1, 100};
  engine::Ref<engine::CanvasGroup> _canvasGroup;  // by default the one on this object
  bool _allowPositionCustomization = true;
  engine::Ref<engine::SceneObject> _editModeSelectedState;

  engine::Ref<CustomizableElementEditModeController> _editModeController;  // null outside of the edit mode
  mutable engine::Ref<engine::Canvas> _cachedCanvas;
  mutable engine::Ref<engine::RectTransform> _cachedLayoutController;
};

}  // namespace ui
