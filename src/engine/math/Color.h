#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/types/TypeInfo.h"

namespace engine {

// Red, green, blue and opacity, 0 to 1; colours of lights may be brighter. Opaque white by default.
struct Color {
  ENGINE_RECORD(Color)
  float r = 1, g = 1, b = 1, a = 1;

  // Accepts "#RRGGBB" and "#RRGGBBAA".
  static std::optional<Color> Parse(std::string_view text);
  std::string ToString() const;  // "#RRGGBBAA"

  friend constexpr Color operator*(const Color& a, const Color& b) {
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
  }
  friend constexpr bool operator==(const Color&, const Color&) = default;
};

// The factor isn't clamped.
constexpr Color Lerp(const Color& from, const Color& to, float factor) {
  return {from.r + (to.r - from.r) * factor, from.g + (to.g - from.g) * factor, from.b + (to.b - from.b) * factor,
          from.a + (to.a - from.a) * factor};
}

// A colour with one byte for each part, as in vertices and pictures.
struct Color32 {
  uint8_t r = 255, g = 255, b = 255, a = 255;

  friend constexpr bool operator==(const Color32&, const Color32&) = default;
};

// Values out of range are clamped.
Color32 ToColor32(const Color& color);

}  // namespace engine
