#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"

namespace engine {

// The style of a part of a text.
struct TextLook {
  float size = 0;
  bool isBold = false;
  bool isItalic = false;
  std::optional<Color> color;  // none: the label's colour
  int link = -1;               // an index in RichText::links

  friend bool operator==(const TextLook&, const TextLook&) = default;
};

// A picture in a text, where kSpriteCharacter represents it.
struct TextSprite {
  std::string sheet;
  std::string name;
  bool isTinted = false;
};
inline constexpr char32_t kSpriteCharacter = 0xFFFC;

// A text without its tags (see Label), and the styles that the tags have set.
struct RichText {
  struct Span {
    size_t end;  // the index after its last character
    TextLook look;
  };

  std::u32string characters;
  std::vector<Span> spans;  // at least one
  std::vector<TextSprite> sprites;
  std::vector<std::string> links;

  static RichText Parse(std::string_view text, const TextLook& look, bool hasTags);
};

// Converts a UTF-8 text to characters.
std::u32string ToCharacters(std::string_view text);

}  // namespace engine
