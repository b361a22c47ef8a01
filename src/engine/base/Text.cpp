/*
 * Reads and writes numbers, and splits, checks and converts UTF-8 text, without using the locale.
 * Parsing trims the text, lets from_chars read it and accepts the result if nothing is left over;
 * the public functions just choose the type. The UTF-8 functions walk through a text with
 * TakeCharacter, which shortens the view it is given until nothing is left. Case conversion looks
 * up each character in kLetters and writes it back with AppendCharacter. Apart from constant
 * tables there is no shared state.
 */
#include "engine/base/Text.h"

#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

namespace engine {

namespace {

// Removes blanks and a leading "+", which from_chars doesn't know. "+-5" keeps its "+", or it would be read as -5.
std::string_view WithoutPlus(std::string_view text) {
  // Blanks go first, so that a sign behind them is at index 0. Blanks between the sign and the
  // digits stay and make from_chars fail.
  text = TrimBlanks(text);
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  return text;
}

template <class T>
std::optional<T> ParseInteger(std::string_view text) {
  text = WithoutPlus(text);
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // from_chars stops at the first character that doesn't fit, so "12a" gives 12 without an error;
  // the comparison with the end refuses it. A "-" fails for unsigned types.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

template <class T>
std::optional<T> ParseFloating(std::string_view text) {
  text = WithoutPlus(text);
  if (text == "NaN") return std::numeric_limits<T>::quiet_NaN();
  if (text == "Infinity") return std::numeric_limits<T>::infinity();
  if (text == "-Infinity") return -std::numeric_limits<T>::infinity();
  if (text.find_first_not_of("0123456789.eE+-") != text.npos) return std::nullopt;  // refuses "inf", "nan(1)"
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // For a number out of range, from_chars still returns the end of the digits. Such a number
  // passes here and is handled below.
  if (end != text.data() + text.size() || error == std::errc::invalid_argument) return std::nullopt;
  if (error == std::errc::result_out_of_range) {
    // Tells values that are too small from too large ones by the exponent's sign. Without an exponent, values below 1
    // are too small.
    const size_t exponent = text.find_first_of("eE");
    // For double, "1e-400" is too small and "1e400" too large. Without an exponent, "0.00...01" is
    // small because the first character other than "-" and "0" is the point. The character after
    // the "e" exists, since from_chars has read the whole text.
    const bool isSmall =
        exponent != text.npos ? text[exponent + 1] == '-' : text.find_first_not_of("-0") == text.find('.');
    value = isSmall ? T(0) : std::numeric_limits<T>::infinity();
    // Keeps the sign even for zero: "-1e-400" becomes -0.
    return text[0] == '-' ? -value : value;
  }
  return value;
}

template <class T>
void AppendShortest(std::string& out, T value) {
  if (std::isnan(value)) {
    out += "NaN";
  } else if (std::isinf(value)) {
    out += value < 0 ? "-Infinity" : "Infinity";
  } else {
    const T size = std::abs(value);
    // 0.00001 is still written in full, while 1e15 becomes "1E+15". The limits also keep the text
    // short: a double needs at most 17 digits, so either notation fits into 32 characters.
    const bool isPlain = size == 0 || (size >= T(1e-5) && size < T(1e15));
    char text[32];
    char* end =
        std::to_chars(text, std::end(text), value, isPlain ? std::chars_format::fixed : std::chars_format::scientific)
            .ptr;
    if (!isPlain) *std::find(text, end, 'e') = 'E';
    out.append(text, end);
  }
}

// A run of lower-case letters and the distance to their upper case. With step 2 just every second
// code point belongs to it: 0x101, 0x103 and so on.
struct LetterRange {
  char32_t firstLower, lastLower;
  int32_t toUpper;
  int32_t step;  // 2 where upper and lower letters take turns
};

// Letters whose other case is a single character.
constexpr LetterRange kLetters[] = {
    {'a', 'z', -32, 1},     {0xE0, 0xF6, -32, 1},   {0xF8, 0xFE, -32, 1},    {0xFF, 0xFF, 121, 1},
    {0x101, 0x12F, -1, 2},  {0x133, 0x137, -1, 2},  {0x13A, 0x148, -1, 2},   {0x14B, 0x177, -1, 2},
    {0x17A, 0x17E, -1, 2},  {0x1CE, 0x1DC, -1, 2},  {0x1DF, 0x1EF, -1, 2},   {0x1F9, 0x21F, -1, 2},
    {0x223, 0x233, -1, 2},  {0x3AC, 0x3AC, -38, 1}, {0x3AD, 0x3AF, -37, 1},  {0x3B1, 0x3C1, -32, 1},
    {0x3C3, 0x3CB, -32, 1}, {0x3CC, 0x3CC, -64, 1}, {0x3CD, 0x3CE, -63, 1},  {0x430, 0x44F, -32, 1},
    {0x450, 0x45F, -80, 1}, {0x461, 0x481, -1, 2},  {0x48B, 0x4BF, -1, 2},   {0x4C2, 0x4CE, -1, 2},
    {0x4CF, 0x4CF, -15, 1}, {0x4D1, 0x52F, -1, 2},  {0x1E01, 0x1E95, -1, 2}, {0x1EA1, 0x1EFF, -1, 2},
    {0x3C2, 0x3C2, -31, 1},  // final sigma; ToLower finds the ordinary one above
};

// The shift is added modulo 2^32, so a negative one works too: 0x61 - 32 gives 0x41. Characters
// outside the table stay as they are.
char32_t ToUpper(char32_t c) {
  for (const LetterRange& r : kLetters)
    if (c >= r.firstLower && c <= r.lastLower && (c - r.firstLower) % static_cast<char32_t>(r.step) == 0)
      return c + static_cast<char32_t>(r.toUpper);
  return c;
}

// Undoes the shift of each range first and then checks whether the result is one of its lower-case
// letters. The first match wins, so the order of the table matters where two lower-case letters
// share an upper-case one.
char32_t ToLower(char32_t c) {
  for (const LetterRange& r : kLetters) {
    const char32_t lower = c - static_cast<char32_t>(r.toUpper);
    if (lower >= r.firstLower && lower <= r.lastLower && (lower - r.firstLower) % static_cast<char32_t>(r.step) == 0)
      return lower;
  }
  return c;
}

// Invalid bytes come out as U+FFFD, which takes three bytes, so the result can be longer than the
// text and the reserved size is just an estimate.
std::string Convert(std::string_view text, char32_t (*convert)(char32_t)) {
  std::string out;
  out.reserve(text.size());
  while (!text.empty()) AppendCharacter(out, convert(TakeCharacter(text)));
  return out;
}

}  // namespace

std::optional<int32_t> ParseInt32(std::string_view text) {
  return ParseInteger<int32_t>(text);
}
std::optional<int64_t> ParseInt64(std::string_view text) {
  return ParseInteger<int64_t>(text);
}
std::optional<uint64_t> ParseUInt64(std::string_view text) {
  return ParseInteger<uint64_t>(text);
}
std::optional<float> ParseFloat(std::string_view text) {
  return ParseFloating<float>(text);
}
std::optional<double> ParseDouble(std::string_view text) {
  return ParseFloating<double>(text);
}

void AppendNumber(std::string& out, float value) {
  AppendShortest(out, value);
}
void AppendNumber(std::string& out, double value) {
  AppendShortest(out, value);
}

void AppendPadded(std::string& out, uint64_t value, int width) {
  // The largest uint64_t has 20 digits. Longer numbers aren't cut to the width: with width 2, 7
  // becomes "07" and 123 stays "123".
  char digits[20];
  char* end = std::to_chars(digits, std::end(digits), value).ptr;
  for (auto count = end - digits; count < width; ++count) out += '0';
  out.append(digits, end);
}

std::string_view TrimBlanks(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\n\v\f\r";
  const size_t first = text.find_first_not_of(kBlanks);
  // A text of nothing but blanks needs its own case, as substr would throw for the position npos.
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
}

char32_t TakeCharacter(std::string_view& text) {
  constexpr char32_t kBroken = 0xFFFD;
  constexpr char32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};  // by length in bytes: overlong forms are broken
  const auto first = static_cast<uint8_t>(text[0]);
  // Length 0 marks bytes that can't start a character: 0x80 to 0xBF continue one, 0xC0 and 0xC1
  // would start overlong forms, and from 0xF5 on the value would exceed 0x10FFFF.
  const size_t length = first < 0x80   ? 1
                        : first < 0xC2 ? 0
                        : first < 0xE0 ? 2
                        : first < 0xF0 ? 3
                        : first < 0xF5 ? 4
                                       : 0;
  // The mask removes the length bits of the first byte. E2 82 AC has length 3: 0xE2 & 0x0F is 2,
  // and two steps of six bits make it 0x82 and then 0x20AC.
  char32_t c = length == 1 ? first : first & (0x7Fu >> length);
  bool isWhole = length > 0 && length <= text.size();
  for (size_t i = 1; isWhole && i < length; ++i) {
    const auto next = static_cast<uint8_t>(text[i]);
    isWhole = (next & 0xC0) == 0x80;
    c = c << 6 | (next & 0x3F);
  }
  // Surrogates are refused as well. Just one byte is removed, so that a valid character right
  // behind a broken one isn't lost and loops over the text still advance.
  if (!isWhole || c < kSmallest[length] || c > 0x10FFFF || (c >= 0xD800 && c <= 0xDFFF)) {
    text.remove_prefix(1);
    return kBroken;
  }
  text.remove_prefix(length);
  return c;
}

void AppendCharacter(std::string& out, char32_t c) {
  const auto add = [&out](char32_t byte) { out += static_cast<char>(byte); };
  if (c < 0x80) return add(c);
  if (c < 0x800) {
    add(0xC0 | c >> 6);
  } else {
    if (c < 0x10000) {
      add(0xE0 | c >> 12);
    } else {
      add(0xF0 | c >> 18);
      add(0x80 | (c >> 12 & 0x3F));
    }
    // From here on the longer forms share their last bytes, each with six bits, the highest first.
    add(0x80 | (c >> 6 & 0x3F));
  }
  add(0x80 | (c & 0x3F));
}

bool IsValidUtf8(std::string_view text) {
  while (!text.empty()) {
    // Skips eight bytes at a time where all are ASCII, as in most texts.
    uint64_t block;
    // memcpy allows any alignment. The mask tests the top bit of each byte, so the byte order
    // doesn't matter.
    if (text.size() >= sizeof block &&
        (std::memcpy(&block, text.data(), sizeof block), !(block & 0x8080808080808080))) {
      text.remove_prefix(sizeof block);
      continue;
    }
    const size_t before = text.size();
    // A U+FFFD that is really in the text takes three bytes; one that took a single byte stands
    // for an invalid one.
    if (TakeCharacter(text) == 0xFFFD && before - text.size() == 1) return false;
  }
  return true;
}

size_t CountCharacters(std::string_view text) {
  size_t count = 0;
  for (; !text.empty(); ++count) TakeCharacter(text);
  return count;
}

std::string ToUpperInvariant(std::string_view text) {
  return Convert(text, ToUpper);
}
std::string ToLowerInvariant(std::string_view text) {
  return Convert(text, ToLower);
}

std::string EscapeMarkup(std::string_view text) {
  std::string out;
  out.reserve(text.size());
  // Going by bytes is enough: in UTF-8, the bytes of longer characters are all 0x80 or above, so
  // none of them looks like "<".
  for (char c : text) {
    out += c;
    if (c == '<') out += "\u2060";  // a word joiner: has no width, allows no line break, and stands in no tag's name
  }
  return out;
}

}  // namespace engine
