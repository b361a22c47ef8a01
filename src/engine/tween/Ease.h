#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace engine {

// How a change is spread over its time. "In" starts slowly, "Out" ends slowly.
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

// The part of the change that is done after that part of the time, both 0 to 1.
float Eased(Ease ease, float part);

}  // namespace engine
