#include "core/locale/RomanNumeralConverter.h"

#include <string_view>

#include "engine/log/Log.h"

namespace core::RomanNumeralConverter {

namespace {

const engine::Logger kLog = engine::Logger::Get("RomanNumeralConverter");

struct Numeral {
  int32_t value;
  std::string_view text;
};
constexpr Numeral _romanNumerals[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"},
                                      {90, "XC"},  {50, "L"},   {40, "XL"}, {10, "X"},   {9, "IX"},
                                      {5, "V"},    {4, "IV"},   {1, "I"}};

}  // namespace

std::string ToRomanNumeral(int32_t number) {
  if (number < 1 || number > 3999) {
    kLog.Error("Number must be between 1 and 3999 (Number={Number}", number);
    return std::to_string(number);
  }
  std::string text;
  for (const Numeral& numeral : _romanNumerals)
    for (; number >= numeral.value; number -= numeral.value) text += numeral.text;
  return text;
}

}  // namespace core::RomanNumeralConverter
