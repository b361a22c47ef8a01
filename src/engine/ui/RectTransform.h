#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/scene/Transform.h"

namespace engine {

class Camera;
class Canvas;
class CanvasGroup;
class CanvasTree;
class Graphic;
class RectMask;

enum class Axis : uint8_t { X, Y };

// The part of a vector along an axis.
constexpr float& Along(Vec2& v, Axis axis) {
  return axis == Axis::X ? v.x : v.y;
}
constexpr float Along(const Vec2& v, Axis axis) {
  return axis == Axis::X ? v.x : v.y;
}

// The place of an object in the user interface: a rectangle that hangs on its parent's by two anchors, given as
// fractions of the parent's rectangle. Its size is what lies between them plus the size delta. The pivot, a fraction of
// the rectangle itself, is its origin: what it turns about and is measured from. y goes up.
//
// In templates: "rect": {"anchorMin": [0, 1], "anchorMax": [0, 1], "pivot": [0.5, 0.5], "position": [70, -70],
// "size": [140, 140], "rotation": [0, 0, 45], "scale": [1, 1, 1]}; these are the anchored position and the size delta.
class RectTransform final : public Transform {
 public:
  ENGINE_TYPE(RectTransform)

  Vec2 AnchorMin() const { return _anchorMin; }
  Vec2 AnchorMax() const { return _anchorMax; }
  // The position and the size delta stay what they are.
  void SetAnchors(Vec2 min, Vec2 max);
  void SetAnchors(Vec2 both) { SetAnchors(both, both); }
  Vec2 Pivot() const { return _pivot; }
  void SetPivot(Vec2 pivot);

  // From the point between the anchors that the pivot tells, to the pivot.
  Vec2 AnchoredPosition() const { return _anchoredPosition; }
  void SetAnchoredPosition(Vec2 position);
  Vec2 SizeDelta() const { return _sizeDelta; }
  void SetSizeDelta(Vec2 delta);

  // From the lower left anchor to the lower left corner, and from the upper right one to the upper right corner.
  Vec2 OffsetMin() const { return _anchoredPosition - _sizeDelta * _pivot; }
  Vec2 OffsetMax() const { return _anchoredPosition + _sizeDelta * (Vec2::One() - _pivot); }
  void SetOffsets(Vec2 min, Vec2 max);
  // Lies over the whole parent.
  void FillParent();

  Vec2 Size() const { return _size; }
  float Size(Axis axis) const { return Along(_size, axis); }
  // Keeps the anchors.
  void SetSize(Axis axis, float size);
  void SetSize(Vec2 size);
  // Hangs it on the parent's left or upper edge, at that distance and with that size.
  void SetInset(Axis axis, float distance, float size);
  // In its own space, that is, from its pivot.
  Rect LocalRect() const { return {-_size.x * _pivot.x, -_size.y * _pivot.y, _size.x, _size.y}; }
  // In the world: bottom left, top left, top right, bottom right.
  std::array<Vec3, 4> WorldCorners() const;

  // The rectangle that it hangs on; null without one.
  RectTransform* ParentRect() const;
  // The object's own; null for objects outside of the user interface.
  static RectTransform* Of(const SceneObject& object);

  // Where a point of the screen lies in its own space. Without camera for what lies in an overlay canvas. None when the
  // camera looks past its plane.
  std::optional<Vec2> ScreenToLocal(Vec2 point, const Camera* camera) const;
  bool ContainsScreenPoint(Vec2 point, const Camera* camera) const;

  void OnFieldsSet() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnParentChanged() override;
  void OnChildrenChanged() override;

 protected:
  void OnPlaced() override;
  void OnReparented(bool keepWorld) override;

 private:
  friend class Canvas;
  friend class CanvasGroup;
  friend class CanvasTree;
  friend class Graphic;
  friend class LayoutQueue;
  friend class RectMask;

  // Of the parent; all zeros without one.
  Vec2 ParentSize() const;
  // Where the pivot lies in the parent's space when the anchored position is 0.
  Vec2 Base() const;
  // Works out size and place, then those of all below whose parent changed. Tells them when all are right.
  void Refresh(bool isPivotMoved = false);
  void Refresh(std::vector<Component*>& resized, bool isPivotMoved);
  // What the canvas lists has changed: there are other objects or parts, or in another order.
  void MarkTree() const;

  Vec2 _anchorMin = {0.5f, 0.5f};
  Vec2 _anchorMax = {0.5f, 0.5f};
  Vec2 _pivot = {0.5f, 0.5f};
  Vec2 _anchoredPosition;
  Vec2 _sizeDelta = {100, 100};
  Vec2 _size = {100, 100};

  // The enabled components of its object that matter to canvases: they enter themselves.
  std::vector<Graphic*> _graphics;
  CanvasGroup* _group = nullptr;
  RectMask* _mask = nullptr;
  Canvas* _canvas = nullptr;     // also a disabled one: it hides all below
  CanvasTree* _tree = nullptr;   // that lists it
  uint32_t _node = 0;            // its place there
  bool _isLayoutMarked = false;  // by the LayoutQueue
};

}  // namespace engine
