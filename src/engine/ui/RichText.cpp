/*
 * Splits a text with tags into plain characters and spans that say which look applies up to which
 * character. The parser takes one character or one tag at a time and keeps a list of the open
 * tags. Before that list changes, EndSpan gives the characters so far the look of the tags open
 * until then. Whatever doesn't read as a tag stays in the text as it was written.
 */
#include "engine/ui/RichText.h"

#include <charconv>
#include <utility>

#include "engine/base/Text.h"

namespace engine {

namespace {

// A tag such as sprite="Sheet" name="X" tint=1.
struct Tag {
  // All three are views into the text that was read, so that text has to outlive the tag.
  std::string_view name;
  std::string_view value;
  std::string_view rest;

  // Returns nothing when the text is no tag.
  static std::optional<Tag> Read(std::string_view text) {
    Tag tag;
    const size_t end = text.find_first_of("= ");
    tag.name = text.substr(0, end);
    // Text that starts with a space or an equals sign is no tag, so "a < b > c" keeps its signs.
    if (tag.name.empty()) return std::nullopt;
    if (end == std::string_view::npos) return tag;
    text.remove_prefix(end);
    if (text[0] == '=') {
      text.remove_prefix(1);
      const bool isQuoted = text.starts_with('"');
      // The flag also serves as the start position: 1 skips the opening quote. For "Sheet" in
      // quotes the closing one is at 6, which gives a value of 5 characters from position 1.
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
  Parser(RichText& out, const TextLook& look) : _out(out), _base(look) {}

  void Run(std::string_view text, bool hasTags) {
    _out.characters.reserve(text.size());
    while (!text.empty()) {
      const size_t close = hasTags && text[0] == '<' ? text.find('>') : std::string_view::npos;
      // If this fails, only the '<' becomes a character and reading goes on behind it. So "<<b>"
      // gives one '<' and then opens a bold tag.
      if (close != std::string_view::npos && Apply(text.substr(1, close - 1))) {
        text.remove_prefix(close + 1);
      } else {
        _out.characters.push_back(TakeCharacter(text));
      }
    }
    EndSpan();
    // An empty text, or one of tags only, still gets a span, which ends at 0.
    if (_out.spans.empty()) _out.spans.push_back({0, _base});
  }

 private:
  enum class Kind : uint8_t { None, Color, Size, Bold, Italic, Link };
  struct Open {
    Kind kind;
    TextLook look;  // only the part that belongs to the kind counts
  };

  static Kind KindOf(std::string_view name) {
    return name == "color"  ? Kind::Color
           : name == "size" ? Kind::Size
           : name == "b"    ? Kind::Bold
           : name == "i"    ? Kind::Italic
           : name == "link" ? Kind::Link
                            : Kind::None;
  }

  // Opens or ends a tag. Returns false when the text is no tag.
  bool Apply(std::string_view text) {
    if (text.starts_with('/')) return End(KindOf(text.substr(1)));
    const std::optional<Tag> tag = Tag::Read(text);
    if (!tag) return false;
    if (tag->name == "sprite") return AddSprite(*tag);
    TextLook look;
    const Kind kind = KindOf(tag->name);
    // Read comes last because it already adds a link's target to the links. Known tags with
    // further attributes stay text.
    if (kind == Kind::None || !tag->rest.empty() || !Read(kind, tag->value, look)) return false;
    EndSpan();
    _open.push_back({kind, look});
    return true;
  }

  bool Read(Kind kind, std::string_view value, TextLook& look) {
    if (kind == Kind::Color) {
      look.color = Color::Parse(value);
      return look.color.has_value();
    }
    if (kind == Kind::Size) {
      const char* end = value.data() + value.size();
      const auto [stop, error] = std::from_chars(value.data(), end, look.size);
      // The number has to fill the whole value, so "12px" is refused, as are 0 and sizes from
      // 10000 on.
      return error == std::errc() && stop == end && look.size > 0 && look.size < 10000;
    }
    if (kind == Kind::Link) {
      look.link = static_cast<int>(_out.links.size());
      _out.links.emplace_back(value);
      return true;
    }
    return value.empty();
  }

  // Ends the innermost tag of that kind, also when others were opened after it.
  bool End(Kind kind) {
    if (kind == Kind::None) return false;
    const auto open = std::ranges::find(_open.rbegin(), _open.rend(), kind, &Open::kind);
    // An end tag of a known kind without its opening tag disappears from the text.
    if (open == _open.rend()) return true;
    EndSpan();
    // The base of a reverse iterator points one element further, hence the step before converting
    // it.
    _open.erase(std::next(open).base());
    return true;
  }

  // Reads the further attributes one by one from the rest of the tag and ignores unknown names. A
  // malformed one returns before anything is added, so the whole tag stays text.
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

  // Gives the characters since the last span the look that the open tags ask for.
  void EndSpan() {
    const size_t start = _out.spans.empty() ? 0 : _out.spans.back().end;
    // Tags that directly follow each other make no empty spans: "a<b><i>b" has spans that end at 1
    // and 2.
    if (_out.characters.size() == start) return;
    TextLook look = _base;
    // Goes from the outermost tag to the innermost, so the inner colour or size wins. The outer
    // one returns once the inner tag is ended, because each look is built anew from the base.
    for (const auto& [kind, tag] : _open) {
      if (kind == Kind::Color) look.color = tag.color;
      if (kind == Kind::Size) look.size = tag.size;
      if (kind == Kind::Bold) look.isBold = true;
      if (kind == Kind::Italic) look.isItalic = true;
      if (kind == Kind::Link) look.link = tag.link;
    }
    _out.spans.push_back({_out.characters.size(), look});
  }

  RichText& _out;
  TextLook _base;
  std::vector<Open> _open;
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
