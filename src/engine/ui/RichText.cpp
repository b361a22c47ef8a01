#include "engine/ui/RichText.h"

#include <charconv>
#include <utility>

#include "engine/base/Text.h"

namespace engine {

namespace {

// sprite="Sheet" name="X" tint=1
struct Tag {
  std::string_view name;
  std::string_view value;
  std::string_view rest;

  // None when it isn't one.
  static std::optional<Tag> Read(std::string_view text) {
    Tag tag;
    const size_t end = text.find_first_of("= ");
    tag.name = text.substr(0, end);
    if (tag.name.empty()) return std::nullopt;
    if (end == std::string_view::npos) return tag;
    text.remove_prefix(end);
    if (text[0] == '=') {
      text.remove_prefix(1);
      const bool isQuoted = text.starts_with('"');
      const size_t close = text.find(isQuoted ? '"' : ' ', isQuoted);
      if (isQuoted && close == std::string_view::npos) return std::nullopt;
      tag.value = text.substr(isQuoted, close - isQuoted);
      text.remove_prefix(std::min(close == std::string_view::npos ? text.size() : close + isQuoted, text.size()));
    }
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    tag.rest = text;
    return tag;
  }
};

class Parser {
 public:
  Parser(RichText& out, const TextLook& look) : _out(out), _looks{look} {}

  void Run(std::string_view text, bool hasTags) {
    _out.characters.reserve(text.size());
    while (!text.empty()) {
      const size_t close = hasTags && text[0] == '<' ? text.find('>') : std::string_view::npos;
      if (close != std::string_view::npos && Apply(text.substr(1, close - 1))) {
        text.remove_prefix(close + 1);
      } else {
        _out.characters.push_back(TakeCharacter(text));
      }
    }
    EndSpan(true);
  }

 private:
  enum class Kind : uint8_t { Base, Color, Size, Bold, Italic, Link };

  bool Apply(std::string_view text) {
    if (text.starts_with('/')) return End(text.substr(1));
    const std::optional<Tag> tag = Tag::Read(text);
    if (!tag) return false;
    if (tag->name == "sprite") return AddSprite(*tag);
    if (!tag->rest.empty()) return false;
    TextLook look = _looks.back();
    if (tag->name == "color") {
      look.color = Color::Parse(tag->value);
      return look.color && Begin(Kind::Color, look);
    }
    if (tag->name == "size") {
      const char* end = tag->value.data() + tag->value.size();
      const auto [stop, error] = std::from_chars(tag->value.data(), end, look.size);
      return error == std::errc() && stop == end && look.size > 0 && look.size < 10000 && Begin(Kind::Size, look);
    }
    if (tag->name == "link") {
      look.link = static_cast<int>(_out.links.size());
      _out.links.emplace_back(tag->value);
      return Begin(Kind::Link, look);
    }
    if (!tag->value.empty()) return false;
    if (tag->name == "b") {
      look.isBold = true;
      return Begin(Kind::Bold, look);
    }
    look.isItalic = true;
    return tag->name == "i" && Begin(Kind::Italic, look);
  }

  bool AddSprite(Tag tag) {
    TextSprite sprite;
    sprite.sheet = tag.value;
    while (!tag.rest.empty()) {
      const std::optional<Tag> next = Tag::Read(tag.rest);
      if (!next) return false;
      tag = *next;
      if (tag.name == "name") sprite.name = tag.value;
      if (tag.name == "tint") sprite.isTinted = tag.value == "1";
    }
    _out.sprites.push_back(std::move(sprite));
    _out.characters.push_back(kSpriteCharacter);
    return true;
  }

  bool Begin(Kind kind, const TextLook& look) {
    EndSpan(false);
    _kinds.push_back(kind);
    _looks.push_back(look);
    return true;
  }

  // Takes back the innermost tag of that kind, also when others were opened after it.
  bool End(std::string_view name) {
    const Kind kind = name == "color"  ? Kind::Color
                      : name == "size" ? Kind::Size
                      : name == "b"    ? Kind::Bold
                      : name == "i"    ? Kind::Italic
                      : name == "link" ? Kind::Link
                                       : Kind::Base;
    if (kind == Kind::Base) return false;
    size_t place = _kinds.size();
    while (place > 1 && _kinds[place - 1] != kind) --place;
    if (place <= 1) return true;  // none is open
    EndSpan(false);
    const TextLook before = _looks[place - 2];
    for (size_t i = place - 1; i < _looks.size(); ++i) {
      if (kind == Kind::Color) _looks[i].color = before.color;
      if (kind == Kind::Size) _looks[i].size = before.size;
      if (kind == Kind::Bold) _looks[i].isBold = before.isBold;
      if (kind == Kind::Italic) _looks[i].isItalic = before.isItalic;
      if (kind == Kind::Link) _looks[i].link = before.link;
    }
    _kinds.erase(_kinds.begin() + static_cast<ptrdiff_t>(place - 1));
    _looks.erase(_looks.begin() + static_cast<ptrdiff_t>(place - 1));
    return true;
  }

  void EndSpan(bool isLast) {
    const size_t start = _out.spans.empty() ? 0 : _out.spans.back().end;
    const size_t end = _out.characters.size();
    if (end > start || (isLast && _out.spans.empty())) _out.spans.push_back({end, _looks.back()});
  }

  RichText& _out;
  // What is open: the looks that hold within each.
  std::vector<Kind> _kinds = {Kind::Base};
  std::vector<TextLook> _looks;
};

}  // namespace

RichText RichText::Parse(std::string_view text, const TextLook& look, bool hasTags) {
  RichText parsed;
  Parser(parsed, look).Run(text, hasTags);
  return parsed;
}

std::u32string ToCharacters(std::string_view text) {
  std::u32string characters;
  while (!text.empty()) characters.push_back(TakeCharacter(text));
  return characters;
}

}  // namespace engine
