#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"

namespace engine {

// How a part of a text looks.
struct TextLook {
  float size = 0;
  bool isBold = false;
  bool isItalic = false;
  std::optional<Color> color;  // none: that of the label
  int link = -1;               // a place in RichText::links

  friend bool operator==(const TextLook&, const TextLook&) = default;
};

// A picture among the letters; in the text a kSpriteCharacter stands for it.
struct TextSprite {
  std::string sheet;
  std::string name;
  bool isTinted = false;
};
inline constexpr char32_t kSpriteCharacter = 0xFFFC;

// A text whose tags, see Label, are taken out and understood.
struct RichText {
  struct Span {
    size_t end;  // one past its last character
    TextLook look;
  };

  std::u32string characters;
  std::vector<Span> spans;  // at least one
  std::vector<TextSprite> sprites;
  std::vector<std::string> links;

  static RichText Parse(std::string_view text, const TextLook& look, bool hasTags);
};

// The characters of a UTF-8 text, one each.
std::u32string ToCharacters(std::string_view text);

}  // namespace engine
