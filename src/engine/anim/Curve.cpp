/*
 * Interpolates between sorted keys with cubic curves, and moves single values to a target with a
 * spring step. The constructor sorts the keys, and Evaluate depends on that order for its binary
 * search.
 */
#include "engine/anim/Curve.h"

#include <algorithm>

#include "engine/base/DetMath.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void CurveKey::Describe(TypeBuilder<CurveKey>& t) {
  t.Field("time", &CurveKey::time);
  t.Field("value", &CurveKey::value);
  t.Field("in", &CurveKey::in);
  t.Field("out", &CurveKey::out);
}

void Curve::Describe(TypeBuilder<Curve>& t) {
  t.Field("keys", &Curve::_keys);
}

Curve::Curve(std::vector<CurveKey> keys) : _keys(std::move(keys)) {
  // Keys with equal times keep their order and make a step: at exactly that time, Evaluate uses
  // the last of them.
  std::stable_sort(_keys.begin(), _keys.end(), [](const CurveKey& a, const CurveKey& b) { return a.time < b.time; });
}

Curve Curve::Constant(float value) {
  return Curve({{0, value}});
}

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue) {
  const float slope = endTime == startTime ? 0 : (endValue - startValue) / (endTime - startTime);
  return Curve({{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}});
}

float Curve::Evaluate(float time) const {
  if (_keys.empty()) return 0;
  const auto next =
      std::upper_bound(_keys.begin(), _keys.end(), time, [](float t, const CurveKey& key) { return t < key.time; });
  if (next == _keys.begin()) return _keys.front().value;
  if (next == _keys.end()) return _keys.back().value;

  const CurveKey& from = next[-1];
  const float span = next->time - from.time;
  const float t = (time - from.time) / span;
  const float rest = 1 - t;
  // A cubic curve between two values with the given slopes. On a straight line it is exact at both ends.
  const float blend = t * t * (3 - 2 * t);
  // Slopes are per unit of time, so span scales them to the range of t. From (0, 0) to (2, 4) with
  // slopes of 2, time 0.5 gives t = 0.25, blend = 0.15625 and bend = 0.375: 4 * 0.15625 + 0.375 =
  // 1, which is on the straight line.
  const float bend = t * rest * (from.out * rest - next->in * t) * span;
  return from.value + (next->value - from.value) * blend + bend;
}

float Damp(float current, float target, float& velocity, float time, float deltaTime) {
  if (time <= 0) {
    velocity = 0;
    return target;
  }
  const float rate = 2 / time;
  const float decay = det::Exp(-rate * deltaTime);
  const float way = current - target;
  // Both results need the old velocity, so this is computed before velocity is overwritten.
  const float pull = (velocity + rate * way) * deltaTime;
  velocity = (velocity - rate * pull) * decay;
  return target + (way + pull) * decay;
}

}  // namespace engine
