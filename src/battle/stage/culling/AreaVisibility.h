#pragma once

#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// The root of what one part of a map looks like.
class Area final : public engine::Component {
 public:
  ENGINE_TYPE(Area)
  void SetVisible(bool visible);
};

// A box of a map, and the areas that can be seen from inside.
class VisibilityVolumeAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(VisibilityVolumeAuthoring)
  enum class CombinationType : int32_t {
    Merge = 0,    // its areas are seen along with those of other volumes
    Override = 1  // whoever is inside sees only the areas of such volumes
  };

  engine::Aabb GetLocalAabb() const;
  // In the world, around the turned box. The object's scale doesn't count.
  engine::Aabb GetAabb() const;
  const std::vector<engine::Ref<Area>>& VisibleAreas() const { return _visibleAreas; }
  CombinationType Combination() const { return _combination; }

 private:
  engine::Vec3 _boxCenter;
  engine::Vec3 _boxSize = engine::Vec3::One();
  std::vector<engine::Ref<Area>> _visibleAreas;
  CombinationType _combination = CombinationType::Merge;
};
void Describe(engine::TypeBuilder<VisibilityVolumeAuthoring::CombinationType>& t);

}  // namespace battle
