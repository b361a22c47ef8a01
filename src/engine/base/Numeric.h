#pragma once

#include <cmath>
#include <cstdint>

// Rules for converting floats to integers and for comparing floats. Two machines that run the same tick have to get
// exactly the same results, so these rules apply everywhere: single precision in the written order, no fused or
// reordered operations, and only these conversions where a value could be out of range.
namespace engine {

constexpr float kSmallestFloat = 1.401298e-45f;
constexpr float kSmallestNormal = 1.1754944e-38f;

// Rounds toward zero; NaN and values out of range return the smallest integer.
constexpr int32_t TruncToInt32(double x) {
  return x > -2147483649.0 && x < 2147483648.0 ? static_cast<int32_t>(x) : INT32_MIN;
}
constexpr int64_t TruncToInt64(double x) {
  return x >= -0x1p63 && x < 0x1p63 ? static_cast<int64_t>(x) : INT64_MIN;
}

// Rounds halves to the even neighbour, independent of the thread's rounding mode.
double RoundHalfEven(double x);
inline float RoundHalfEven(float x) {
  return static_cast<float>(RoundHalfEven(double{x}));
}

// Quantize returns the number of steps of 1 / steps in a value, rounded toward zero. Trim returns the rounded value.
// Trimming twice may give a smaller value, so trim exactly as often as the rules say.
constexpr int32_t Quantize(float value, float steps) {
  return TruncToInt32(value * steps);
}
constexpr float Trim(float value, float steps) {
  return static_cast<float>(Quantize(value, steps)) / steps;
}

// True for equal values, or a difference below a millionth of the larger one; near zero, below 8 of the smallest steps.
bool NearlyEqual(float a, float b);

// The smaller or the larger value; if the second is NaN, the first. If the first may be NaN, write the comparison out
// instead.
constexpr float MinFirst(float a, float b) {
  return b < a ? b : a;
}
constexpr float MaxFirst(float a, float b) {
  return b > a ? b : a;
}

// Restores rounding to nearest and denormal numbers, because some libraries switch the thread that loads them to
// inexact arithmetic. False when that was necessary. Each thread calls it when it starts.
bool RestoreFloatMode();

}  // namespace engine
