#include "battle/stage/camera/FreeView.h"

#include <algorithm>
#include <initializer_list>

#include "engine/math/Vector.h"
#include "engine/physics/CollisionWorld.h"

namespace battle {

using engine::Vec3;

// The part of the character that has to be seen, relative to CameraLookAt::CenteredPosition. Close behind the
// character, a crate or a barrier that hides it would cover a good part of the picture.
constexpr Vec3 kBody = {0, -0.6f, 0};

FreeView FindView(const engine::CollisionWorld& collisions, const CameraLookAt& lookAt, Vec3 camera, float size) {
  const Vec3 middle = lookAt.CenteredPosition, back = camera - lookAt.Position;
  const Vec3 right = engine::NormalizeOrZero(lookAt.Position - middle);
  const float reach = engine::Distance(middle, lookAt.Position);
  engine::CollisionHit hit;

  // Returns how far the camera has to come forward at this distance beside the middle, to see these points.
  const auto findWay = [&](float beside, std::initializer_list<Vec3> points) {
    const Vec3 eye = middle + right * beside + back;
    float way = 0;
    for (const Vec3 seen : points)
      if (collisions.CastRay(seen, eye, kCameraObstacles, hit))
        way = std::max(way, engine::Distance(hit.position, eye) + size);
    return way;
  };
  const auto isFree = [&](float beside) { return findWay(beside, {middle + right * beside, middle + kBody}) == 0; };

  // A post at the shoulder isn't in the way, a wall is.
  constexpr float kBesideSight = 0.25f, kWide = 0.4f;  // metres for each metre from the camera: 14 and 22 degrees
  float room = reach + kWide * Length(back);           // metres to the right of the middle
  if (collisions.CastRay(middle, middle + right * (room + size), kCameraObstacles, hit))
    room = std::max(engine::Distance(middle, hit.position) - size, 0.0f);
  const float shoulder = isFree(reach) ? reach : std::min(room, reach);

  // Beside the crosshair, only what is wide covers a good part of the picture: a wall, seen past a doorway.
  const auto findWayBeside = [&](float angle) {
    const float beside = std::max(std::min(shoulder + angle * Length(back), room), shoulder);
    return findWay(shoulder, {middle + right * beside});
  };
  // The same for the wall above a doorway that the character has just left.
  const Vec3 above = middle + right * shoulder;
  float headroom = kWide * Length(back);
  if (collisions.CastRay(above, above + Vec3{0, headroom + size, 0}, kCameraObstacles, hit))
    headroom = std::max(hit.position.y - above.y - size, 0.0f);
  const auto findWayAbove = [&](float angle) {
    return findWay(shoulder, {above + Vec3{0, std::min(angle * Length(back), headroom), 0}});
  };
  constexpr float kAboveSight = 0.12f;                  // 7 degrees
  constexpr float kLeftShoulder = -0.2f, kEdge = 0.2f;  // metres; kEdge: between the line of sight and an edge
  const float way = findWay(shoulder, {middle + right * shoulder, middle + kBody, middle + right * kLeftShoulder});
  FreeView view{.Forward = std::max({way, std::min(findWayBeside(kBesideSight), findWayBeside(kWide)),
                                     std::min(findWayAbove(kAboveSight), findWayAbove(kBesideSight))}),
                .Inwards = reach - shoulder};
  for (const float part : {1.0f, 0.6f, 0.3f, 0.0f}) {
    view.InwardsOnly = reach - shoulder * part;
    if (isFree(shoulder * part) && isFree(shoulder * part + kEdge)) return view;
  }
  view.IsBlocked = true;
  return view;
}

Vec3 GetWay(const CameraLookAt& lookAt, Vec3 camera, float forward, float inwards) {
  return engine::NormalizeOrZero(lookAt.Position - camera) * forward +
         engine::NormalizeOrZero(lookAt.CenteredPosition - lookAt.Position) * inwards;
}

Vec3 PushOffWalls(const engine::CollisionWorld& collisions, const CameraLookAt& lookAt, Vec3 camera, Vec3 way,
                  float size) {
  engine::CollisionHit wall, other;
  if (!collisions.Distance(camera + way, size, kCameraObstacles, wall)) return way;
  const Vec3 pushed = way + wall.normal * (size - wall.fraction);
  const bool isHidden = collisions.CastRay(lookAt.CenteredPosition + kBody, camera + pushed, kCameraObstacles, other);
  return isHidden ? way : pushed;
}

}  // namespace battle
