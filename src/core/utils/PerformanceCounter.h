#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Clock.h"

// What the performance statistics count with. Each object belongs to one thread.
namespace core {

// The average of the last samples, or, when cumulative, of all samples ever.
class SamplesAverageCounter {
 public:
  SamplesAverageCounter(size_t samplesCapacity, bool cumulative) : _samples(samplesCapacity), _cumulative(cumulative) {}

  void RecordValue(float value);
  float CalculateAverage() const;  // 0 without samples
  void Reset();

 private:
  float Sum(size_t count) const;

  std::vector<float> _samples;  // a ring
  const bool _cumulative;
  size_t _sampleWriteIndex = 0;
  size_t _samplesCount = 0;
  float _cumulativeCount = 0;  // how often the ring was full
  float _cumulativeAverage = 0;
};

// Average, minimum and maximum. A minimum or maximum of 0 or less counts as unset, and one that no sample has renewed
// for a while gives way to the current one.
class PerformanceCounter {
 public:
  // The time is in seconds; 0 keeps them for ever.
  PerformanceCounter(size_t samplesCapacity, int32_t timeToResetMinMax, bool cumulative)
      : _samplesAverageCounter(samplesCapacity, cumulative), _timeToResetMinMax(timeToResetMinMax) {}

  float MinValue() const { return _min.value; }
  float MaxValue() const { return _max.value; }
  float CurrentSampleValue() const { return _currentSampleValue; }
  float AverageValue() const { return _samplesAverageCounter.CalculateAverage(); }

  // `deltaTime` is the seconds since the last call.
  void RecordValue(float value, float deltaTime);
  // Samples of the same moment; the last becomes the current one.
  void RecordValues(std::span<const float> values, float deltaTime);
  void ResetMinMax() { _min = _max = {}; }
  void ResetAverageCounter() { _samplesAverageCounter.Reset(); }

 private:
  struct Extreme {
    float value = 0;
    float timePassed = 0;  // since it was renewed
  };

  void SetCurrent(float value, float deltaTime);
  void Age(Extreme& extreme, float deltaTime) const;

  SamplesAverageCounter _samplesAverageCounter;
  const int32_t _timeToResetMinMax;
  float _currentSampleValue = 0;
  Extreme _min, _max;
};

// Counts how many milliseconds a piece of work takes.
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
  // What is freed counts negative.
  void Track(int64_t bytes) { _allocatedBytes += bytes; }
  float AllocatedMBytes() const { return static_cast<float>(_allocatedBytes) / 1'048'576; }

 private:
  const std::string _name;
  int64_t _allocatedBytes = 0;
};

}  // namespace core
