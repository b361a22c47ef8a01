/*
 * Sorts samples into buckets by upper bound and gives column titles and counts as matching text
 * rows separated by semicolons.
 */
#include "core/random/HistogramCounter.h"

#include <algorithm>

#include "engine/base/Error.h"

namespace core {

HistogramCounter::HistogramCounter(std::span<const int32_t> rangeSet) {
  if (rangeSet.empty()) throw engine::Argument("Range set must contains at least one value");
  for (int32_t maxValue : rangeSet) {
    _buckets.push_back({maxValue});
    _columns += std::to_string(maxValue) + ";";
  }
  // Bounds 10 and 20 give "10;20;21+". The sum uses 64 bits, as INT32_MAX + 1 would overflow 32.
  _columns += std::to_string(int64_t{rangeSet.back()} + 1) + "+";
  _buckets.push_back({INT32_MAX});
}

void HistogramCounter::RecordValue(float value) {
  // The first match wins, which is why bounds must ascend: 10 falls under 10, 10.5 under 20.
  auto bucket =
      std::ranges::find_if(_buckets, [&](const Bucket& b) { return static_cast<float>(b.MaxValue) >= value; });
  // NaN fails each comparison and isn't counted.
  if (bucket != _buckets.end()) ++bucket->Count;
}

void HistogramCounter::Reset() {
  for (Bucket& bucket : _buckets) bucket.Count = 0;
}

std::string HistogramCounter::GetValues() const {
  std::string values;
  for (const Bucket& bucket : _buckets) values += (values.empty() ? "" : ";") + std::to_string(bucket.Count);
  return values;
}

}  // namespace core
