#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/types/TypeInfo.h"

namespace engine {

// A set of the 32 layers of scene objects. In files: their names ("Default, UI"), "Everything" or "Nothing".
struct LayerMask {
  ENGINE_RECORD(LayerMask)
  uint32_t bits = UINT32_MAX;

  static LayerMask Nothing() { return {0}; }
  // Logs and ignores unknown layers.
  static std::optional<LayerMask> Parse(std::string_view text);
  std::string ToString() const;

  constexpr bool Has(int layer) const { return (bits >> layer & 1) != 0; }
  friend constexpr bool operator==(const LayerMask&, const LayerMask&) = default;
};

}  // namespace engine
