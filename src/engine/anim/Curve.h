#pragma once

#include <vector>

#include "engine/types/TypeInfo.h"

namespace engine {

struct CurveKey {
  ENGINE_RECORD(CurveKey)
  float time = 0, value = 0;
  float in = 0, out = 0;  // slopes before and after the key: value per unit of time

  friend bool operator==(const CurveKey&, const CurveKey&) = default;
};

// A value that changes over time: interpolated by cubic curves between keys, and constant before the first and after
// the last key. The results are the same on every machine, to the last bit.
//
// In templates: {"keys": [[time, value, in, out]]}. A key without slopes is connected to its neighbours by straight
// lines. Use a std::optional<Curve> for fields that distinguish "no curve" from "a curve without keys".
class Curve {
 public:
  ENGINE_RECORD(Curve)

  Curve() = default;                           // a curve without keys is 0 everywhere
  explicit Curve(std::vector<CurveKey> keys);  // keys in any order
  static Curve Constant(float value);
  static Curve Linear(float startTime, float startValue, float endTime, float endValue);

  float Evaluate(float time) const;

  size_t KeyCount() const { return _keys.size(); }
  const std::vector<CurveKey>& Keys() const { return _keys; }

  friend bool operator==(const Curve&, const Curve&) = default;

 private:
  std::vector<CurveKey> _keys;
};

// Moves a value smoothly to its target, like a critically damped spring. Exact for steps of any length. `time` is the
// approximate duration; the caller has to store `velocity` between calls. SmoothDamp in Vector.h is an approximation
// with a speed limit.
float Damp(float current, float target, float& velocity, float time, float deltaTime);

}  // namespace engine
