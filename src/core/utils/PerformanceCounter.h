#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Clock.h"

// Counters for performance statistics. Each object may only be used on one thread.
namespace core {

// The average of the last samples; if cumulative, of all samples so far.
class SamplesAverageCounter {
 public:
  SamplesAverageCounter(size_t samplesCapacity, bool cumulative) : _samples(samplesCapacity), _cumulative(cumulative) {}

  void RecordValue(float value);
  float CalculateAverage() const;  // 0 without samples
  void Reset();

 private:
  float Sum(size_t count) const;

  std::vector<float> _samples;  // a ring buffer
  const bool _cumulative;
  size_t _sampleWriteIndex = 0;
  size_t _samplesCount = 0;
  float _cumulativeCount = 0;  // how often the ring buffer was full
  float _cumulativeAverage = 0;
};

// Average, minimum and maximum of samples. A minimum or maximum of 0 or less counts as unset. After `timeToResetMinMax`
// seconds without a new extreme, the current value replaces it.
class PerformanceCounter {
 public:
  // `timeToResetMinMax` is in seconds; 0 keeps the extremes forever.
  PerformanceCounter(size_t samplesCapacity, int32_t timeToResetMinMax, bool cumulative)
      : _samplesAverageCounter(samplesCapacity, cumulative), _timeToResetMinMax(timeToResetMinMax) {}

  float MinValue() const { return _min.value; }
  float MaxValue() const { return _max.value; }
  float CurrentSampleValue() const { return _currentSampleValue; }
  float AverageValue() const { return _samplesAverageCounter.CalculateAverage(); }

  // `deltaTime` is the time since the last call, in seconds.
  void RecordValue(float value, float deltaTime);
  // Records several samples of the same time; the last one becomes the current value.
  void RecordValues(std::span<const float> values, float deltaTime);
  void ResetMinMax() { _min = _max = {}; }
  void ResetAverageCounter() { _samplesAverageCounter.Reset(); }

 private:
  struct Extreme {
    float value = 0;
    float timePassed = 0;  // since the last new extreme
  };

  void SetCurrent(float value, float deltaTime);
  void Age(Extreme& extreme, float deltaTime) const;

  SamplesAverageCounter _samplesAverageCounter;
  const int32_t _timeToResetMinMax;
  float _currentSampleValue = 0;
  Extreme _min, _max;
};

// Measures the duration of an operation in milliseconds.
class PerformanceStopwatch {
 public:
  PerformanceStopwatch(size_t samplesCount, int32_t timeToResetMinMax)
      : _counter(samplesCount, timeToResetMinMax, false) {}

  void Start() { _stopwatch.Restart(); }
  void Stop(float deltaTime) { _counter.RecordValue(static_cast<float>(_stopwatch.Milliseconds()), deltaTime); }

  float AvgValue() const { return _counter.AverageValue(); }
  void ResetValues() {
    _counter.ResetMinMax();
    _counter.ResetAverageCounter();
  }

 private:
  PerformanceCounter _counter;
  engine::Stopwatch _stopwatch;
};

class MemoryCounter {
 public:
  explicit MemoryCounter(std::string name) : _name(std::move(name)) {}

  const std::string& Name() const { return _name; }
  // Use negative numbers for freed memory.
  void Track(int64_t bytes) { _allocatedBytes += bytes; }
  float AllocatedMBytes() const { return static_cast<float>(_allocatedBytes) / 1'048'576; }

 private:
  const std::string _name;
  int64_t _allocatedBytes = 0;
};

}  // namespace core
