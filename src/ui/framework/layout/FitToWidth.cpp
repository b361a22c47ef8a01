/*
 * Scales an object down to the width of its parent and enlarges its rectangle by the inverse, so
 * that it still covers the parent. Fit runs when the component is enabled and when the rectangle
 * changes; it first decides whether the parts belong in their narrow places, since that selects
 * the width to scale by.
 */
#include "ui/framework/layout/FitToWidth.h"

#include <algorithm>
#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"

namespace ui {

void FitToWidth::Describe(engine::TypeBuilder<FitToWidth>& t) {
  t.Base<engine::Component>();
  t.Field("_width", &FitToWidth::_width);
  t.Field("_largestWidth", &FitToWidth::_largestWidth);
  t.Field("_smallestScale", &FitToWidth::_smallestScale);
  t.Field("_narrowWidth", &FitToWidth::_narrowWidth);
  t.Field("_narrowPlaces", &FitToWidth::_narrowPlaces);
}

void FitToWidth::NarrowPlace::Describe(engine::TypeBuilder<NarrowPlace>& t) {
  t.Field("Part", &NarrowPlace::Part);
  t.Field("Position", &NarrowPlace::Position);
  t.Field("Size", &NarrowPlace::Size);
  t.Field("IsLeftOut", &NarrowPlace::IsLeftOut);
}

void FitToWidth::Fit() {
  engine::RectTransform* rect = engine::RectTransform::Of(Object());
  const engine::RectTransform* parent = rect ? rect->ParentRect() : nullptr;
  if (!parent || parent->Size().x <= 0) return;
  // With a width of 1920 and a smallest scale of 0.5, parents below 960 are narrow. A smallest
  // scale of 0 turns the narrow places off.
  const bool isNarrow = parent->Size().x < _width * _smallestScale;
  if (std::exchange(_isNarrow, isNarrow) != isNarrow) MoveParts();
  const float scale = std::min(1.0f, parent->Size().x / (isNarrow ? _narrowWidth : _width));
  // With stretched anchors, a parent of 960 by 540 at scale 0.5 gives an extra 960 by 540: the
  // rectangle is 1920 by 1080 and appears as 960 by 540.
  engine::Vec2 beyondParent = parent->Size() * (1 / scale - 1);
  // For a largest width of 2400 in a parent of 3000, this gives -600.
  if (_largestWidth > 0) beyondParent.x = std::min(beyondParent.x, _largestWidth - parent->Size().x);
  // OnRectChanged leads back to Fit, so values that already fit aren't written again.
  if (rect->LocalScale().x == scale && rect->SizeDelta() == beyondParent) return;
  rect->SetLocalScale({scale, scale, 1});
  rect->SetSizeDelta(beyondParent);
}

// Swaps each part's current place with the stored one, so the same call moves the parts there and
// back. It may only run when _isNarrow changes; a second call in between would undo the first.
void FitToWidth::MoveParts() {
  for (NarrowPlace& place : _narrowPlaces) {
    engine::RectTransform& part = *place.Part;
    if (place.IsLeftOut) {
      part.SetLocalScale(engine::Vec3::One() * (_isNarrow ? 0 : 1));
      continue;
    }
    const engine::Vec2 position = part.AnchoredPosition(), size = part.SizeDelta();
    part.SetAnchoredPosition(std::exchange(place.Position, position));
    part.SetSizeDelta(std::exchange(place.Size, size));
  }
}

}  // namespace ui
