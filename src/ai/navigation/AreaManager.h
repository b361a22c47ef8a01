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

// Answers questions about the areas of the map: where guards stand, and whatever scripts test points against. All give
// false for an entity that is no area.
class AreaManager {
 public:
  explicit AreaManager(engine::World& world);

  bool TryGetRandomPointInsideArea(engine::Entity areaEntity, engine::Vec3& point);
  // Replaces the points. Projected ones lie half way up their box. Each call gives the same points again, until
  // TryGetRandomPointInsideArea has drawn one.
  bool TryGetRandomPointsInsideArea(engine::Entity areaEntity, std::vector<engine::Vec3>& points, int32_t count,
                                    bool projectOnAreaBoxElementXzPlane) const;
  // The same near a point: not nearer than the minimum, and inside a cube that reaches as far as the maximum. Those
  // that turn out too near are left out, so there may be fewer, or none.
  bool TryGetRandomPointsInsideAreaWithRestrictions(engine::Entity areaEntity, std::vector<engine::Vec3>& points,
                                                    int32_t count, engine::Vec3 interestPoint,
                                                    engine::Vec2 minMaxDistanceRestriction,
                                                    bool projectOnAreaBoxElementXzPlane) const;

  bool IsAreaContainsPoint(engine::Entity areaEntity, engine::Vec3 point) const;
  // With its boxes grown along their own axes.
  bool IsExtendedAreaContainsPoint(engine::Entity areaEntity, engine::Vec3 extends, engine::Vec3 point) const;

 private:
  const engine::World& _world;
  engine::Xorshift32 _random;
};

}  // namespace ai
