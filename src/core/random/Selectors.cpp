/*
 * Collects weights with their running sum and maps a number to an index through cumulative shares.
 */
#include "core/random/Selectors.h"

#include "engine/base/Error.h"

namespace core {

void IndexByWeightSelector::Add(float value) {
  if (value < 0) throw engine::OutOfRange("value", "Must be a positive value");
  _overallWeight += value;
  _weightList.push_back(value);
}

// When a negative weight throws, the ones before it stay added.
void IndexByWeightSelector::AddRange(std::span<const float> values) {
  for (float value : values) Add(value);
}

void IndexByWeightSelector::Clear() {
  _weightList.clear();
  _overallWeight = 0;
}

int32_t IndexByWeightSelector::GetIndex(float weight) const {
  const auto count = static_cast<int32_t>(_weightList.size());
  // Comes before the test for zeros, so a single weight of 0 still gives index 0.
  if (count == 1) return 0;
  // Also keeps the division below from dividing by 0.
  if (count == 0 || _overallWeight == 0) return -1;
  float share = 0;
  for (int32_t i = 0; i < count; ++i) {
    // Weights 1 and 3 give borders 0.25 and 1: 0.25 selects index 0, 0.3 selects index 1.
    share += _weightList[static_cast<size_t>(i)] / _overallWeight;
    if (weight <= share) return i;
  }
  return count - 1;  // rounding left the shares below 1
}

}  // namespace core
