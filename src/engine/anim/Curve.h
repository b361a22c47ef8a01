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

// A value that changes along keys: cubic between them, and before the first and after the last it stays as there. Every
// machine gets the same bits.
//
// In templates: {"keys": [[time, value, in, out]]}; a key without slopes has straight lines to its neighbours. A field
// that tells "no curve" from "a curve without keys" is a std::optional<Curve>.
class Curve {
 public:
  ENGINE_RECORD(Curve)

  Curve() = default;                           // without keys: 0 everywhere
  explicit Curve(std::vector<CurveKey> keys);  // in any order
  static Curve Constant(float value);
  static Curve Linear(float startTime, float startValue, float endTime, float endValue);

  float Evaluate(float time) const;

  size_t KeyCount() const { return _keys.size(); }
  const std::vector<CurveKey>& Keys() const { return _keys; }

  friend bool operator==(const Curve&, const Curve&) = default;

 private:
  std::vector<CurveKey> _keys;
};

// Moves a value towards its target like a spring that never swings over, exactly, however long the step is. `time` is
// about how long the way takes; the caller keeps `velocity` between calls. Vector.h has SmoothDamp, an approximation
// with a limit of speed.
float Damp(float current, float target, float& velocity, float time, float deltaTime);

}  // namespace engine
