/*
 * Converts small records to and from the engine's types, does the arithmetic of ranges and
 * registers the fields of each record with the type system. Colors go from bytes to floats and
 * back, and a time of day becomes a duration. The conversions keep no state and depend only on
 * their arguments.
 */
#include "core/values/DataRecords.h"

#include "core/values/MathUtils.h"
#include "engine/types/TypeBuilder.h"

namespace core {

float MinMaxRange::Lerp01(float value) const {
  return Min + (Max - Min) * MathUtils::Clamp(value, 0.0f, 1.0f);
}

// Equal bounds give 0 at once, which avoids a division by zero. In the range 10 to 20, 15 gives 5
// / 10 = 0.5, and 25 is limited to 10 / 10 = 1.
float MinMaxRange::GetMultiplier(float value) const {
  return Max == Min ? 0 : MathUtils::Clamp(value - Min, 0.0f, Max - Min) / (Max - Min);
}

engine::Color ToColor(const std::optional<ColorData>& colorData) {
  auto channel = [](uint8_t value) { return static_cast<float>(value) / 255; };
  if (!colorData) return {0, 0, 0, 1};
  return {channel(colorData->R), channel(colorData->G), channel(colorData->B), channel(colorData->A)};
}

ColorData ToColorData(const engine::Color& color) {
  auto channel = [](float value) {
    // Clamps before the cast, because converting a float that doesn't fit into a byte is
    // undefined. 0.5 becomes 127.5 and rounds to the even 128.
    return static_cast<uint8_t>(engine::RoundHalfEven(MathUtils::Clamp(value, 0.0f, 1.0f) * 255));
  };
  return {channel(color.r), channel(color.g), channel(color.b), channel(color.a)};
}

engine::Duration TimeData::GetTime() const {
  // Widens before multiplying, so that large hours can't overflow 32 bits. 1 hour, 90 minutes and
  // 5 seconds give 150 * 60 + 5 = 9005 seconds.
  const int64_t seconds = (int64_t{Hour} * 60 + Minute) * 60 + Second;
  return engine::Duration::FromTicks(seconds * engine::Duration::kTicksPerSecond);
}

void MinMaxRange::Describe(engine::TypeBuilder<MinMaxRange>& t) {
  t.Field("Min", &MinMaxRange::Min);
  t.Field("Max", &MinMaxRange::Max);
}

void ColorData::Describe(engine::TypeBuilder<ColorData>& t) {
  t.Field("R", &ColorData::R);
  t.Field("G", &ColorData::G);
  t.Field("B", &ColorData::B);
  t.Field("A", &ColorData::A);
}

void Vector3Data::Describe(engine::TypeBuilder<Vector3Data>& t) {
  t.Field("X", &Vector3Data::X).Key(0);
  t.Field("Y", &Vector3Data::Y).Key(1);
  t.Field("Z", &Vector3Data::Z).Key(2);
}

void QuaternionData::Describe(engine::TypeBuilder<QuaternionData>& t) {
  t.Field("X", &QuaternionData::X);
  t.Field("Y", &QuaternionData::Y);
  t.Field("Z", &QuaternionData::Z);
  t.Field("W", &QuaternionData::W);
}

void TimeData::Describe(engine::TypeBuilder<TimeData>& t) {
  t.Field("Hour", &TimeData::Hour);
  t.Field("Minute", &TimeData::Minute);
  t.Field("Second", &TimeData::Second);
}

void CountedUniqueId::Describe(engine::TypeBuilder<CountedUniqueId>& t) {
  t.Field("Value", &CountedUniqueId::Value).Key(0);
  t.Field("Count", &CountedUniqueId::Count).Key(1);
}

}  // namespace core
