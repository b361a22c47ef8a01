#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace engine {

// The speed of a change over time. "In" starts slowly, "Out" ends slowly.
enum class Ease : uint8_t {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InQuart,
  OutQuart,
  InOutQuart,
  InBounce,
  OutBounce,
  InOutBounce
};
void Describe(TypeBuilder<Ease>& t);

// The fraction of the change after that fraction of the time, both from 0 to 1.
float Eased(Ease ease, float part);

}  // namespace engine
