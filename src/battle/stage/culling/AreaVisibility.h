#pragma once

#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// The root of the visible objects of one area of a map.
class Area final : public engine::Component {
 public:
  ENGINE_TYPE(Area)
  void SetVisible(bool visible);
};

// A box on a map, with the areas that are visible from inside.
class VisibilityVolumeAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(VisibilityVolumeAuthoring)
  enum class CombinationType : int32_t {
    Merge = 0,    // adds its areas to those of other volumes
    Override = 1  // inside, only the areas of Override volumes are visible
  };

  engine::Aabb GetLocalAabb() const;
  // In world space, around the rotated box. Ignores the object's scale.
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
