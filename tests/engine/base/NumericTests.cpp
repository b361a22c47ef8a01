/*
 * Pins down number handling that has to give equal results on different machines: cutting,
 * rounding, comparing and the det functions. Some tests change the floating-point mode of the
 * thread, which would also affect later tests, so they have to put it back. The det functions are
 * checked twice: by a hash for equal bits, and against the standard library for correct values.
 */
#include <cfenv>

#include <gtest/gtest.h>

#include "engine/base/Numeric.h"
#if defined(__SSE__)
#include <xmmintrin.h>
#endif

#include "engine/base/DetMath.h"
#include "engine/base/Encoding.h"

namespace engine {

TEST(Numeric, CutsTowardZeroInSinglePrecision) {
  // 0.53f lies slightly below 0.53, so times 100 it stays below 53 and is cut to 52. Adding a
  // small tolerance before the cut would change this result.
  EXPECT_EQ(Trim(0.53f, 100), 0.52f);
  EXPECT_EQ(Trim(123.456789f, 10000), 123.4567f);
  EXPECT_EQ(Trim(-0.0019f, 1000), -0.001f);
  // NaN and values out of range give the smallest integer. The range is judged after the cut, so
  // the two values below still fit.
  for (double x : {double{NAN}, double{INFINITY}, 2147483648.0, -2147483649.0}) EXPECT_EQ(TruncToInt32(x), INT32_MIN);
  EXPECT_EQ(TruncToInt32(-2147483648.9), INT32_MIN);
  EXPECT_EQ(TruncToInt32(2147483647.9), INT32_MAX);
  EXPECT_EQ(TruncToInt64(0x1p63), INT64_MIN);
}

TEST(Numeric, RoundsHalvesToEvenInEveryMode) {
  for (int mode : {FE_TONEAREST, FE_UPWARD, FE_TOWARDZERO}) {
    std::fesetround(mode);
    for (auto [x, rounded] :
         {std::pair{12.5, 12.0}, {127.5, 128.0}, {-1.5, -2.0}, {0.4999999999999999, 0.0}, {1e300, 1e300}})
      EXPECT_EQ(RoundHalfEven(x), rounded) << x;
  }
  // The expectations above don't leave the test when they fail, so this line is reached in that
  // case too.
  std::fesetround(FE_TONEAREST);
}

TEST(Numeric, NearlyEqualScalesWithTheLargerOne) {
  EXPECT_TRUE(NearlyEqual(1000000, 1000000.5f));
  EXPECT_FALSE(NearlyEqual(1, 1.00001f));
  // Near zero a relative limit would shrink to nothing, so a fixed one takes over: 7 of the
  // smallest steps are still equal, 8 are not.
  EXPECT_TRUE(NearlyEqual(0, 7 * kSmallestFloat));
  EXPECT_FALSE(NearlyEqual(0, 8 * kSmallestFloat));
  EXPECT_FALSE(NearlyEqual(NAN, NAN));
}

TEST(Numeric, RepairsTheFloatMode) {
  ASSERT_TRUE(RestoreFloatMode());
#if defined(__SSE__)
  // Sets two bits of the SSE control register that don't belong to the rounding mode, to show that
  // the repair looks beyond that mode.
  _mm_setcsr(_mm_getcsr() | 0x8040);
  EXPECT_FALSE(RestoreFloatMode());
#endif
  std::fesetround(FE_UPWARD);
  EXPECT_FALSE(RestoreFloatMode());
  // The result tells whether the mode was right before the call, so true here proves that the
  // previous call repaired it.
  EXPECT_TRUE(RestoreFloatMode());
}

// The hash must be the same on every machine and for every compiler. A new hash breaks predicted play between versions.
TEST(DetMath, GivesTheSameBitsEverywhere) {
  std::vector<double> results;
  for (int i = 1; i <= 10000; ++i) {
    // The arguments stay inside the domain of each function: part runs from -0.9998 to 1, and
    // positive starts at 0.731. The order of the results is part of the hash.
    const double x = (i - 5000) * 0.0137, part = (i - 5000) / 5000.0, positive = i * 0.731;
    for (double result : {det::Sin(x), det::Cos(x), det::Tan(x), det::Asin(part), det::Acos(part), det::Atan2(x, part),
                          det::Exp(x), det::Log(positive), det::Pow(positive, part * 9)})
      results.push_back(result);
  }
  const std::span bytes(reinterpret_cast<const uint8_t*>(results.data()), results.size() * sizeof(double));
  EXPECT_EQ(ToHex(Sha256::Of(bytes)), "8b8ff9c3c5b48baa81c0f108ca7a8973031276f76964577dc4f655c782226eb7");
}

TEST(DetMath, StaysNextToTheStandardLibrary) {
  const auto expectNear = [](double mine, double theirs, const char* name, double x) {
    if (std::isnan(theirs)) {
      // NaN equals nothing, itself included, so it needs its own check. Equal infinities and zeros
      // skip the division below, which would turn them into NaN.
      EXPECT_TRUE(std::isnan(mine)) << name << ' ' << x;
    } else if (mine != theirs) {
      EXPECT_LT(std::abs(mine / theirs - 1), 1e-15) << name << ' ' << x;
    }
    if (theirs == 0) {
      EXPECT_EQ(std::signbit(mine), std::signbit(theirs)) << name << ' ' << x;
    }
  };
  std::vector<double> values = {0, -0.0, INFINITY, -INFINITY, NAN, 5e-324, 1e300, 0.5, 1, 2, 3};
  // Runs from about -712 to 710, far enough for Exp to overflow at the upper end.
  for (int i = -700; i < 700; i += 3) values.push_back(i * 1.0173);
  for (double x : values) {
    // Written as a negation so that NaN is still tested, while infinities and 1e300 are left out.
    if (!(std::abs(x) > 1e6)) {
      expectNear(det::Sin(x), std::sin(x), "Sin", x);
      expectNear(det::Cos(x), std::cos(x), "Cos", x);
      expectNear(det::Tan(x), std::tan(x), "Tan", x);
    }
    expectNear(det::Asin(x / 720), std::asin(x / 720), "Asin", x);
    expectNear(det::Acos(x / 720), std::acos(x / 720), "Acos", x);
    expectNear(det::Exp(x), std::exp(x), "Exp", x);
    expectNear(det::Log(x), std::log(x), "Log", x);
    for (double y : {0., -0.0, 0.5, -1.0, 2.0, 3.0, 1.7, -40.0, double{INFINITY}, double{-INFINITY}, double{NAN}}) {
      expectNear(det::Pow(x, y), std::pow(x, y), "Pow", x);
      expectNear(det::Atan2(x, y), std::atan2(x, y), "Atan2", x);
    }
  }
  // Prices are rounded up after a power: a whole result must be whole.
  for (int base = 2; base <= 30; ++base)
    for (int exponent = 1; exponent <= 10; ++exponent)
      EXPECT_EQ(det::Pow(double(base) * base, exponent * 0.5), std::round(std::pow(base, exponent)));
}

}  // namespace engine
