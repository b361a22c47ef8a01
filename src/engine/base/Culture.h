#pragma once

#include <string_view>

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

}  // namespace engine
