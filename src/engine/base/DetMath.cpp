#include "engine/base/DetMath.h"

#include <cmath>
#include <limits>

// Each function brings its argument into a small range and sums a power series there. Only +, -, *, / and functions
// that are exact by definition are used, in the written order: the compiler must not contract or reorder them.
namespace engine::det {

namespace {

constexpr double kInfinity = std::numeric_limits<double>::infinity();
constexpr double kNotANumber = std::numeric_limits<double>::quiet_NaN();
constexpr double kPi = 3.141592653589793;
constexpr double kPiLow = 1.2246467991473532e-16;  // pi minus kPi

// Parts of pi/2 and of ln 2 that are short enough for exact products with the whole numbers below.
constexpr double kHalfPi1 = 1.5707963267341256, kHalfPi2 = 6.077100506303966e-11, kHalfPi3 = 2.0222662487959506e-21;
constexpr double kLn2High = 0.6931471805582987, kLn2Low = 1.6465949582897082e-12;

template <int N>
double Polynomial(double x, const double (&factors)[N]) {
  double sum = factors[N - 1];
  for (int i = N - 2; i >= 0; --i) sum = sum * x + factors[i];
  return sum;
}

// An angle within pi/4 around 0, and the number of quarter turns that were taken off, modulo 4.
struct Reduced {
  double angle;
  int quarter;
};

Reduced Reduce(double x) {
  if (std::abs(x) > 1e6) x = std::fmod(x, 2 * kPi);
  const double turns = std::floor(x * (2 / kPi) + 0.5);
  const double angle = x - turns * kHalfPi1 - turns * kHalfPi2 - turns * kHalfPi3;
  return {angle, static_cast<int>(turns) & 3};
}

double SineSeries(double x) {
  constexpr double kFactors[] = {-1. / 6,        1. / 120,         -1. / 5040,           1. / 362880,
                                 -1. / 39916800, 1. / 6227020800., -1. / 1307674368000., 1. / 355687428096000.};
  const double square = x * x;
  return x + x * (square * Polynomial(square, kFactors));
}

double CosineSeries(double x) {
  constexpr double kFactors[] = {1. / 24,        -1. / 720,          1. / 40320,          -1. / 3628800,
                                 1. / 479001600, -1. / 87178291200., 1. / 20922789888000.};
  const double square = x * x, half = 0.5 * square, most = 1 - half;
  return most + ((1 - most - half) + square * (square * Polynomial(square, kFactors)));
}

double SineOfQuarter(Reduced r) {
  const double size = r.quarter & 1 ? CosineSeries(r.angle) : SineSeries(r.angle);
  return r.quarter & 2 ? -size : size;
}

// Takes 0 <= x <= 1. Starts from the nearest quarter, whose arctangent is known, so that a short series will do.
double ArcTangent(double x) {
  constexpr double kOfQuarters[] = {0, 0.24497866312686414, 0.4636476090008061, 0.6435011087932844, kPi / 4};
  constexpr double kFactors[] = {-1. / 3, 1. / 5, -1. / 7, 1. / 9, -1. / 11, 1. / 13, -1. / 15, 1. / 17};
  const int quarter = static_cast<int>(x * 4 + 0.5);
  const double from = quarter * 0.25;
  const double t = (x - from) / (1 + x * from), square = t * t;
  return kOfQuarters[quarter] + (t + t * (square * Polynomial(square, kFactors)));
}

// A sum or product without rounding error: `low` is what `high` lacks.
struct Pair {
  double high, low;
};

Pair Sum(double a, double b) {
  const double sum = a + b, partOfB = sum - a;
  return {sum, (a - (sum - partOfB)) + (b - partOfB)};
}

Pair Product(double a, double b) {
  constexpr double kSplit = 134217729;  // 2^27 + 1 cuts a double into two halves
  const double product = a * b;
  const double aHigh = a * kSplit - (a * kSplit - a), aLow = a - aHigh;
  const double bHigh = b * kSplit - (b * kSplit - b), bLow = b - bHigh;
  return {product, ((aHigh * bHigh - product) + aHigh * bLow + aLow * bHigh) + aLow * bLow};
}

// Takes a finite x > 0. With s = (m - 1) / (m + 1), ln m = 2 (s + s^3/3 + s^5/5 ...).
Pair NaturalLog(double x) {
  constexpr double kFactors[] = {2. / 3, 2. / 5, 2. / 7, 2. / 9, 2. / 11, 2. / 13, 2. / 15, 2. / 17, 2. / 19, 2. / 21};
  int exponent;
  double m = std::frexp(x, &exponent);
  if (m < 0.7071067811865476) {
    m *= 2;
    --exponent;
  }
  const Pair divisor = Sum(m, 1);
  const double s = (m - 1) / divisor.high;
  const Pair back = Product(s, divisor.high);
  const double sLow = ((m - 1 - back.high) - back.low - s * divisor.low) / divisor.high;
  const double square = s * s;
  const Pair most = Sum(exponent * kLn2High, 2 * s);
  return Sum(most.high, most.low + (exponent * kLn2Low + (2 * sLow + s * (square * Polynomial(square, kFactors)))));
}

double Exponential(Pair x) {
  constexpr double kFactors[] = {1. / 2,       1. / 6,        1. / 24,        1. / 120,
                                 1. / 720,     1. / 5040,     1. / 40320,     1. / 362880,
                                 1. / 3628800, 1. / 39916800, 1. / 479001600, 1. / 6227020800.};
  if (x.high > 710) return kInfinity;
  if (x.high < -746) return 0;
  const double doublings = std::floor(x.high / (kLn2High + kLn2Low) + 0.5);
  const Pair rest = Sum(x.high - doublings * kLn2High, x.low - doublings * kLn2Low);
  const Pair most = Sum(1, rest.high);
  const double more = rest.high * rest.high * Polynomial(rest.high, kFactors);
  return std::ldexp(most.high + (most.low + (more + rest.low * most.high)), static_cast<int>(doublings));
}

}  // namespace

double Sin(double x) {
  if (!std::isfinite(x)) return kNotANumber;
  if (std::abs(x) < 1e-8) return x;
  return SineOfQuarter(Reduce(x));
}

double Cos(double x) {
  if (!std::isfinite(x)) return kNotANumber;
  const Reduced r = Reduce(x);
  return SineOfQuarter({r.angle, r.quarter + 1});
}

double Tan(double x) {
  if (!std::isfinite(x)) return kNotANumber;
  if (std::abs(x) < 1e-8) return x;
  const Reduced r = Reduce(x);
  return SineOfQuarter(r) / SineOfQuarter({r.angle, r.quarter + 1});
}

double Asin(double x) {
  return Atan2(x, std::sqrt((1 - x) * (1 + x)));
}

double Acos(double x) {
  return Atan2(std::sqrt((1 - x) * (1 + x)), x);
}

double Atan2(double y, double x) {
  if (std::isnan(x) || std::isnan(y)) return kNotANumber;
  const double height = std::abs(y), width = std::abs(x);
  double angle;
  if (height == width) {
    angle = height == 0 ? 0 : kPi / 4;  // also of two infinities
  } else if (height < width) {
    angle = ArcTangent(height / width);
  } else {
    angle = kPi / 2 - (ArcTangent(width / height) - kPiLow / 2);
  }
  if (std::signbit(x)) angle = kPi - (angle - kPiLow);
  return std::copysign(angle, y);
}

double Exp(double x) {
  return std::isnan(x) ? x : Exponential({x, 0});
}

double Log(double x) {
  if (std::isnan(x) || x < 0) return kNotANumber;
  if (x == 0) return -kInfinity;
  return x == kInfinity ? x : NaturalLog(x).high;
}

double Pow(double base, double exponent) {
  if (exponent == 0 || base == 1) return 1;
  if (std::isnan(base) || std::isnan(exponent)) return kNotANumber;
  const double size = std::abs(base);
  const bool isWhole = std::floor(exponent) == exponent;
  const bool isOdd = isWhole && std::abs(std::fmod(exponent, 2)) == 1;
  const double sign = std::signbit(base) && isOdd ? -1 : 1;

  if (size == 0 || std::isinf(size)) return sign * ((size == 0) == (exponent < 0) ? kInfinity : 0);
  if (std::isinf(exponent) && size == 1) return 1;
  if (base < 0 && !isWhole) return kNotANumber;
  // With such an exponent, the power of every base but 1 is out of range.
  if (std::abs(exponent) > 1e19) return size == 1 ? 1 : (size > 1) == (exponent > 0) ? kInfinity : 0;

  const Pair log = NaturalLog(size);
  const Pair power = Product(log.high, exponent);
  return sign * Exponential(Sum(power.high, power.low + log.low * exponent));
}

}  // namespace engine::det
