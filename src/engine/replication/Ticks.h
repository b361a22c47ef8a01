#pragma once

#include <cstdint>

namespace engine {

// Whether tick a is later than b, allowing for the overflow after 2^32. Plain comparisons elsewhere are intended.
constexpr bool IsNewer(uint32_t a, uint32_t b) {
  return static_cast<int32_t>(a - b) > 0;
}

}  // namespace engine
