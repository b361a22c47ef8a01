#pragma once

// Sines, powers and their kin with the same bits on every processor and with every standard library. The predicted
// simulation and whatever else must agree between two machines use only these; `sqrt`, `fmod`, `floor` and the like are
// exact everywhere and come from the standard library. Angles are radians; those beyond a million lose digits. Else
// results are off by a few units of the last place at most, by one for Exp, Log and Pow, which gives whole results
// exactly. Special values are those of the standard library's functions.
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

// In single precision: computed in double, rounded once.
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
