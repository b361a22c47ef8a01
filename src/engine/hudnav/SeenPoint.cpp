/*
 * Projects a world point onto a canvas and tests or clamps the result against bounds.
 */
#include "engine/hudnav/SeenPoint.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"

namespace engine {

SeenPoint SeenPoint::Of(Vec3 point, const Camera& camera, const Canvas& canvas) {
  const Vec3 seenAt = camera.WorldToViewport(point);
  // On a canvas 800 wide, viewport x = 1 gives 400.
  return {(Vec2{seenAt.x, seenAt.y} - Vec2{0.5f, 0.5f}) * canvas.GetRect().Size(), seenAt.z < 0};
}

bool SeenPoint::IsWithin(Vec2 low, Vec2 high) const {
  return !isBehind && place.x >= low.x && place.y >= low.y && place.x <= high.x && place.y <= high.y;
}

Vec2 SeenPoint::Within(Vec2 low, Vec2 high) const {
  // Undoes the mirroring: a place with x > 0 goes to the left edge.
  const Vec2 seen = isBehind ? Vec2{place.x > 0 ? low.x : high.x, -place.y} : place;
  return {std::max(low.x, std::min(seen.x, high.x)), std::max(low.y, std::min(seen.y, high.y))};
}

}  // namespace engine
