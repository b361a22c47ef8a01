#pragma once

#include <cstdint>
#include <string>

namespace core::RomanNumeralConverter {

// "MCMXCIV" for 1994. Numbers below 1 or above 3999 have no such form: they are logged and written in digits.
std::string ToRomanNumeral(int32_t number);

}  // namespace core::RomanNumeralConverter
