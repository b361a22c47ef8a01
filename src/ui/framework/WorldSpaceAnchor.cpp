/*
 * Projects a world position through the main camera and moves the object to the matching place on
 * the root canvas. An anchor source, if set, renews the position first; when it has none to give,
 * the last one stays in use. Without a camera or a canvas the object isn't moved.
 */
#include "ui/framework/WorldSpaceAnchor.h"

#include "engine/render/Camera.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "ui/framework/PlacementHelpers.h"

namespace ui {

void WorldSpaceAnchor::Describe(engine::TypeBuilder<WorldSpaceAnchor>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kLateUpdate);
  t.Field("_clampPositionByParent", &WorldSpaceAnchor::_clampPositionByParent);
}

void WorldSpaceAnchor::ManualUpdate() {
  engine::Vec3 source;
  if (_worldAnchorSource && _worldAnchorSource->TryRetrievePosition(source)) _anchorPosition = source;
  const engine::Camera* camera = engine::Camera::Main();
  const engine::Canvas* canvas = engine::RootCanvas(Object());
  if (!camera || !canvas) return;
  const engine::Vec3 seenAt = camera->WorldToViewport(_anchorPosition);
  // Half is taken off to count from the middle: 0.75 across a canvas 1000 wide gives 250.
  engine::Vec2 place = (engine::Vec2{seenAt.x, seenAt.y} - engine::Vec2{0.5f, 0.5f}) * canvas->GetRect().Size();

  engine::RectTransform& rect = *engine::RectTransform::Of(Object());
  const engine::RectTransform* parent = rect.ParentRect();
  if (_clampPositionByParent && parent) {
    const engine::Rect bounds = parent->LocalRect(), own = rect.LocalRect();
    // The range of offsets that keeps the object inside its parent: a parent from -500 to 500 and
    // an object from -50 to 50 give -450 to 450.
    const engine::Vec2 low = bounds.Min() - own.Min(), high = bounds.Max() - own.Max();
    // Behind the camera everything is seen mirrored.
    if (seenAt.z < 0) place = {place.x > 0 ? low.x : high.x, -place.y};
    place = KeepWithin(place, low, high);
  }
  rect.SetAnchoredPosition(place);
}

}  // namespace ui
