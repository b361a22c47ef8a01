#pragma once

#include <cstdint>

namespace battle {

// How many of its effects a distant thing shows: the higher, the fewer.
enum class VisualFxLodGroup : int32_t { LodZero = 0, LodOne = 1, LodTwo = 2, Culled = 3 };

}  // namespace battle
