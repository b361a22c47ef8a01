/*
 * Turns drag events into distances on the canvas above this object, by comparing each position
 * with the one before.
 */
#include "ui/items/screens/dragging/DraggableViewController.h"

#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"

namespace ui {

void DraggableViewController::Describe(engine::TypeBuilder<DraggableViewController>& t) {
  t.Base<engine::Component>().Implements<engine::IPointerHandler>();
}

void DraggableViewController::OnPointer(engine::PointerKind kind, engine::PointerEvent& e) {
  const auto* canvas = engine::RectTransform::Of(Object().FindAbove<engine::Canvas>()->Object());
  const auto point = canvas->ScreenToLocal(e.position, e.pressCamera.Get());
  if (!point) return;
  const engine::Vec2 delta = *point - _currentPoint;
  // Stored for the other kinds too: a drag begun at (100, 50) and moved to (110, 45) raises (10,
  // -5).
  _currentPoint = *point;
  if (kind == engine::PointerKind::Drag) _onDragDelta.Raise(delta);
}

}  // namespace ui
