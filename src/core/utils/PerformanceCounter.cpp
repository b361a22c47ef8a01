/*
 * Averages samples in a ring buffer and tracks extremes that expire. PerformanceCounter hands each
 * sample to its SamplesAverageCounter, and SetCurrent then ages and updates the minimum and
 * maximum.
 */
#include "core/utils/PerformanceCounter.h"

#include <algorithm>
#include <numeric>

namespace core {

float SamplesAverageCounter::Sum(size_t count) const {
  return std::accumulate(_samples.begin(), _samples.begin() + static_cast<ptrdiff_t>(count), 0.0f);
}

void SamplesAverageCounter::RecordValue(float value) {
  _samples[_sampleWriteIndex++] = value;
  // Grows up to the capacity and stays there when the write index wraps.
  _samplesCount = std::max(_samplesCount, _sampleWriteIndex);
  if (_sampleWriteIndex < _samples.size()) return;
  _sampleWriteIndex = 0;
  if (!_cumulative) return;
  const float average = Sum(_samples.size()) / static_cast<float>(_samples.size());
  // Each full buffer has the same weight: after averages of 10 and 20, a third of 30 gives (15 * 2
  // + 30) / 3 = 20.
  _cumulativeAverage = (_cumulativeAverage * _cumulativeCount + average) / (_cumulativeCount + 1);
  _cumulativeCount += 1;
}

float SamplesAverageCounter::CalculateAverage() const {
  if (!_cumulative) return _samplesCount == 0 ? 0 : Sum(_samplesCount) / static_cast<float>(_samplesCount);
  const float before = _cumulativeCount * static_cast<float>(_samples.size());
  const float all = before + static_cast<float>(_sampleWriteIndex);
  // Only samples before the write index are not yet in the cumulative average. With a capacity of
  // 4, one full buffer averaging 10 and two new samples of 16 give (32 + 40) / 6 = 12.
  return all == 0 ? 0 : (Sum(_sampleWriteIndex) + _cumulativeAverage * before) / all;
}

void SamplesAverageCounter::Reset() {
  _sampleWriteIndex = _samplesCount = 0;
  _cumulativeCount = _cumulativeAverage = 0;
}

void PerformanceCounter::RecordValue(float value, float deltaTime) {
  _samplesAverageCounter.RecordValue(value);
  SetCurrent(value, deltaTime);
}

void PerformanceCounter::RecordValues(std::span<const float> values, float deltaTime) {
  if (values.empty()) return;
  for (float value : values) {
    _samplesAverageCounter.RecordValue(value);
    if (value > _max.value || _max.value <= 0) _max.value = value;
    if (value < _min.value || _min.value <= 0) _min.value = value;
  }
  SetCurrent(values.back(), deltaTime);
}

void PerformanceCounter::SetCurrent(float value, float deltaTime) {
  _currentSampleValue = value;
  // Ageing comes first, so that the current value replaces an expired extreme at once.
  Age(_min, deltaTime);
  if (value < _min.value || _min.value <= 0) _min = {value};
  Age(_max, deltaTime);
  if (value > _max.value || _max.value <= 0) _max = {value};
}

void PerformanceCounter::Age(Extreme& extreme, float deltaTime) const {
  extreme.timePassed += deltaTime;
  if (_timeToResetMinMax > 0 && extreme.timePassed > static_cast<float>(_timeToResetMinMax)) extreme = {};
}

}  // namespace core
