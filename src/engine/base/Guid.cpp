/*
 * Creates, parses, prints and orders 128-bit ids. kTextOrder links the stored bytes to the text:
 * both parsers write through it, and ToCharacters and the comparison read through it, so a change
 * to the table affects them all. Parse trims blanks, tries the fast parser first and then the
 * slower patterns. The conversions from and to words follow the stored byte order and don't use
 * the table.
 */
#include "engine/base/Guid.h"

#include <unistd.h>

#include "engine/base/Error.h"
#include "engine/base/Text.h"

namespace engine {

namespace {

// The order in which the bytes stand in the text.
constexpr std::array<uint8_t, 16> kTextOrder = {3, 2, 1, 0, 5, 4, 7, 6, 8, 9, 10, 11, 12, 13, 14, 15};

// The value of each hex digit, and -1 for every other character.
constexpr std::array<int8_t, 256> kHexDigits = [] {
  std::array<int8_t, 256> digits;
  digits.fill(-1);
  for (int8_t i = 0; i < 16; ++i) {
    digits[static_cast<uint8_t>("0123456789abcdef"[i])] = i;
    digits[static_cast<uint8_t>("0123456789ABCDEF"[i])] = i;
  }
  return digits;
}();

int HexDigit(char c) {
  // char may be signed; without the cast, a byte from 0x80 up could become a negative index.
  return kHexDigits[static_cast<uint8_t>(c)];
}

// Parses a text by a pattern, in which "x" is a digit, "$" the x of "0x", and everything else stands for itself.
std::optional<Guid> Match(std::string_view text, std::string_view pattern) {
  if (text.size() != pattern.size()) return std::nullopt;
  std::array<uint8_t, 16> bytes{};
  size_t digits = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    if (pattern[i] != 'x') {
      // Setting bit 0x20 turns 'X' (0x58) into 'x' (0x78), so "0x" and "0X" both pass.
      if (pattern[i] == '$' ? (text[i] | 0x20) != 'x' : text[i] != pattern[i]) return std::nullopt;
      continue;
    }
    const int digit = HexDigit(text[i]);
    if (digit < 0) return std::nullopt;
    // Two digits share a byte, the high one first: digits 0 and 1 go to bytes[3], digits 2 and 3
    // to bytes[2].
    uint8_t& byte = bytes[kTextOrder[digits++ / 2]];
    byte = static_cast<uint8_t>(byte << 4 | digit);
  }
  return Guid(bytes);
}

// Parses the usual form, 36 characters with dashes. Made to be fast, because design data is full of it.
std::optional<Guid> ParseUsual(std::string_view text) {
  // Where each byte's pair of digits starts, skipping the dashes at 8, 13, 18 and 23.
  constexpr std::array<uint8_t, 16> places = {0, 2, 4, 6, 9, 11, 14, 16, 19, 21, 24, 26, 28, 30, 32, 34};
  if (text.size() != 36 || text[8] != '-' || text[13] != '-' || text[18] != '-' || text[23] != '-') return std::nullopt;
  std::array<uint8_t, 16> bytes;
  int all = 0;  // negative once a character is no hex digit
  for (size_t i = 0; i < 16; ++i) {
    const int high = HexDigit(text[places[i]]), low = HexDigit(text[places[i] + 1u]);
    // A wrong character gives -1, whose sign bit survives every later OR, so a single test after
    // the loop is enough.
    all |= high | low;
    bytes[kTextOrder[i]] = static_cast<uint8_t>(high << 4 | low);
  }
  return all < 0 ? std::nullopt : std::optional(Guid(bytes));
}

}  // namespace

Guid Guid::New() {
  std::array<uint8_t, 16> bytes;
  if (getentropy(bytes.data(), bytes.size()) != 0) throw InvalidOperation("The system gives no random bytes.");
  // The third group is stored low byte first, so byte 7 has its first digit, which becomes the
  // version, 4.
  bytes[7] = static_cast<uint8_t>((bytes[7] & 0x0F) | 0x40);
  // The top two bits become 10, so the fourth group starts with 8, 9, a or b.
  bytes[8] = static_cast<uint8_t>((bytes[8] & 0x3F) | 0x80);
  return Guid(bytes);
}

std::optional<Guid> Guid::Parse(std::string_view text) {
  text = TrimBlanks(text);
  if (auto id = ParseUsual(text)) return id;
  for (std::string_view pattern : {"xxxxxxxxxxxxxxxxxxxxxxxxxxxxxxxx", "{xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx}",
                                   "(xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx)",
                                   "{0$xxxxxxxx,0$xxxx,0$xxxx,{0$xx,0$xx,0$xx,0$xx,0$xx,0$xx,0$xx,0$xx}}"})
    if (auto id = Match(text, pattern)) return id;
  return std::nullopt;
}

Guid Guid::FromWords(const std::array<uint32_t, 4>& words) {
  std::array<uint8_t, 16> bytes;
  // Byte 5, for example, is bits 8 to 15 of words[1].
  for (size_t i = 0; i < 16; ++i) bytes[i] = static_cast<uint8_t>(words[i / 4] >> (i % 4 * 8));
  return Guid(bytes);
}

std::array<uint32_t, 4> Guid::Words() const {
  std::array<uint32_t, 4> words{};
  for (size_t i = 0; i < 16; ++i) words[i / 4] |= uint32_t{_bytes[i]} << (i % 4 * 8);
  return words;
}

std::string Guid::ToString() const {
  const std::array<char, 36> text = ToCharacters();
  return std::string(text.data(), text.size());
}

std::array<char, 36> Guid::ToCharacters() const {
  std::array<char, 36> text;
  char* out = text.data();
  for (size_t i = 0; i < 16; ++i) {
    if (i == 4 || i == 6 || i == 8 || i == 10) *out++ = '-';
    const uint8_t byte = _bytes[kTextOrder[i]];
    *out++ = "0123456789abcdef"[byte >> 4];
    *out++ = "0123456789abcdef"[byte & 15];
  }
  return text;
}

std::strong_ordering operator<=>(const Guid& a, const Guid& b) {
  // Text order puts each group's most significant byte first; stored order would compare the first
  // group by its lowest byte.
  for (uint8_t at : kTextOrder)
    if (auto order = a._bytes[at] <=> b._bytes[at]; order != 0) return order;
  return std::strong_ordering::equal;
}

}  // namespace engine
