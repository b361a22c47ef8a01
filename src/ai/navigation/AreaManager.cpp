/*
 * Draws random points from the boxes of an area, and tests whether an area contains a point. A
 * draw picks a box, then a position along each of its axes. The query for a single point advances
 * the shared generator; the queries for several points are const and run on a copy of it, which is
 * why they repeat their results. The containment tests are left to AreaUtils.
 */
#include "ai/navigation/AreaManager.h"

#include <span>

#include "ai/navigation/AreaUtils.h"
#include "core/random/RandomUtils.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"

namespace ai {

using engine::Entity;
using engine::Vec3;

namespace {

// Holds a reference to the box, so it must not outlive the boxes it was drawn from.
struct PointInBox {
  const AreaBoxElement& Box;
  Vec3 Point;

  // Removes the part of the offset that runs along the box's own Y axis, which needs an axis of
  // length 1. For an upright box centred at height 10, a point at height 12 moves to 10.
  Vec3 OnMiddlePlane() const {
    const Vec3 way = Point - Box.Center;
    return Box.Center + way - Box.AxisY * engine::Dot(way, Box.AxisY);
  }
};

// Needs at least one box. Boxes are equally likely whatever their size, so points lie denser in
// small ones.
PointInBox DrawPoint(std::span<const AreaBoxElement> boxes, engine::Xorshift32& random) {
  const AreaBoxElement& box = boxes[random.NextIndex(static_cast<uint32_t>(boxes.size()))];
  Vec3 point = box.Center;
  // With an extent of 3, a random number of 0.75 gives an offset of 1.5 along the axis; 0 gives
  // -3.
  point += 2 * box.AxisX * (box.Extents.x * (random.NextFloat() - 0.5f));
  point += 2 * box.AxisY * (box.Extents.y * (random.NextFloat() - 0.5f));
  point += 2 * box.AxisZ * (box.Extents.z * (random.NextFloat() - 0.5f));
  return {box, point};
}

std::span<const AreaBoxElement> BoxesOf(const engine::World& world, Entity area) {
  const auto* boxes = world.Get<AreaBoxesList>(area);
  return boxes ? std::span(boxes->begin(), boxes->end()) : std::span<const AreaBoxElement>();
}

// Returns the parts of the boxes that lie inside the cube. Ignores that boxes may be turned.
std::vector<AreaBoxElement> Clip(std::span<const AreaBoxElement> boxes, const engine::Aabb& cube) {
  std::vector<AreaBoxElement> clipped;
  // The loop works on copies, so the stored area keeps its size; the axes carry over unchanged.
  for (AreaBoxElement box : boxes) {
    const engine::Aabb bounds{box.Center - box.Extents, box.Center + box.Extents};
    if (!bounds.Overlaps(cube)) continue;
    const engine::Aabb common{engine::Max(bounds.min, cube.min), engine::Min(bounds.max, cube.max)};
    // On one axis, a box from -5 to 5 and a cube from 3 to 9 share 3 to 5, which gives centre 4
    // and extent 1.
    box.Center = common.Center();
    box.Extents = common.Size() * 0.5f;
    clipped.push_back(box);
  }
  return clipped;
}

}  // namespace

AreaManager::AreaManager(engine::World& world)
    : _world(world), _random(engine::Xorshift32::FromSeed(core::RandomUtils::CalculateRandomSeedFromTicks())) {}

bool AreaManager::TryGetRandomPointInsideArea(Entity areaEntity, Vec3& point) {
  const auto boxes = BoxesOf(_world, areaEntity);
  // On failure the caller's point is overwritten with a default vector.
  point = boxes.empty() ? Vec3() : DrawPoint(boxes, _random).Point;
  return !boxes.empty();
}

bool AreaManager::TryGetRandomPointsInsideArea(Entity areaEntity, std::vector<Vec3>& points, int32_t count,
                                               bool projectOnAreaBoxElementXzPlane) const {
  points.clear();
  const auto boxes = BoxesOf(_world, areaEntity);
  if (boxes.empty()) return false;
  engine::Xorshift32 random = _random;
  for (int32_t i = 0; i < count; ++i) {
    const PointInBox drawn = DrawPoint(boxes, random);
    points.push_back(projectOnAreaBoxElementXzPlane ? drawn.OnMiddlePlane() : drawn.Point);
  }
  return true;
}

bool AreaManager::TryGetRandomPointsInsideAreaWithRestrictions(Entity areaEntity, std::vector<Vec3>& points,
                                                               int32_t count, Vec3 interestPoint,
                                                               engine::Vec2 minMaxDistanceRestriction,
                                                               bool projectOnAreaBoxElementXzPlane) const {
  points.clear();
  const auto boxes = BoxesOf(_world, areaEntity);
  if (boxes.empty()) return false;
  const auto [min, max] = minMaxDistanceRestriction;
  const Vec3 reach{max, max, max};
  const std::vector<AreaBoxElement> near = Clip(boxes, {interestPoint - reach, interestPoint + reach});
  // The area has boxes, so this counts as success although none of them is near enough and the
  // list stays empty.
  if (near.empty()) return true;
  engine::Xorshift32 random = _random;
  for (int32_t i = 0; i < count; ++i) {
    const PointInBox drawn = DrawPoint(near, random);
    // A rejected draw isn't repeated; it uses up one of the `count` attempts.
    if (engine::Distance(interestPoint, drawn.Point) < min) continue;
    points.push_back(projectOnAreaBoxElementXzPlane ? drawn.OnMiddlePlane() : drawn.Point);
  }
  return true;
}

bool AreaManager::IsAreaContainsPoint(Entity areaEntity, Vec3 point) const {
  const auto* bounds = _world.Get<AreaBounds>(areaEntity);
  return bounds && AreaUtils::IsAreaContainsPoint(_world.Get<AreaBoxesList>(areaEntity), *bounds, point, false);
}

bool AreaManager::IsExtendedAreaContainsPoint(Entity areaEntity, Vec3 extends, Vec3 point) const {
  // Doesn't look at the area's bounds, as the extended boxes can reach beyond them.
  return AreaUtils::IsExtendedAreaContainsPoint(_world.Get<AreaBoxesList>(areaEntity), extends, point, false);
}

}  // namespace ai
