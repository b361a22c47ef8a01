#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Read numbers from texts, independent of the system's language. A sign and blanks around are allowed; the whole text
// has to be a number. Nothing for a number out of range, but a float that is too large becomes infinity.
std::optional<int32_t> ParseInt32(std::string_view text);
std::optional<int64_t> ParseInt64(std::string_view text);
std::optional<uint64_t> ParseUInt64(std::string_view text);
// Accept "." and an exponent, but no grouping. "NaN", "Infinity" and "-Infinity" are numbers, too.
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);

// Append the shortest text that reads back as the same number: 0.1, 5, 1E+20, NaN, -Infinity.
void AppendNumber(std::string& out, float value);
void AppendNumber(std::string& out, double value);
// Adds leading zeros up to `width` digits.
void AppendPadded(std::string& out, uint64_t value, int width);

std::string_view TrimBlanks(std::string_view text);

// Functions for UTF-8. A character is a code point.
bool IsValidUtf8(std::string_view text);
size_t CountCharacters(std::string_view text);
// Removes and returns the first character of a text, which mustn't be empty. An invalid byte is returned as U+FFFD.
char32_t TakeCharacter(std::string_view& text);
void AppendCharacter(std::string& out, char32_t character);

// Convert Latin, Greek and Cyrillic letters one by one, independent of the language.
std::string ToUpperInvariant(std::string_view text);
std::string ToLowerInvariant(std::string_view text);

// Makes a text by players safe for labels with markup: its "<" doesn't start a tag, and the text looks the same.
std::string EscapeMarkup(std::string_view text);

}  // namespace engine
