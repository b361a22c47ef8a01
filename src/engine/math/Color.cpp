/*
 * Converts colors between floats, bytes and hexadecimal text, and registers the four fields with
 * TypeBuilder. ToString goes through ToColor32, so its text is limited to 8 bits per part and
 * includes alpha.
 */
#include "engine/math/Color.h"

#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

constexpr std::string_view kDigits = "0123456789ABCDEF";

int DigitValue(char c) {
  if (c >= 'a' && c <= 'f') c = static_cast<char>(c - 'a' + 'A');
  const size_t place = kDigits.find(c);
  return place == std::string_view::npos ? -1 : static_cast<int>(place);
}

}  // namespace

void Color::Describe(TypeBuilder<Color>& t) {
  t.Field("r", &Color::r);
  t.Field("g", &Color::g);
  t.Field("b", &Color::b);
  t.Field("a", &Color::a);
}

std::optional<Color> Color::Parse(std::string_view text) {
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return std::nullopt;
  // Alpha stays 1 when the text has only six digits: "#FF8000" gives 1, 128/255, 0 and 1.
  std::array<float, 4> parts{0, 0, 0, 1};
  for (size_t i = 1; i < text.size(); i += 2) {
    const int high = DigitValue(text[i]), low = DigitValue(text[i + 1]);
    if (high < 0 || low < 0) return std::nullopt;
    // The digit pairs start at 1, 3, 5 and 7, which i / 2 maps to 0 to 3.
    parts[i / 2] = static_cast<float>(high * 16 + low) / 255;
  }
  return Color{parts[0], parts[1], parts[2], parts[3]};
}

Color32 ToColor32(const Color& color) {
  // Adding 0.5 rounds to the nearest byte, since the cast cuts off: 0.5 gives 128. Clamping first
  // keeps values such as 1.2 within a byte.
  const auto byte = [](float part) { return static_cast<uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
  return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

std::string Color::ToString() const {
  std::string text = "#";
  const Color32 bytes = ToColor32(*this);
  for (uint8_t value : {bytes.r, bytes.g, bytes.b, bytes.a}) {
    text += kDigits[value / 16];
    text += kDigits[value % 16];
  }
  return text;
}

}  // namespace engine
