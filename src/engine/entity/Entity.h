#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>

#include "engine/types/TypeInfo.h"

namespace engine {

// Identifies an entity of a world. After its end the index is reused with a higher version; zero in both fields means
// no entity. For a null or destroyed entity, all queries return that the component or value is absent.
struct Entity {
  ENGINE_RECORD(Entity)
  uint32_t index = 0;
  uint32_t version = 0;

  constexpr explicit operator bool() const { return version != 0; }
  friend constexpr bool operator==(const Entity&, const Entity&) = default;
};

}  // namespace engine

template <>
struct std::hash<engine::Entity> {
  size_t operator()(engine::Entity e) const { return std::hash<uint64_t>()(uint64_t{e.version} << 32 | e.index); }
};
