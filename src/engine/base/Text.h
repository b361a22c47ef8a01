#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Numbers from texts, whatever the language of the system: blanks around and a sign are allowed, the whole text must
// fit. Out of range is no number, except that a float too large for its type becomes infinity.
std::optional<int32_t> ParseInt32(std::string_view text);
std::optional<int64_t> ParseInt64(std::string_view text);
std::optional<uint64_t> ParseUInt64(std::string_view text);
// With "." and exponent, without grouping. "NaN", "Infinity" and "-Infinity" are numbers, too.
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);

// The shortest text that reads back as the same number: 0.1, 5, 1E+20, NaN, -Infinity.
void AppendNumber(std::string& out, float value);
void AppendNumber(std::string& out, double value);
// With zeros in front up to that width.
void AppendPadded(std::string& out, uint64_t value, int width);

std::string_view TrimBlanks(std::string_view text);

// UTF-8. A character is a code point.
bool IsValidUtf8(std::string_view text);
size_t CountCharacters(std::string_view text);
// Takes the first character off a text that isn't empty; a broken one is taken as U+FFFD, a byte at a time.
char32_t TakeCharacter(std::string_view& text);
void AppendCharacter(std::string& out, char32_t character);

// One character for one, in every language the same: Latin, Greek and Cyrillic letters.
std::string ToUpperInvariant(std::string_view text);
std::string ToLowerInvariant(std::string_view text);

// Makes a text that players wrote harmless in a label with markup: its "<" opens no tag, and it looks the same.
std::string EscapeMarkup(std::string_view text);

}  // namespace engine
