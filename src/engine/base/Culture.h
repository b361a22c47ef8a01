#pragma once

#include <string_view>

namespace engine {

// The format of numbers and dates in a language. The system's settings are never used: files and packets use Invariant,
// and only texts for players use Current.
struct Culture {
  std::string_view code;  // "en-US"; empty for Invariant
  std::string_view decimalPoint;
  std::string_view groupSeparator;
  std::string_view shortDate;  // patterns for FormatDate
  std::string_view shortTime;
  std::string_view longTime;

  static const Culture& Invariant();
  // The culture of the selected language. Usable on any thread.
  static const Culture& Current();
  static void SetCurrent(const Culture& culture);  // has to be one that Find returns
  // For an unknown region, returns another culture with the same language; for an unknown language, Invariant.
  static const Culture& Find(std::string_view code);
};

}  // namespace engine
