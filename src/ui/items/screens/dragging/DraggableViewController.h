#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/PointerEvents.h"

namespace ui {

// A handle with which the player moves a part of the screen.
class DraggableViewController final : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(DraggableViewController)

  // Raised with the distance of each drag, in canvas units.
  engine::HandlerList<engine::Vec2>& OnDragDelta() { return _onDragDelta; }

  engine::PointerKinds Handles() const override { return engine::Pointer::AnyDrag; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

 private:
  engine::Vec2 _currentPoint;  // the pointer's position on the canvas
  engine::HandlerList<engine::Vec2> _onDragDelta;
};

}  // namespace ui
