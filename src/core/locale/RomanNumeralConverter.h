#pragma once

#include <cstdint>
#include <string>

namespace core::RomanNumeralConverter {

// Returns "MCMXCIV" for 1994. Numbers below 1 or above 3999 are logged and returned in digits.
std::string ToRomanNumeral(int32_t number);

}  // namespace core::RomanNumeralConverter
