#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>

#include "engine/types/TypeInfo.h"

namespace engine {

// Names a thing of a world. The index is used again after its end, then with a higher version; all zero names nothing.
// Everything asked of a null or dead entity answers "absent".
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
