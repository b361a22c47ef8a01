/*
 * Splits a layout text into pieces once, so that rendering an event only has to append strings.
 * Each piece is plain text followed by one placeholder, and Render writes them in order, filling
 * the placeholders from the event. Text after the last placeholder becomes a piece without one.
 */
#include <array>
#include <utility>

#include "engine/base/Text.h"
#include "engine/log/LogTarget.h"

namespace engine {

namespace {

// Indexed by the value of LogLevel, so the order must be that of the enumeration: Warn is 3 and
// gives "WARN".
constexpr std::array<std::string_view, 6> kLevels = {"TRACE", "DEBUG", "INFO", "WARN", "ERROR", "FATAL"};

void AppendDate(std::string& out, UtcTime time) {
  const CalendarTime t = CalendarTime::From(time.Ticks());
  // Each part is the separator before it, the value and its width; the year has 0 as its
  // separator, meaning none. The division cuts the fraction to four digits: 1234567 becomes 1234.
  const std::array<std::pair<char, std::pair<int, int>>, 7> parts = {{{0, {t.year, 4}},
                                                                      {'-', {t.month, 2}},
                                                                      {'-', {t.day, 2}},
                                                                      {' ', {t.hour, 2}},
                                                                      {':', {t.minute, 2}},
                                                                      {':', {t.second, 2}},
                                                                      {'.', {t.fraction / 1000, 4}}}};
  for (const auto& [before, part] : parts) {
    if (before) out += before;
    AppendPadded(out, static_cast<uint64_t>(part.first), part.second);
  }
}

}  // namespace

LogLayout::LogLayout(std::string_view text) {
  // Placeholders must be written exactly like this. Another spelling, such as "${level}", matches
  // no entry and is copied as plain text, character by character.
  static constexpr std::pair<std::string_view, Hole> kHoles[] = {{"${longdate:universalTime=true}", Hole::Date},
                                                                 {"${level:uppercase=true}", Hole::Level},
                                                                 {"${logger}", Hole::Logger},
                                                                 {"${message}", Hole::Message},
                                                                 {"${exception:format=tostring}", Hole::Exception}};
  std::string plain;
  while (!text.empty()) {
    Hole hole = Hole::None;
    for (const auto& [written, meant] : kHoles)
      if (text.starts_with(written)) {
        hole = meant;
        text.remove_prefix(written.size());
        break;
      }
    if (hole == Hole::None) {
      plain += text.front();
      text.remove_prefix(1);
    } else {
      // The exchange also empties the collected text for the next piece. "[${logger}] ${message}"
      // gives "[" with Logger, then "] " with Message.
      _pieces.push_back({std::exchange(plain, {}), hole});
    }
  }
  if (!plain.empty()) _pieces.push_back({std::move(plain), Hole::None});
}

std::string LogLayout::Render(const LogEvent& event) const {
  std::string out;
  out.reserve(64 + event.logger.size() + event.message.size() + event.exception.size());
  for (const Piece& piece : _pieces) {
    out += piece.text;
    switch (piece.hole) {
      case Hole::None:
        break;
      case Hole::Date:
        AppendDate(out, event.time);
        break;
      case Hole::Level:
        out += kLevels[static_cast<size_t>(event.level)];
        break;
      case Hole::Logger:
        out += event.logger;
        break;
      case Hole::Message:
        out += event.message;
        break;
      case Hole::Exception:
        out += event.exception;
        break;
    }
  }
  return out;
}

}  // namespace engine
