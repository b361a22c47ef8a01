/*
 * Projects a world point through the main camera onto the root canvas and writes the result to the
 * object's anchored position. While a source delivers positions, they replace the stored point;
 * when it has none, the last point stays in use. Without a camera or a canvas, the object stays
 * where it is.
 */
#include "ui/framework/layout/WorldSpaceAnchor.h"

#include <algorithm>

#include "engine/hudnav/SeenPoint.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"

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
  const engine::SeenPoint seen = engine::SeenPoint::Of(_anchorPosition, *camera, *canvas);
  engine::RectTransform& rect = *engine::RectTransform::Of(Object());
  const engine::RectTransform* parent = rect.ParentRect();
  if (!_clampPositionByParent || !parent) {
    constexpr float kOutside = 3000;  // from the middle: points behind the camera lie outside of the canvas
    // A point behind the camera at (300, 400) has the length 500, so the scale is -6 and the
    // object lands at (-1800, -2400). The lower limit of 1 prevents a division by zero.
    const float scale = seen.isBehind ? -kOutside / std::max(Length(seen.place), 1.0f) : 1;
    return rect.SetAnchoredPosition(seen.place * scale);
  }
  const engine::Rect bounds = parent->LocalRect(), own = rect.LocalRect();
  // In a parent from -500 to 500, an object from -50 to 50 may move from -450 to 450, so that its
  // edges stay inside too.
  rect.SetAnchoredPosition(seen.Within(bounds.Min() - own.Min(), bounds.Max() - own.Max()));
}

}  // namespace ui
