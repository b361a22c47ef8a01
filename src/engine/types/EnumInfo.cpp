/*
 * Converts the values of an enumeration to texts and back. Both directions search the entries one
 * by one and fall back to a decimal number.
 */
#include "engine/types/EnumInfo.h"

#include "engine/base/Text.h"
#include "engine/types/Integers.h"

namespace engine {

std::string EnumInfo::Text(int64_t value) const {
  for (const Entry& entry : _entries)
    if (entry.value == value) return std::string(entry.name);
  // An unsigned value from 2^63 up is negative as int64_t, so it is cast back before it is
  // written.
  return _signed ? std::to_string(value) : std::to_string(static_cast<uint64_t>(value));
}

std::optional<int64_t> EnumInfo::Parse(std::string_view text) const {
  for (const Entry& entry : _entries)
    if (entry.name == text) return entry.value;
  std::optional<int64_t> number = ParseInt64(text);
  if (!number && !_signed)
    if (std::optional<uint64_t> large = ParseUInt64(text)) number = static_cast<int64_t>(*large);
  if (!number) return std::nullopt;
  uint64_t stored = 0;
  // The bits of -1 and 2^64-1 are the same, so the minus sign has to tell them apart. "-0" counts
  // as zero.
  const bool isNegative = text.find('-') != std::string_view::npos && *number != 0;
  // Storing serves only as the range check: for one unsigned byte, 300 is cut to 44, differs, and
  // is refused.
  return StoreInteger(&stored, _size, _signed, static_cast<uint64_t>(*number), isNegative) ? number : std::nullopt;
}

}  // namespace engine
