/*
 * Turns durations and local times into text by patterns of letters. Both formatters first split
 * the value into calendar or clock fields, then give Fill a callback that writes one field for
 * each run of equal letters, with the length of the run as its width. Fill itself handles quotes,
 * backslashes and the letters that the callback declines. FormatDateAndTime joins the results of
 * two patterns from the culture.
 */
#include "engine/base/Text.h"
#include "engine/base/TextFormat.h"

namespace engine {

namespace {

// Fills in a pattern. Calls part(out, letter, count) for each run of one letter; where it returns false, the letters
// stand for themselves.
template <class Part>
std::string Fill(std::string_view pattern, Part part) {
  std::string out;
  for (size_t i = 0; i < pattern.size();) {
    const char c = pattern[i];
    // A backslash at the very end protects nothing; it goes on to the last branch and, declined by
    // the callback, stands for itself.
    if (c == '\\' && i + 1 < pattern.size()) {
      out += pattern[i + 1];
      i += 2;
    } else if (c == '\'' || c == '"') {
      // Without a closing quote, the rest of the pattern is literal. `i` then ends one past the
      // size, which still stops the loop.
      const size_t end = std::min(pattern.find(c, i + 1), pattern.size());
      out += pattern.substr(i + 1, end - i - 1);
      i = end + 1;
    } else {
      const size_t end = std::min(pattern.find_first_not_of(c, i), pattern.size());
      if (!part(out, c, static_cast<int>(end - i))) out.append(end - i, c);
      i = end;
    }
  }
  return out;
}

// Appends the first digits of a fraction that is given in units of 100 ns.
void AppendFraction(std::string& out, int fraction, int digits, bool withZeros) {
  std::string text;
  // Pads to all seven places before cutting, so that leading zeros count: 50000 becomes "0050000",
  // and three digits give "005". The cut doesn't round.
  AppendPadded(text, static_cast<uint64_t>(fraction), 7);
  text.resize(static_cast<size_t>(std::min(digits, 7)));
  while (!withZeros && !text.empty() && text.back() == '0') text.pop_back();
  out += text;
}

}  // namespace

std::string FormatDuration(Duration value, std::string_view pattern) {
  const int64_t signedTicks = value.Ticks();
  // Negates as unsigned, since the magnitude of Duration::Min() doesn't fit into int64_t. The
  // fields below come from this magnitude, without a sign.
  const uint64_t ticks = signedTicks < 0 ? 0 - static_cast<uint64_t>(signedTicks) : static_cast<uint64_t>(signedTicks);
  const uint64_t seconds = ticks / Duration::kTicksPerSecond;
  return Fill(pattern, [&](std::string& out, char letter, int count) {
    switch (letter) {
      case 'd':
        // Days don't wrap, while the smaller fields do: 90061 seconds are 1 day, 1 hour, 1 minute
        // and 1 second.
        AppendPadded(out, seconds / 86400, count);
        return true;
      case 'h':
        AppendPadded(out, seconds / 3600 % 24, count);
        return true;
      case 'm':
        AppendPadded(out, seconds / 60 % 60, count);
        return true;
      case 's':
        AppendPadded(out, seconds % 60, count);
        return true;
      case 'f':
      case 'F':
        AppendFraction(out, static_cast<int>(ticks % Duration::kTicksPerSecond), count, letter == 'f');
        return true;
      default:
        return false;
    }
  });
}

std::string FormatDate(const LocalTime& time, std::string_view pattern) {
  const CalendarTime c = CalendarTime::From(time.ticks);
  return Fill(pattern, [&](std::string& out, char letter, int count) {
    const auto append = [&](int value) {
      AppendPadded(out, static_cast<uint64_t>(value), count);
      return true;
    };
    switch (letter) {
      case 'y':
        // One or two letters give the year within its century: 2026 becomes 26 for "yy".
        return append(count <= 2 ? c.year % 100 : c.year);
      case 'M':
        return append(c.month);
      case 'd':
        return append(c.day);
      case 'H':
        return append(c.hour);
      case 'h':
        // The 12-hour clock has no 0: hour 0 gives 11 % 12 + 1 = 12, and hour 13 gives 24 % 12 + 1
        // = 1.
        return append((c.hour + 11) % 12 + 1);
      case 'm':
        return append(c.minute);
      case 's':
        return append(c.second);
      case 'f':
      case 'F':
        AppendFraction(out, c.fraction, count, letter == 'f');
        return true;
      case 't':
        // "t" gives only the first letter, "tt" both; substr limits longer runs.
        out += std::string_view(c.hour < 12 ? "AM" : "PM").substr(0, static_cast<size_t>(count));
        return true;
      default:
        return false;
    }
  });
}

std::string FormatDateAndTime(const LocalTime& time, const Culture& culture) {
  return FormatDate(time, culture.shortDate) + ' ' + FormatDate(time, culture.longTime);
}

}  // namespace engine
