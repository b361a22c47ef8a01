#pragma once

#include <cstdint>

namespace engine {

// Ticks wrap around after 2^32: true when a lies less than half of that after b. Rules that compare plainly mean it.
constexpr bool IsNewer(uint32_t a, uint32_t b) {
  return static_cast<int32_t>(a - b) > 0;
}

}  // namespace engine
