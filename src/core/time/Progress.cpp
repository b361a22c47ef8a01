/*
 * Computes percentages and readable byte amounts for a Progress.
 */
#include "core/time/Progress.h"

#include <limits>

namespace core {

float Progress::GetPercent() const {
  // Not clamped: 150 of 100 gives 150.
  return Target < std::numeric_limits<float>::denorm_min() ? 0 : Current * 100 / Target;
}

Progress::Amount Progress::ConvertBytes(float bytes) {
  constexpr float kKb = 1024, kMb = 1'048'576, kGb = 1'073'741'824;
  if (bytes < kKb) return {bytes, Bytes::B};
  // For example, 1536 bytes become 1.5 KB.
  if (bytes < kMb) return {bytes / kKb, Bytes::KB};
  if (bytes < kGb) return {bytes / kMb, Bytes::MB};
  return {bytes / kGb, Bytes::GB};
}

}  // namespace core
