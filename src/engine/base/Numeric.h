#pragma once

#include <cmath>
#include <cstdint>

// How this program turns floats into whole numbers and compares them. Two machines that play the same tick must get
// the same bits, so these rules hold everywhere: single precision in the written order, no fused or reordered
// operations, and no conversion but these where a value could be out of range.
namespace engine {

constexpr float kSmallestFloat = 1.401298e-45f;
constexpr float kSmallestNormal = 1.1754944e-38f;

// Toward zero; not-a-number and what is out of range give the smallest integer.
constexpr int32_t TruncToInt32(double x) {
  return x > -2147483649.0 && x < 2147483648.0 ? static_cast<int32_t>(x) : INT32_MIN;
}
constexpr int64_t TruncToInt64(double x) {
  return x >= -0x1p63 && x < 0x1p63 ? static_cast<int64_t>(x) : INT64_MIN;
}

// Halves to the even neighbour, whatever the thread's rounding mode is.
double RoundHalfEven(double x);
inline float RoundHalfEven(float x) {
  return static_cast<float>(RoundHalfEven(double{x}));
}

// How many steps of 1 / steps fit into a value, cut toward zero. Trim gives the value that this stands for; trimming
// again may cut once more, so trim exactly as often as the rules say.
constexpr int32_t Quantize(float value, float steps) {
  return TruncToInt32(value * steps);
}
constexpr float Trim(float value, float steps) {
  return static_cast<float>(Quantize(value, steps)) / steps;
}

// Equal, or apart by less than a millionth of the larger one; next to zero by less than 8 of the smallest steps.
bool NearlyEqual(float a, float b);

// The smaller (larger) one; the first when the second is not a number. For a first operand that may not be a number,
// write the comparison out.
constexpr float MinFirst(float a, float b) {
  return b < a ? b : a;
}
constexpr float MaxFirst(float a, float b) {
  return b > a ? b : a;
}

// Some libraries switch the thread that loads them to faster, wrong arithmetic. Puts back rounding to nearest and tiny
// numbers that aren't zero; false when that was needed. Each thread calls it when it starts.
bool RestoreFloatMode();

}  // namespace engine
