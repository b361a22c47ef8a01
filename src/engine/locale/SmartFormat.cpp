/*
 * Turns a text with placeholders into the text to show, in one pass from left to right. Format
 * copies the plain parts and cuts out each hole, FillHole asks the sources for its value, and
 * AppendFormatted lets a formatter write it or writes it plainly. A source may call Format again
 * for a nested text, so _depth counts the calls in progress.
 */
#include "engine/locale/SmartFormat.h"

#include <algorithm>
#include <optional>

#include "engine/base/Culture.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"

namespace engine {

namespace {

constexpr int kMostNested = 8;

const Logger kLog = Logger::Get("SmartFormat");

// Returns the text between the brace at the start and the one that closes it. Braces inside go in pairs.
std::optional<std::string_view> HoleAt(std::string_view text) {
  // For "{n:plural:{} hour}" the count goes 1, 2, 1, 0, so the inner pair doesn't end the hole. A
  // closing brace at the start gives -1, which means no hole.
  int open = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '{') ++open;
    if (text[i] == '}' && --open <= 0) return open < 0 ? std::nullopt : std::optional(text.substr(1, i - 1));
  }
  return std::nullopt;
}

// Returns the text before and after the first separator; the second part is empty without one.
std::pair<std::string_view, std::string_view> Cut(std::string_view text, char separator) {
  const size_t at = std::min(text.find(separator), text.size());
  // substr throws for a start past the end, hence the second min.
  return {text.substr(0, at), text.substr(std::min(at + 1, text.size()))};
}

}  // namespace

void AppendSmartValue(std::string& out, const SmartValue& value, std::string_view format) {
  std::visit([&](const auto& v) { FormatArg(v).AppendTo(out, format, Culture::Current()); }, value);
}

std::string SmartFormat::Format(std::string_view text, const ISmartSource& own) {
  if (_depth == kMostNested) {
    ReportOnce("Texts that show each other", text);
    return std::string(text);
  }
  ++_depth;
  ScopeGuard leave([this] { --_depth; });
  std::string out;
  while (!text.empty()) {
    const size_t plain = std::min(text.find_first_of("{}"), text.size());
    out += text.substr(0, plain);
    text.remove_prefix(plain);
    if (text.empty()) break;
    // Checked before holes, so "{{0}}" ends as "{0}" and isn't looked up.
    if (text.size() > 1 && text[0] == text[1]) {
      out += text[0];
      text.remove_prefix(2);
      continue;
    }
    const std::optional<std::string_view> hole = HoleAt(text);
    // Without a hole only the brace itself is taken, and what follows it is read as usual.
    const std::string_view asWritten = text.substr(0, hole ? hole->size() + 2 : 1);
    text.remove_prefix(asWritten.size());
    if (hole && FillHole(out, *hole, own)) continue;
    if (hole) ReportOnce("Unknown hole in a text", asWritten);
    out += asWritten;
  }
  return out;
}

bool SmartFormat::FillHole(std::string& out, std::string_view hole, const ISmartSource& own) const {
  auto [name, format] = Cut(hole, ':');
  std::vector<std::string_view> selectors;
  // A final dot adds no selector, but "a..b" gives an empty one in the middle.
  while (!name.empty()) {
    const auto [selector, rest] = Cut(name, '.');
    selectors.push_back(selector);
    name = rest;
  }
  SelectorInfo info{selectors, {}};
  const auto knows = [&](const auto& source) { return source->TryEvaluateSelector(info); };
  // Stops at the first source that knows the name, so later ones can't replace its result.
  if (!own.TryEvaluateSelector(info) && std::none_of(_sources.begin(), _sources.end(), knows)) return false;
  AppendFormatted(out, info.result, format);
  return true;
}

void SmartFormat::AppendFormatted(std::string& out, const SmartValue& value, std::string_view format) const {
  const auto [name, options] = Cut(format, ':');
  FormattingInfo info{value, options, out};
  bool isFormatter = false;
  for (const auto& formatter : _formatters) {
    if (formatter->Name() != name) continue;
    if (formatter->TryEvaluateFormat(info)) return;
    isFormatter = true;
  }
  // When the formatters called "kilo" refuse a value, that name is dropped, because it isn't a
  // format for plain values. "N0" belongs to no formatter and is passed on.
  AppendSmartValue(out, value, isFormatter ? std::string_view() : format);
}

void SmartFormat::ReportOnce(std::string_view problem, std::string_view text) {
  if (_reported.emplace(text).second) kLog.Error("{0}: {1}", problem, text);
}

}  // namespace engine
