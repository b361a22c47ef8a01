#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace engine {

constexpr uint32_t kAllCategories = 0xFFFFFFFF;

// Decides which objects collide: there are 32 categories, and each side belongs to some and collides with some.
struct CollisionFilter {
  ENGINE_RECORD(CollisionFilter)
  uint32_t belongsTo = kAllCategories;
  uint32_t collidesWith = kAllCategories;
  int32_t group = 0;  // if both sides have the same group: positive always collides, negative never; 0: no effect

  constexpr bool Meets(const CollisionFilter& other) const {
    if (group != 0 && group == other.group) return group > 0;
    return (belongsTo & other.collidesWith) != 0 && (other.belongsTo & collidesWith) != 0;
  }

  friend constexpr bool operator==(const CollisionFilter&, const CollisionFilter&) = default;
};

}  // namespace engine
