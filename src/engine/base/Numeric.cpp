/*
 * Rounds halves to even, compares floats with a tolerance and repairs the thread's floating-point
 * mode. RestoreFloatMode first tests the mode with a real calculation and changes settings only if
 * that fails.
 */
#include "engine/base/Numeric.h"

#include <algorithm>
#include <cfenv>
#if defined(__SSE__)
#include <xmmintrin.h>
#endif

namespace engine {

namespace {

// Returns whether floats keep the smallest numbers and round to nearest. Volatile, so that the processor computes and
// not the compiler.
bool IsFloatModeRight() {
  volatile float tiny = 1e-45f, one = 1;
  volatile float kept = tiny * one;
  return kept != 0 && std::fegetround() == FE_TONEAREST;
}

}  // namespace

double RoundHalfEven(double x) {
  const double below = std::floor(x), rest = x - below;
  // 2.5 has the even floor 2 and stays there; 3.5 has the odd floor 3 and goes up to 4.
  const bool isUp = rest > 0.5 || (rest == 0.5 && std::fmod(below, 2) != 0);
  // Keeps the sign of a zero result: -0.3 gives -0.
  return std::copysign(isUp ? below + 1 : below, x);
}

bool NearlyEqual(float a, float b) {
  // Needed for equal infinities, whose difference is NaN.
  if (a == b) return true;
  const float larger = std::max(std::abs(a), std::abs(b));
  return std::abs(b - a) < std::max(1e-6f * larger, 8 * kSmallestFloat);
}

bool RestoreFloatMode() {
  if (IsFloatModeRight()) return true;
  std::fesetround(FE_TONEAREST);
#if defined(__SSE__)
  constexpr unsigned kFlushToZero = 0x8000, kDenormalsAreZero = 0x0040;
  _mm_setcsr(_mm_getcsr() & ~(kFlushToZero | kDenormalsAreZero));
#elif defined(__aarch64__)
  constexpr uint64_t kFlushToZero = 1 << 24;
  uint64_t control;
  asm volatile("mrs %0, fpcr" : "=r"(control));
  asm volatile("msr fpcr, %0" : : "r"(control & ~kFlushToZero));
#endif
  return false;
}

}  // namespace engine
