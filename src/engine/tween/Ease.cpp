/*
 * Maps the progress of a tween from 0 to 1 to an eased value. Only the In shapes and OutBounce
 * have formulas of their own; Out and InOut derive the others by mirroring an In shape. Eased
 * picks the combination for an Ease value.
 */
#include "engine/tween/Ease.h"

#include "engine/base/DetMath.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void Describe(TypeBuilder<Ease>& t) {
  t.Value("Linear", Ease::Linear);
  t.Value("InSine", Ease::InSine).Value("OutSine", Ease::OutSine).Value("InOutSine", Ease::InOutSine);
  t.Value("InQuad", Ease::InQuad).Value("OutQuad", Ease::OutQuad).Value("InOutQuad", Ease::InOutQuad);
  t.Value("InQuart", Ease::InQuart).Value("OutQuart", Ease::OutQuart).Value("InOutQuart", Ease::InOutQuart);
  t.Value("InBounce", Ease::InBounce).Value("OutBounce", Ease::OutBounce).Value("InOutBounce", Ease::InOutBounce);
}

namespace {

using Shape = float (*)(float);

float InSine(float t) {
  return 1 - det::Cos(t * 1.5707964f);
}
float InQuad(float t) {
  return t * t;
}
float InQuart(float t) {
  return t * t * t * t;
}
// A ball that falls and jumps up three times, each time a quarter as high.
float OutBounce(float t) {
  constexpr float kFall = 7.5625f;  // 2.75 squared: the first fall takes 1 / 2.75
  struct Arc {
    float end, middle, floor;
  };
  // The first arc whose end lies after t applies; `floor` is its lowest value, reached at
  // `middle`. For t = 0.5 that is the second arc: 7.5625 * (0.5 - 0.5455)² + 0.75 is about 0.7656.
  for (const Arc& arc :
       {Arc{1 / 2.75f, 0, 0}, Arc{2 / 2.75f, 1.5f / 2.75f, 0.75f}, Arc{2.5f / 2.75f, 2.25f / 2.75f, 0.9375f}})
    if (t < arc.end) return kFall * (t - arc.middle) * (t - arc.middle) + arc.floor;
  return kFall * (t - 2.625f / 2.75f) * (t - 2.625f / 2.75f) + 0.984375f;
}
float InBounce(float t) {
  return 1 - OutBounce(1 - t);
}

// Turns the curve by half a turn, so that it starts fast and ends slowly. InQuad at 0.25 becomes 1
// - 0.75² = 0.4375.
float Out(Shape in, float t) {
  return 1 - in(1 - t);
}
// Runs the shape at half size, then its mirror image. Both halves give 0.5 at the middle, so there
// is no jump. InQuad at 0.75 becomes 1 - 0.5² / 2 = 0.875.
float InOut(Shape in, float t) {
  return t < 0.5f ? in(t * 2) / 2 : 1 - in(2 - t * 2) / 2;
}

}  // namespace

float Eased(Ease ease, float t) {
  // Progress outside the range is clamped, and the ends are exactly 0 and 1, without the rounding
  // of the formulas.
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  switch (ease) {
    case Ease::Linear:
      return t;
    case Ease::InSine:
      return InSine(t);
    case Ease::OutSine:
      return Out(InSine, t);
    case Ease::InOutSine:
      return InOut(InSine, t);
    case Ease::InQuad:
      return InQuad(t);
    case Ease::OutQuad:
      return Out(InQuad, t);
    case Ease::InOutQuad:
      return InOut(InQuad, t);
    case Ease::InQuart:
      return InQuart(t);
    case Ease::OutQuart:
      return Out(InQuart, t);
    case Ease::InOutQuart:
      return InOut(InQuart, t);
    case Ease::InBounce:
      return InBounce(t);
    case Ease::OutBounce:
      return OutBounce(t);
    case Ease::InOutBounce:
      return InOut(InBounce, t);
  }
  // Reached only by a number that is none of the cases above; it is treated as linear.
  return t;
}

}  // namespace engine
