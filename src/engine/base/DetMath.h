#pragma once

// Mathematical functions with exactly the same results on every processor and with every standard library. The
// predicted simulation and everything else that two machines must agree on has to use them; `sqrt`, `fmod`, `floor` and
// the like are exact everywhere and come from the standard library. Angles are in radians; above a million they lose
// precision. Errors are a few units in the last place at most; one unit for Exp, Log and Pow, which are exact for
// integer results. Special values are as in the standard library.
namespace engine::det {

double Sin(double x);
double Cos(double x);
double Tan(double x);
double Asin(double x);
double Acos(double x);
double Atan2(double y, double x);
double Exp(double x);
double Log(double x);
double Pow(double base, double exponent);

// Versions for single precision: calculated in double precision and rounded once.
inline float Sin(float x) {
  return static_cast<float>(Sin(double{x}));
}
inline float Cos(float x) {
  return static_cast<float>(Cos(double{x}));
}
inline float Tan(float x) {
  return static_cast<float>(Tan(double{x}));
}
inline float Asin(float x) {
  return static_cast<float>(Asin(double{x}));
}
inline float Acos(float x) {
  return static_cast<float>(Acos(double{x}));
}
inline float Atan2(float y, float x) {
  return static_cast<float>(Atan2(double{y}, double{x}));
}
inline float Exp(float x) {
  return static_cast<float>(Exp(double{x}));
}
inline float Log(float x) {
  return static_cast<float>(Log(double{x}));
}
inline float Pow(float base, float exponent) {
  return static_cast<float>(Pow(double{base}, double{exponent}));
}

}  // namespace engine::det
