#pragma once

#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/scene/EventList.h"
#include "engine/ui/PointerEvents.h"

// What templates put on objects that the pointer hits.
namespace ui {

// Raises its event, which the template wires up.
class PointerEventTrigger : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(PointerEventTrigger)
  void OnPointer(engine::PointerKind, engine::PointerEvent&) override { _callback.Raise(); }

 private:
  engine::EventList _callback;
};

class OnClickEventTrigger final : public PointerEventTrigger {
 public:
  ENGINE_TYPE(OnClickEventTrigger)
  engine::PointerKinds Handles() const override { return engine::Pointer::Click; }
};

class OnPointerDownEventTrigger final : public PointerEventTrigger {
 public:
  ENGINE_TYPE(OnPointerDownEventTrigger)
  engine::PointerKinds Handles() const override { return engine::Pointer::Press; }
};

// These hand events on to other objects, so that what lies on top of those doesn't keep them from their input.
class PointerEventPropagation : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(PointerEventPropagation)
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

 private:
  engine::Ref<engine::SceneObject> _target;
};

class PointerButtonEventPropagation final : public PointerEventPropagation {
 public:
  ENGINE_TYPE(PointerButtonEventPropagation)
  engine::PointerKinds Handles() const override {
    return engine::Pointer::Press | engine::Pointer::Release | engine::Pointer::Click;
  }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

 private:
  bool _ignorePointerClick = false;
  bool _ignorePointerDown = false;
  bool _ignorePointerUp = false;
};

class PointerClickEventPropagation final : public PointerEventPropagation {
 public:
  ENGINE_TYPE(PointerClickEventPropagation)
  engine::PointerKinds Handles() const override { return engine::Pointer::Click; }
};

class PointerDownEventPropagation final : public PointerEventPropagation {
 public:
  ENGINE_TYPE(PointerDownEventPropagation)
  engine::PointerKinds Handles() const override { return engine::Pointer::Press; }
};

class PointerUpEventPropagation final : public PointerEventPropagation {
 public:
  ENGINE_TYPE(PointerUpEventPropagation)
  engine::PointerKinds Handles() const override { return engine::Pointer::Release; }
};

// To several objects, in their order.
class DragPropagation : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(DragPropagation)
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

 private:
  std::vector<engine::Ref<engine::SceneObject>> _targets;
};

class DragEventPropagation final : public DragPropagation {
 public:
  ENGINE_TYPE(DragEventPropagation)
  engine::PointerKinds Handles() const override { return engine::Pointer::Drag; }
};

class EndDragEventPropagation final : public DragPropagation {
 public:
  ENGINE_TYPE(EndDragEventPropagation)
  engine::PointerKinds Handles() const override { return engine::Pointer::EndDrag; }
};

// Turns a figure by dragging to the sides. Let go, it spins on and comes to rest.
class DragObjectRotator final : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(DragObjectRotator)

  // Stops it where it belongs.
  void Reset();

  engine::PointerKinds Handles() const override;
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnUpdate() override;
  void OnDisable() override { Reset(); }

 private:
  void Turn() const;

  engine::Ref<engine::Transform> _target;
  float _dragMultiplier = 1;        // degrees a pixel
  float _maxRotationVelocity = 20;  // degrees a frame, once it is let go
  float _rotationSmoothTime = 1;    // seconds
  engine::Vec3 _defaultRotation;    // degrees

  float _rotationVelocity = 0;  // degrees a frame
  float _rotationDampVelocity = 0;
  bool _dragged = false;
};

}  // namespace ui
