#pragma once

#include "engine/scene/EventList.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/PointerEvents.h"

namespace engine {

// Shows which part of something is in view, and lets the player drag to another one. Its handle is moved by its
// anchors within its parent's rectangle.
class Scrollbar final : public Component, public IPointerHandler {
 public:
  ENGINE_TYPE(Scrollbar)

  float Size() const { return _size; }    // the visible fraction, 1 when all fits
  float Value() const { return _value; }  // 0 left or bottom, 1 right or top
  // Called by its scroll view.
  void Set(Axis axis, float size, float value);
  // Where the player wants it to be.
  HandlerList<float>& OnDragged() { return _onDragged; }

  PointerKinds Handles() const override;
  void OnPointer(PointerKind kind, PointerEvent& e) override;

 private:
  Axis _axis = Axis::Y;
  float _size = 1;
  float _value = 1;
  float _grip = 0;  // where the handle was taken, from its start
  Ref<RectTransform> _handle;
  HandlerList<float> _onDragged;
};

// Moves a content that is larger than the viewport: by drags, by its scrollbars and by code. The content is a
// child of the viewport; without one, of the scroll view itself. Disabled, it leaves drags alone, but code can still
// move it.
//
// Normalized positions are 0 at the left and at the bottom, 1 at the right and at the top. Elastic ends let them leave
// 0 to 1 for a while.
class ScrollView : public Component, public IPointerHandler {
 public:
  ENGINE_TYPE(ScrollView)

  RectTransform* Content() const { return _content.Get(); }
  void SetContent(Ref<RectTransform> content);
  RectTransform& Viewport() const;
  void SetViewport(Ref<RectTransform> viewport) { _viewport = viewport; }
  Scrollbar* GetScrollbar(Axis axis) const { return (axis == Axis::X ? _horizontalBar : _verticalBar).Get(); }

  bool Scrolls(Axis axis) const { return axis == Axis::X ? _horizontal : _vertical; }
  void SetScrolls(Axis axis, bool scrolls) { (axis == Axis::X ? _horizontal : _vertical) = scrolls; }
  bool HasInertia() const { return _inertia; }
  void SetInertia(bool inertia) { _inertia = inertia; }
  bool IsElastic() const { return _elastic; }
  void SetElastic(bool elastic) { _elastic = elastic; }

  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(Vec2 position);
  void SetNormalizedPosition(Axis axis, float position);
  void StopMovement() { _velocity = {}; }
  Vec2 Velocity() const { return _velocity; }

  // Whenever the content has moved or was resized: the normalized position.
  HandlerList<Vec2>& OnChanged() { return _onChanged; }

  PointerKinds Handles() const override;
  void OnPointer(PointerKind kind, PointerEvent& e) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override;

 protected:
  // The content has moved or was resized.
  virtual void OnScrolled() {}
  // Of the content, in the viewport's space.
  Rect ContentBounds() const;

 private:
  float Correction(Axis axis) const;
  float WayTo(Axis axis, float position) const;
  float Glide(Axis axis, float seconds);
  void MoveContent(Vec2 by);
  void Report();

  Ref<RectTransform> _content;
  Ref<RectTransform> _viewport;
  Ref<Scrollbar> _horizontalBar;
  Ref<Scrollbar> _verticalBar;
  bool _horizontal = false;
  bool _vertical = true;
  bool _inertia = true;
  bool _elastic = true;
  HandlerList<Vec2> _onChanged;

  bool _isDragged = false;
  Vec2 _dragStart;       // of the pointer, in the viewport's space
  Vec2 _contentStart;    // of the content's anchored position then
  Vec2 _velocity;        // canvas units a second
  Vec2 _lastPosition;    // of the content at the last step
  Rect _reportedBounds;  // of content and viewport, when the event was raised last
  Rect _reportedView;
};

}  // namespace engine
