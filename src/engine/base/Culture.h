#pragma once

#include <string>
#include <string_view>

#include "engine/base/Time.h"

namespace engine {

// How a language writes numbers and dates. The system's own settings are never read: files and packets use Invariant,
// and only texts for the player's eyes use Current.
struct Culture {
  std::string_view code;  // "en-US"; empty for Invariant
  std::string_view decimalPoint;
  std::string_view groupSeparator;
  std::string_view shortDate;  // patterns of FormatDate
  std::string_view shortTime;
  std::string_view longTime;

  static const Culture& Invariant();
  // That of the selected language. Any thread.
  static const Culture& Current();
  static void SetCurrent(const Culture& culture);  // one of those that Find gives
  // Another region's culture of the same language when there is none for the region, Invariant for unknown languages.
  static const Culture& Find(std::string_view code);
};

// Letters of a pattern: d, M, yyyy (yy), H (0 to 23), h (1 to 12), m, s, f (fraction, cut), tt (AM or PM), doubled for
// two digits. A backslash makes the next character plain, quotes do so for what is between them, and anything else
// stands for itself.
std::string FormatDate(const LocalTime& time, std::string_view pattern, const Culture& culture = Culture::Invariant());
// Short date and long time.
std::string FormatDateAndTime(const LocalTime& time, const Culture& culture);

}  // namespace engine
