#pragma once

#include "engine/scene/EventList.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/PointerEvents.h"

namespace engine {

// Shows the visible part of a content, and lets the player scroll by dragging the handle. The handle is moved by its
// anchors within its parent's rectangle. The bar is hidden while everything is visible.
class Scrollbar final : public Component, public IPointerHandler {
 public:
  ENGINE_TYPE(Scrollbar)

  float Size() const { return _size; }    // the visible fraction; 1 when everything is visible
  float Value() const { return _value; }  // 0: left or bottom, 1: right or top
  // Called by the scroll view.
  void Set(Axis axis, float size, float value);
  // Raised with the value that the player wants.
  HandlerList<float>& OnDragged() { return _onDragged; }

  PointerKinds Handles() const override;
  void OnPointer(PointerKind kind, PointerEvent& e) override;

 private:
  Axis _axis = Axis::Y;
  float _size = 1;
  float _value = 1;
  float _grip = 0;  // the distance from the handle's start to the point where it is held
  Ref<RectTransform> _handle;
  HandlerList<float> _onDragged;
};

// Scrolls a content that is larger than the viewport: by drags, by scrollbars and by code. The content is a child of
// the viewport; without a viewport, of the scroll view itself. A disabled scroll view ignores drags, but code can still
// scroll it.
//
// Normalized positions are 0 at the left and at the bottom, 1 at the right and at the top. With elastic ends, they can
// temporarily be outside of 0 to 1.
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
  bool IsElastic() const { return _elastic; }
  void SetElastic(bool elastic) { _elastic = elastic; }

  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(Vec2 position);
  void SetNormalizedPosition(Axis axis, float position);
  void StopMovement() { _velocity = {}; }
  // Scrolls by turns of a mouse wheel, as far as the content reaches. Returns false if it is entirely in view.
  bool Turn(float turns);
  Vec2 Velocity() const { return _velocity; }

  // Raised with the normalized position when the content was moved or resized.
  HandlerList<Vec2>& OnChanged() { return _onChanged; }

  PointerKinds Handles() const override;
  void OnPointer(PointerKind kind, PointerEvent& e) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override;

 protected:
  // Called when the content was moved or resized.
  virtual void OnScrolled() {}
  // The bounds of the content in the viewport's space.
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
  Vec2 _dragStart;       // the pointer's position at the start of the drag, in the viewport's space
  Vec2 _contentStart;    // the content's anchored position at the start of the drag
  Vec2 _velocity;        // in canvas units per second
  Vec2 _lastPosition;    // the content's position in the last step
  Rect _reportedBounds;  // the bounds of content and viewport when OnChanged was last raised
  Rect _reportedView;
};

}  // namespace engine
