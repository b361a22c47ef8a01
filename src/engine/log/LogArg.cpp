#include "engine/log/LogArg.h"

#include <algorithm>
#include <optional>

#include "engine/base/Text.h"

namespace engine {

namespace {

struct Hole {
  std::string_view name;
  std::string_view format;
};

// Takes a hole such as "{Name:format}" off the start of a text. Returns nothing when another brace or the text's end
// comes before the closing brace.
std::optional<Hole> TakeHole(std::string_view& text) {
  const size_t end = text.find_first_of("{}", 1);
  if (end == std::string_view::npos || text[end] == '{') return std::nullopt;
  const std::string_view inside = text.substr(1, end - 1);
  text.remove_prefix(end + 1);
  const size_t colon = inside.find(':');
  if (colon == std::string_view::npos) return Hole{inside, {}};
  return Hole{inside.substr(0, colon), inside.substr(colon + 1)};
}

// Walks a text: calls plain(text) for plain parts, and onHole(hole, as written) for each hole until that returns false.
template <class Plain, class OnHole>
void Walk(std::string_view text, Plain plain, OnHole onHole) {
  while (!text.empty()) {
    const size_t brace = std::min(text.find_first_of("{}"), text.size());
    plain(text.substr(0, brace));
    text.remove_prefix(brace);
    if (text.empty()) break;
    if (text.size() > 1 && text[0] == text[1]) {
      plain(text.substr(0, 1));
      text.remove_prefix(2);
      continue;
    }
    const std::string_view before = text;
    if (std::optional<Hole> hole = text[0] == '{' ? TakeHole(text) : std::nullopt) {
      if (!onHole(*hole, before.substr(0, before.size() - text.size()))) return;
    } else {
      plain(text.substr(0, 1));
      text.remove_prefix(1);
    }
  }
}

}  // namespace

void AppendLogArg(std::string& out, const FormatArg& arg, std::string_view format) {
  if (arg.GetKind() == FormatArg::Kind::Null) {
    out += "null";
  } else {
    arg.AppendTo(out, format);
  }
}

std::string FillLogText(std::string_view text, std::span<const FormatArg> args) {
  if (args.empty()) return std::string(text);
  bool byIndex = true;
  Walk(
      text, [](std::string_view) {},
      [&](const Hole& hole, std::string_view) { return byIndex = ParseUInt64(hole.name).has_value(); });
  std::string out;
  out.reserve(text.size() + 16 * args.size());
  size_t next = 0;
  Walk(
      text, [&](std::string_view plain) { out += plain; },
      [&](const Hole& hole, std::string_view asWritten) {
        const size_t index = byIndex ? *ParseUInt64(hole.name) : next++;
        if (index < args.size()) {
          AppendLogArg(out, args[index], hole.format);
        } else {
          out += asWritten;
        }
        return true;
      });
  return out;
}

}  // namespace engine
