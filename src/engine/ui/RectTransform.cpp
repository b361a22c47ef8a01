/*
 * Derives the size and local position of a rectangle from its anchors, pivot, anchored position
 * and size delta. The setters store these values and call Refresh, which recalculates the
 * rectangle, passes a changed size or pivot on to the children and notifies the components at the
 * end. Where the place or the parent is changed from outside, the stored values are calculated
 * backwards instead. The remaining callbacks tell the canvas tree and the layouts that the
 * hierarchy has changed.
 */
#include "engine/ui/RectTransform.h"

#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/scene/ComponentLife.h"
#include "engine/scene/SceneHost.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/CanvasTree.h"
#include "engine/ui/Layout.h"
#include "engine/ui/LayoutQueue.h"
#include "engine/ui/UiHost.h"

namespace engine {

// The calculated `_size` is no field, so OnFieldsSet has to derive it after loading.
void RectTransform::Describe(TypeBuilder<RectTransform>& t) {
  t.Base<Transform>();
  t.Field("anchorMin", &RectTransform::_anchorMin);
  t.Field("anchorMax", &RectTransform::_anchorMax);
  t.Field("pivot", &RectTransform::_pivot);
  t.Field("position", &RectTransform::_anchoredPosition);
  t.Field("size", &RectTransform::_sizeDelta);
}

RectTransform* RectTransform::Of(const SceneObject& object) {
  Transform& transform = object.GetTransform();
  // Comparing the exact type is enough for the cast, because the class is final.
  return &transform.GetType() == &StaticType() ? static_cast<RectTransform*>(&transform) : nullptr;
}

RectTransform* RectTransform::ParentRect() const {
  const SceneObject* parent = Object().Parent();
  return parent ? Of(*parent) : nullptr;
}

// --- Size and place

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
  // Without a change nothing may be refreshed, as that would mark layouts as stale.
  if (min == _anchorMin && max == _anchorMax) return;
  _anchorMin = min;
  _anchorMax = max;
  Refresh();
}

void RectTransform::SetPivot(Vec2 pivot) {
  if (pivot == _pivot) return;
  _pivot = pivot;
  // Even at the same size a new pivot shifts the local rectangle: from 0.5 to 0, the left edge of
  // a width of 100 goes from -50 to 0.
  Refresh(true);
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
  if (position == _anchoredPosition) return;
  _anchoredPosition = position;
  Refresh();
}

void RectTransform::SetSizeDelta(Vec2 delta) {
  if (delta == _sizeDelta) return;
  _sizeDelta = delta;
  Refresh();
}

void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
  const Vec2 delta = max - min;
  // Offsets of 10 and -10 give a delta of -20 and, with a pivot of 0.5, a position of 0.
  const Vec2 position = min + delta * _pivot;
  if (delta == _sizeDelta && position == _anchoredPosition) return;
  _sizeDelta = delta;
  _anchoredPosition = position;
  Refresh();
}

void RectTransform::FillParent() {
  _anchorMin = {0, 0};
  _anchorMax = {1, 1};
  _anchoredPosition = _sizeDelta = {};
  Refresh();
}

void RectTransform::SetSize(Axis axis, float size) {
  Vec2 both = _size;
  Along(both, axis) = size;
  SetSize(both);
}

void RectTransform::SetSize(Vec2 size) {
  // The stored size comes from a sum of rounded floats, so an exact comparison could see a change
  // where there is none.
  const auto isSame = [](float a, float b) { return std::abs(a - b) <= 1e-5f * std::abs(b); };
  if (isSame(size.x, _size.x) && isSame(size.y, _size.y)) return;
  // With anchors 0 and 1 in a parent of 400, a size of 300 becomes a delta of -100.
  SetSizeDelta(size - ParentSize() * (_anchorMax - _anchorMin));
}

void RectTransform::SetInset(Axis axis, float distance, float size) {
  // y points up, so the upper edge is at 1 and distances from it are negative. Distance 10, size
  // 40 and pivot 0.5 give 30 along x and -30 along y.
  const float edge = axis == Axis::X ? 0.0f : 1.0f;
  const float pivot = Along(_pivot, axis);
  const float position = axis == Axis::X ? distance + size * pivot : -distance - size * (1 - pivot);
  if (Along(_anchorMin, axis) == edge && Along(_anchorMax, axis) == edge && Along(_sizeDelta, axis) == size &&
      Along(_anchoredPosition, axis) == position)
    return;
  Along(_anchorMin, axis) = Along(_anchorMax, axis) = edge;
  Along(_sizeDelta, axis) = size;
  Along(_anchoredPosition, axis) = position;
  Refresh();
}

