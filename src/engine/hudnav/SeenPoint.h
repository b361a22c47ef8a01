#pragma once

#include "engine/math/Types.h"

namespace engine {

class Camera;
class Canvas;

// The place on a canvas where a camera sees a point of the world, relative to the middle of the canvas.
struct SeenPoint {
  Vec2 place;
  bool isBehind = false;  // behind the camera, where everything is seen mirrored

  static SeenPoint Of(Vec3 point, const Camera& camera, const Canvas& canvas);

  bool IsWithin(Vec2 low, Vec2 high) const;
  // The nearest place within the bounds; the left or the right edge for points behind the camera. If the bounds cross,
  // returns one of them.
  Vec2 Within(Vec2 low, Vec2 high) const;
};

}  // namespace engine
