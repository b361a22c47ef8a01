#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/types/TypeInfo.h"

// Small values, as design data and messages contain them.
namespace core {

struct MinMaxRange {
  ENGINE_RECORD(MinMaxRange)
  float Min = 0;
  float Max = 0;

  float GetRange() const { return Max - Min; }
  // Returns Min for 0 and below, Max for 1 and above, and interpolates between.
  float Lerp01(float value) const;
  // The inverse of Lerp01: the position of a value in the range, from 0 to 1; 0 for an empty range.
  float GetMultiplier(float value) const;
  // Max is exclusive.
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

// Opaque black when `colorData` is absent.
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

  // The time since midnight. Minutes may exceed 59: 90 minutes are an hour and a half.
  engine::Duration GetTime() const;

  friend constexpr bool operator==(const TimeData&, const TimeData&) = default;
};

// An id with a number of units.
struct CountedUniqueId {
  ENGINE_RECORD(CountedUniqueId)
  UniqueId Value;
  int32_t Count = 0;

  friend constexpr bool operator==(const CountedUniqueId&, const CountedUniqueId&) = default;
};

}  // namespace core
