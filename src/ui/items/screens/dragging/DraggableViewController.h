#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvents.h"

namespace ui {

// A handle by which the player moves something.
class DraggableViewController final : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(DraggableViewController)

  // How far it was dragged, in canvas units.
  engine::HandlerList<engine::Vec2>& OnDragDelta() { return _onDragDelta; }

  engine::PointerKinds Handles() const override { return engine::Pointer::AnyDrag; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

 private:
  engine::Vec2 _currentPoint;  // of the pointer, on the canvas
  engine::HandlerList<engine::Vec2> _onDragDelta;
};

}  // namespace ui
