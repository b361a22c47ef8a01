#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/types/TypeInfo.h"

// Small values in the form in which design data and messages hold them.
namespace core {

struct MinMaxRange {
  ENGINE_RECORD(MinMaxRange)
  float Min = 0;
  float Max = 0;

  float GetRange() const { return Max - Min; }
  // From Min for 0 (and below) to Max for 1 (and above).
  float Lerp01(float value) const;
  // The way back: where in the range a value lies, 0 to 1; 0 when the range is empty.
  float GetMultiplier(float value) const;
  // Max is outside.
  bool InRange(float value) const { return Min <= value && value < Max; }

  friend constexpr bool operator==(const MinMaxRange&, const MinMaxRange&) = default;
};

struct ColorData {
  ENGINE_RECORD(ColorData)
  uint8_t R = 0, G = 0, B = 0, A = 0;

  friend constexpr bool operator==(const ColorData&, const ColorData&) = default;
};

struct Vector3Data {
  ENGINE_RECORD(Vector3Data)
  float X = 0, Y = 0, Z = 0;

  friend constexpr bool operator==(const Vector3Data&, const Vector3Data&) = default;
};

struct QuaternionData {
  ENGINE_RECORD(QuaternionData)
  float X = 0, Y = 0, Z = 0, W = 0;

  friend constexpr bool operator==(const QuaternionData&, const QuaternionData&) = default;
};

// Opaque black when absent.
engine::Color ToColor(const std::optional<ColorData>& colorData);
ColorData ToColorData(const engine::Color& color);
constexpr Vector3Data ToVector3Data(const engine::Vec3& v) {
  return {v.x, v.y, v.z};
}
constexpr engine::Vec3 ToVector3(const Vector3Data& v) {
  return {v.X, v.Y, v.Z};
}
constexpr QuaternionData ToQuaternionData(const engine::Quat& q) {
  return {q.x, q.y, q.z, q.w};
}
constexpr engine::Quat ToQuaternion(const QuaternionData& q) {
  return {q.X, q.Y, q.Z, q.W};
}

// A time of day.
struct TimeData {
  ENGINE_RECORD(TimeData)
  int32_t Hour = 0, Minute = 0, Second = 0;

  // Since midnight; 90 minutes are an hour and a half.
  engine::Duration GetTime() const;

  friend constexpr bool operator==(const TimeData&, const TimeData&) = default;
};

// An id and how many of it.
struct CountedUniqueId {
  ENGINE_RECORD(CountedUniqueId)
  UniqueId Value;
  int32_t Count = 0;

  friend constexpr bool operator==(const CountedUniqueId&, const CountedUniqueId&) = default;
};

}  // namespace core
