/*
 * Moves, scales and fades single HUD controls, and turns their state into saved settings and back.
 * Apply writes saved settings to an element, and CreateElementSettings reads them from its
 * transform and canvas group, so the scene itself holds the current values. In edit mode, a second
 * component on the same object reports presses and drags to the events handler, and moves the
 * element along with a drag as far as KeepInLayout lets it. The root canvas and the rectangle of
 * the layout are looked up on first use and then kept.
 */
#include "ui/layout/CustomizableElement.h"

#include <algorithm>

#include "core/values/MathUtils.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "ui/layout/CustomLayoutController.h"

namespace ui {

using PositionTypes = core::LayoutSettings::ElementSettings::PositionTypes;

namespace {

float Clamp(float value, const core::MinMaxRange& range) {
  return core::MathUtils::Clamp(value, range.Min, range.Max);
}

// The inverse of the scaling in the setters: a value of 1.5 on a base of 2 gives 75. A base of 0
// can't be divided by, so it counts as 100 percent.
float PercentOf(float value, float base) {
  return base == 0 ? 100 : value / base * 100;
}

}  // namespace

// --- CustomizableElementEditModeController

void CustomizableElementEditModeController::Describe(engine::TypeBuilder<CustomizableElementEditModeController>& t) {
  t.Base<engine::Component>().Implements<engine::IPointerHandler>();
}

// The touch area is a child that fills the element, so it follows the element's size and position
// without further code.
void CustomizableElementEditModeController::OnCreate() {
  auto& area = engine::CreateObject<engine::RectTransform>("TouchArea", &Object());
  engine::RectTransform::Of(area)->FillParent();
  area.AddComponent<engine::NonDrawingGraphic>();
  _touchArea = &area;
}

// The area is an object of its own, so removing just this component from the element would leave
// it behind.
void CustomizableElementEditModeController::OnDestroy() {
  engine::Destroy(_touchArea.Get());
}

CustomizableElement& CustomizableElementEditModeController::Owner() const {
  return *Find<CustomizableElement>();
}

// Handles asks for presses and drags alone, so whatever isn't a press here is a drag. A press
// selects even an element that can't be moved, because its size or opacity may still be
// adjustable. A drag of such an element is neither carried out nor reported.
void CustomizableElementEditModeController::OnPointer(engine::PointerKind kind, engine::PointerEvent& e) {
  CustomizableElement& owner = Owner();
  if (kind == engine::Pointer::Press) {
    if (_eventsHandler) _eventsHandler->OnSelected(owner);
  } else if (owner.AllowPositionCustomization()) {
    MoveTo(e.position);
    if (_eventsHandler) _eventsHandler->OnDrag(owner);
  }
}

// Puts the element's origin at the pointer; no offset from the point first touched is kept. With
// an event camera, the screen point is projected at the canvas's plane distance. Without one,
// screen coordinates are used as world coordinates.
void CustomizableElementEditModeController::MoveTo(engine::Vec2 screenPoint) const {
  const engine::Canvas* canvas = Owner().CachedCanvas();
  const engine::Camera* camera = canvas ? canvas->EventCamera() : nullptr;
  const engine::Vec3 point = camera ? camera->ScreenToWorld({screenPoint.x, screenPoint.y, canvas->PlaneDistance()})
                                    : engine::Vec3{screenPoint.x, screenPoint.y, 0};
  engine::Transform& transform = GetTransform();
  // Keeps the element's own z, so that a drag doesn't change its depth.
  transform.SetPosition({point.x, point.y, transform.Position().z});
  Owner().KeepInLayout();
}

// --- CustomizableElement

void CustomizableElement::Describe(engine::TypeBuilder<CustomizableElement>& t) {
  t.Base<engine::Component>();
  t.Field("_id", &CustomizableElement::_id);
  t.Field("_allowSizeCustomization", &CustomizableElement::_allowSizeCustomization);
  t.Field("_baseSize", &CustomizableElement::_baseSize);
  t.Field("_sizePercentRange", &CustomizableElement::_sizePercentRange);
  t.Field("_allowOpacityCustomization", &CustomizableElement::_allowOpacityCustomization);
  t.Field("_baseOpacity", &CustomizableElement::_baseOpacity);
  t.Field("_opacityPercentRange", &CustomizableElement::_opacityPercentRange);
  t.Field("_canvasGroup", &CustomizableElement::_canvasGroup);
  t.Field("_allowPositionCustomization", &CustomizableElement::_allowPositionCustomization);
  t.Field("_editModeSelectedState", &CustomizableElement::_editModeSelectedState);
}

// If there is no canvas group on the object either, opacity can't be set and reads as 100.
void CustomizableElement::OnFieldsSet() {
  if (!_canvasGroup) _canvasGroup = Find<engine::CanvasGroup>();
}

// A failed search isn't remembered, so the next call tries again. A canvas that was found is kept,
// even if the element is put under another one later.
engine::Canvas* CustomizableElement::CachedCanvas() const {
  if (!_cachedCanvas) _cachedCanvas = engine::RootCanvas(Object());
  return _cachedCanvas.Get();
}

engine::RectTransform* CustomizableElement::CachedLayoutController() const {
  if (!_cachedLayoutController)
    if (const auto* layout = Object().FindAbove<CustomLayoutController>())
      _cachedLayoutController = engine::RectTransform::Of(layout->Object());
  return _cachedLayoutController.Get();
}

// Scales the base size and not the current one, so repeated calls don't add up. With a base of 1
// and the default range of 1 to 200, 250 is limited to 200 and gives a scale of 2.
void CustomizableElement::SetSizePercent(float percent) const {
  if (_allowSizeCustomization) GetTransform().SetLocalScale(_baseSize * (Clamp(percent, _sizePercentRange) / 100));
}
// Reading x is enough, because the setter scales all axes by the same factor.
float CustomizableElement::GetSizeInPercent() const {
  return PercentOf(GetTransform().LocalScale().x, _baseSize.x);
}

// A base opacity of 0.8 and 50 percent give an alpha of 0.4.
void CustomizableElement::SetOpacityPercent(float percent) const {
  if (_allowOpacityCustomization && _canvasGroup)
    _canvasGroup->SetAlpha(Clamp(percent, _opacityPercentRange) / 100 * _baseOpacity);
}
float CustomizableElement::GetOpacityInPercent() const {
  return _canvasGroup ? PercentOf(_canvasGroup->Alpha(), _baseOpacity) : 100;
}

// Takes corners 0 and 2 as those with the smallest and the largest coordinates, which holds while
// the element isn't rotated against the layout.
engine::Rect CustomizableElement::AreaInLayout() const {
  const engine::RectTransform& layout = *CachedLayoutController();
  const auto corners = static_cast<const engine::RectTransform&>(GetTransform()).WorldCorners();
  const engine::Vec3 min = layout.ToLocal(corners[0]);
  const engine::Vec3 size = layout.ToLocal(corners[2]) - min;
  return {min.x, min.y, size.x, size.y};
}

// Adds the way in the layout's local space and converts the sum back, so a step has the same
// meaning at any canvas scale. A zero way returns early and leaves the position free of rounding.
void CustomizableElement::MoveInLayout(engine::Vec2 way) const {
  if (!_allowPositionCustomization || way == engine::Vec2()) return;
  const engine::RectTransform& layout = *CachedLayoutController();
  const engine::Vec3 position = layout.ToLocal(GetTransform().Position());
  GetTransform().SetPosition(layout.ToWorld(position + engine::Vec3{way.x, way.y, 0}));
}

void CustomizableElement::KeepInLayout() const {
  if (!CachedLayoutController()) return;
  const engine::Rect layout = CachedLayoutController()->LocalRect();
  const engine::Rect area = AreaInLayout();
  // In a layout from 0 to 100, an area from 90 to 120 gets max(-90, min(-20, 0)) = -20 and moves
  // back to end at 100. An area from 20 to 50 gets max(-20, 0) = 0 and stays. If the area is
  // larger than the layout, the outer max wins and aligns the lower edges.
  MoveInLayout({std::max(layout.x - area.x, std::min(layout.Max().x - area.Max().x, 0.0f)),
                std::max(layout.y - area.y, std::min(layout.Max().y - area.Max().y, 0.0f))});
}

// --- Saved settings

void CustomizableElement::Apply(const ElementSettings& elementSettings) const {
  // Without a canvas and a layout nothing is applied, not even the size and the opacity. The saved
  // position is used as it is; KeepInLayout isn't called here.
  if (!CachedCanvas() || !CachedLayoutController()) return;
  if (_allowPositionCustomization) ApplyPosition(elementSettings);
  SetSizePercent(elementSettings.Scale);
  SetOpacityPercent(elementSettings.Opacity);
}

void CustomizableElement::ApplyPosition(const ElementSettings& elementSettings) const {
  auto& rect = static_cast<engine::RectTransform&>(GetTransform());
  const engine::Vec2 position = {elementSettings.PositionX, elementSettings.PositionY};
  const auto moveWithin = [&](const engine::Transform& space) {
    const engine::Vec3 world = space.ToWorld({position.x, position.y, 0});
    rect.SetPosition({world.x, world.y, rect.Position().z});
  };
  // Settings contain just x and y, so each case leaves the element's depth in its own space alone.
  switch (elementSettings.PositionType) {
    case PositionTypes::Local:
      rect.SetLocalPosition({position.x, position.y, rect.LocalPosition().z});
      break;
    case PositionTypes::World:
      moveWithin(CachedCanvas()->GetRect());
      break;
    case PositionTypes::Anchored:
      rect.SetAnchoredPosition(position);
      break;
    case PositionTypes::LocalToLayoutController:
      moveWithin(*CachedLayoutController());
      break;
    // An unknown type leaves the position alone, while Apply still sets the size and the opacity.
    default:
      return;
  }
}

// Uses the same space for each type as ApplyPosition, so that the settings lead back to the same
// place. If that space is missing, the world position is stored unconverted.
CustomizableElement::ElementSettings CustomizableElement::CreateElementSettings(PositionTypes positionType) const {
  const auto& rect = static_cast<const engine::RectTransform&>(GetTransform());
  const auto positionWithin = [&](const engine::Transform* space) {
    return space ? space->ToLocal(rect.Position()) : rect.Position();
  };
  engine::Vec3 position;
  switch (positionType) {
    case PositionTypes::Local:
      position = rect.LocalPosition();
      break;
    case PositionTypes::World:
      position = positionWithin(CachedCanvas() ? &CachedCanvas()->GetRect() : nullptr);
      break;
    case PositionTypes::Anchored:
      position = {rect.AnchoredPosition().x, rect.AnchoredPosition().y, 0};
      break;
    case PositionTypes::LocalToLayoutController:
      position = positionWithin(CachedLayoutController());
      break;
  }
  return {.Id = _id,
          .PositionType = positionType,
          .PositionX = position.x,
          .PositionY = position.y,
          .Scale = GetSizeInPercent(),
          .Opacity = GetOpacityInPercent()};
}

// --- Edit mode

void CustomizableElement::SetEditModeSelectedState(bool value) const {
  if (engine::SceneObject* marker = _editModeSelectedState.Get()) marker->SetActive(value);
}

// Returns early if the mode is already as wanted, so a second call neither adds another controller
// nor loses the handler of the first. A new controller has no handler, so SetEditModeEventsHandler
// has to be called after this.
void CustomizableElement::SetEditModeEnabled(bool value) {
  if (value == static_cast<bool>(_editModeController)) return;
  if (!value) engine::Destroy(_editModeController.Get());
  _editModeController = value ? &Object().AddComponent<CustomizableElementEditModeController>() : nullptr;
}

void CustomizableElement::SetEditModeEventsHandler(
    CustomizableElementEditModeController::IEventsHandler* handler) const {
  // Outside of the edit mode the handler is dropped, not kept for later.
  if (_editModeController) _editModeController->SetEventsHandler(handler);
}

}  // namespace ui
