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

// The component of a vector along an axis.
constexpr float& Along(Vec2& v, Axis axis) {
  return axis == Axis::X ? v.x : v.y;
}
constexpr float Along(const Vec2& v, Axis axis) {
  return axis == Axis::X ? v.x : v.y;
}

// The rectangle of an object in the user interface. It is placed relative to its parent by two anchors, which are
// fractions of the parent's rectangle: its size is the distance between the anchors plus the size delta. The pivot, a
// fraction of the rectangle itself, is the origin for its position and rotation. y points up.
//
// In templates: "rect": {"anchorMin": [0, 1], "anchorMax": [0, 1], "pivot": [0.5, 0.5], "position": [70, -70], "size":
// [140, 140], "rotation": [0, 0, 45], "scale": [1, 1, 1]}. "position" is the anchored position, "size" the size delta.
class RectTransform final : public Transform {
 public:
  ENGINE_TYPE(RectTransform)

  Vec2 AnchorMin() const { return _anchorMin; }
  Vec2 AnchorMax() const { return _anchorMax; }
  // Keeps the anchored position and the size delta.
  void SetAnchors(Vec2 min, Vec2 max);
  void SetAnchors(Vec2 both) { SetAnchors(both, both); }
  Vec2 Pivot() const { return _pivot; }
  void SetPivot(Vec2 pivot);

  // The position of the pivot, relative to the same fraction between the two anchors.
  Vec2 AnchoredPosition() const { return _anchoredPosition; }
  void SetAnchoredPosition(Vec2 position);
  Vec2 SizeDelta() const { return _sizeDelta; }
  void SetSizeDelta(Vec2 delta);

  // The offsets of the lower left corner from the lower left anchor, and of the upper right corner from its anchor.
  Vec2 OffsetMin() const { return _anchoredPosition - _sizeDelta * _pivot; }
  Vec2 OffsetMax() const { return _anchoredPosition + _sizeDelta * (Vec2::One() - _pivot); }
  void SetOffsets(Vec2 min, Vec2 max);
  // Makes the rectangle cover the whole parent.
  void FillParent();

  Vec2 Size() const { return _size; }
  float Size(Axis axis) const { return Along(_size, axis); }
  // Sets the size and keeps the anchors.
  void SetSize(Axis axis, float size);
  void SetSize(Vec2 size);
  // Anchors the rectangle to the parent's left or upper edge, with that distance and size.
  void SetInset(Axis axis, float distance, float size);
  // The rectangle in local space, relative to the pivot.
  Rect LocalRect() const { return {-_size.x * _pivot.x, -_size.y * _pivot.y, _size.x, _size.y}; }
  // The corners in world space: bottom left, top left, top right, bottom right.
  std::array<Vec3, 4> WorldCorners() const;

  // The parent's rectangle; null when there is none.
  RectTransform* ParentRect() const;
  // The rectangle of an object; null for objects outside of the user interface.
  static RectTransform* Of(const SceneObject& object);

  // Converts a point of the screen to local space. `camera` is null for an overlay canvas. Nothing when the point's ray
  // doesn't hit the plane of the rectangle.
  std::optional<Vec2> ScreenToLocal(Vec2 point, const Camera* camera) const;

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

  // The size of the parent; zero when there is none.
  Vec2 ParentSize() const;
  // The position of the pivot in the parent's space for an anchored position of 0.
  Vec2 Base() const;
  // Calculates size and position, also of all objects below that depend on them. Notifies the components afterwards.
  void Refresh(bool isPivotMoved = false);
  void Refresh(std::vector<Component*>& resized, bool isPivotMoved);
  // Tells the canvas that objects or components were added, removed or reordered.
  void MarkTree() const;

  Vec2 _anchorMin = {0.5f, 0.5f};
  Vec2 _anchorMax = {0.5f, 0.5f};
  Vec2 _pivot = {0.5f, 0.5f};
  Vec2 _anchoredPosition;
  Vec2 _sizeDelta = {100, 100};
  Vec2 _size = {100, 100};

  // The enabled components of the object that affect canvases. They register themselves.
  std::vector<Graphic*> _graphics;
  CanvasGroup* _group = nullptr;
  RectMask* _mask = nullptr;
  Canvas* _canvas = nullptr;     // also a disabled one, because it hides all objects below
  CanvasTree* _tree = nullptr;   // the tree that has the rectangle
  uint32_t _node = 0;            // the index of the rectangle's node in that tree
  bool _isLayoutMarked = false;  // the LayoutQueue has the object
};

}  // namespace engine