Vec2 RectTransform::ParentSize() const {
  const RectTransform* parent = ParentRect();
  return parent ? parent->_size : Vec2();
}

Vec2 RectTransform::Base() const {
  const RectTransform* parent = ParentRect();
  // In a parent 200 wide with pivot 0.5, both anchors at 0 give -100, its left edge.
  return parent ? (_anchorMin + (_anchorMax - _anchorMin) * _pivot - parent->_pivot) * parent->_size : Vec2();
}

void RectTransform::Refresh(bool isPivotMoved) {
  const UiHost* host = UiHost::Find();
  // Sizes set by a running layout don't count as changes, or each layout would flag its own
  // objects again.
  if (!host || !host->Layouts().IsRebuilding()) LayoutQueue::MarkStale(Object());
  // Components are called only after the whole branch is calculated, so they don't see a mix of
  // old and new sizes.
  std::vector<Component*> resized;
  Refresh(resized, isPivotMoved);
  if (!resized.empty() && !Object().IsPrototype())
    SceneHost::Current().Life().CallAll(resized, "OnRectChanged", [](Component& each) { each.OnRectChanged(); });
}

void RectTransform::Refresh(std::vector<Component*>& resized, bool isPivotMoved) {
  const Vec2 size = ParentSize() * (_anchorMax - _anchorMin) + _sizeDelta;
  const bool isResized = size != _size;
  _size = size;
  const Vec2 place = Base() + _anchoredPosition;
  const Vec3 before = LocalPosition();
  if (isResized || isPivotMoved || place.x != before.x || place.y != before.y) PutAt({place.x, place.y, before.z});
  // After a mere move the children can stay as they are: their places are relative to this pivot
  // and depend only on size and pivot.
  if (!isResized && !isPivotMoved) return;

  for (const auto& component : Object().Components()) resized.push_back(component.get());
  for (size_t i = 0; i < Object().ChildCount(); ++i)
    if (RectTransform* child = Of(Object().Child(i))) child->Refresh(resized, false);
}

void RectTransform::OnPlaced() {
  const Vec3 place = LocalPosition();
  _anchoredPosition = Vec2{place.x, place.y} - Base();
}

void RectTransform::OnReparented(bool keepWorld) {
  // Chooses the delta that gives the old size in the new parent: size 100 with anchors 0 and 1 in
  // a parent of 400 needs -300.
  if (keepWorld) _sizeDelta = _size - ParentSize() * (_anchorMax - _anchorMin);
  Refresh();
}

void RectTransform::OnFieldsSet() {
  Transform::OnFieldsSet();
  Refresh();
}

// --- World and screen

std::array<Vec3, 4> RectTransform::WorldCorners() const {
  const Rect rect = LocalRect();
  const Vec2 min = rect.Min(), max = rect.Max();
  return {ToWorld({min.x, min.y, 0}), ToWorld({min.x, max.y, 0}), ToWorld({max.x, max.y, 0}),
          ToWorld({max.x, min.y, 0})};
}

std::optional<Vec2> RectTransform::ScreenToLocal(Vec2 point, const Camera* camera) const {
  // Without a camera, pixels of the screen are used directly as world coordinates.
  Vec3 world = {point.x, point.y, 0};
  if (camera) {
    const Ray ray = camera->ScreenPointToRay(point);
    const Vec3 normal = Forward();
    const float approach = Dot(ray.direction, normal);
    const float distance = Dot(Position() - ray.origin, normal) / approach;
    // Rejects rays parallel to the plane and planes behind the origin of the ray. The negated
    // comparison also catches NaN.
    if (!(std::abs(approach) > 1e-6f) || distance < 0) return std::nullopt;
    world = ray.At(distance);
  }
  const Vec3 local = ToLocal(world);
  return Vec2{local.x, local.y};
}

// --- Canvas and layout

void RectTransform::OnEnable() {
  MarkTree();
  MarkLayout(Object());
}

void RectTransform::OnDisable() {
  if (_tree) _tree->Forget(*this);
  // The parent is marked instead of the object, because layouts leave out inactive objects and the
  // others have to close the gap.
  if (const SceneObject* parent = Object().Parent()) MarkLayout(*parent);
}

void RectTransform::OnParentChanged() {
  if (_tree) _tree->Forget(*this);
}

void RectTransform::OnChildrenChanged() {
  MarkTree();
}

void RectTransform::MarkTree() const {
  LayoutQueue::MarkStale(Object());
  // A new object has no tree yet, so the nearest rectangle above that has one is used.
  for (const SceneObject* object = &Object(); object; object = object->Parent())
    if (const RectTransform* rect = Of(*object); rect && rect->_tree) return rect->_tree->MarkStale();
}

}  // namespace engine
