#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Random.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"

namespace engine {
class World;
}

namespace ai {

// Queries about the areas of the map: guarded areas, and areas for scripts. All functions return false for an entity
// that is no area.
class AreaManager {
 public:
  explicit AreaManager(engine::World& world);

  bool TryGetRandomPointInsideArea(engine::Entity areaEntity, engine::Vec3& point);
  // Replaces the content of `points`. Projected points are at half the height of their box. Every call returns the same
  // points, until TryGetRandomPointInsideArea is called.
  bool TryGetRandomPointsInsideArea(engine::Entity areaEntity, std::vector<engine::Vec3>& points, int32_t count,
                                    bool projectOnAreaBoxElementXzPlane) const;
  // The same for points near `interestPoint`: inside a cube with the maximum distance, but not nearer than the minimum.
  // Points that are too near are left out, so there may be fewer than `count`, or none.
  bool TryGetRandomPointsInsideAreaWithRestrictions(engine::Entity areaEntity, std::vector<engine::Vec3>& points,
                                                    int32_t count, engine::Vec3 interestPoint,
                                                    engine::Vec2 minMaxDistanceRestriction,
                                                    bool projectOnAreaBoxElementXzPlane) const;

  bool IsAreaContainsPoint(engine::Entity areaEntity, engine::Vec3 point) const;
  // Extends the boxes of the area along their own axes before the test.
  bool IsExtendedAreaContainsPoint(engine::Entity areaEntity, engine::Vec3 extends, engine::Vec3 point) const;

 private:
  const engine::World& _world;
  engine::Xorshift32 _random;
};

}  // namespace ai
