#pragma once

#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/scene/EventList.h"
#include "engine/ui/PointerEvents.h"

// Components for objects that receive pointer events.
namespace ui {

// Raises its event for a pointer event. Templates connect the event.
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

// Passes pointer events on to other objects, so that an object on top of them doesn't block their input.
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

// Passes drags on to several objects, in their order.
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

// Turns a figure when the player drags sideways. After the release, the figure spins on and slows down.
class DragObjectRotator final : public engine::Component, public engine::IPointerHandler {
 public:
  ENGINE_TYPE(DragObjectRotator)

  // Stops the figure, and turns it back to its default rotation.
  void Reset();

  engine::PointerKinds Handles() const override;
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnUpdate() override;
  void OnDisable() override { Reset(); }

 private:
  void Turn() const;

  engine::Ref<engine::Transform> _target;
  float _dragMultiplier = 1;        // degrees for each pixel
  float _maxRotationVelocity = 20;  // degrees for each frame, after the release
  float _rotationSmoothTime = 1;    // seconds
  engine::Vec3 _defaultRotation;    // degrees

  float _rotationVelocity = 0;  // degrees for each frame
  float _rotationDampVelocity = 0;
  bool _dragged = false;
};

}  // namespace ui
