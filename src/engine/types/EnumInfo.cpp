#include "engine/types/EnumInfo.h"

#include <cstring>

#include "engine/base/Text.h"

namespace engine {

std::string EnumInfo::Text(int64_t value) const {
  for (const Entry& entry : _entries)
    if (entry.value == value) return std::string(entry.name);
  return _signed ? std::to_string(value) : std::to_string(static_cast<uint64_t>(value));
}

std::optional<int64_t> EnumInfo::Parse(std::string_view text) const {
  for (const Entry& entry : _entries)
    if (entry.name == text) return entry.value;
  std::optional<int64_t> number = ParseInt64(text);
  if (!number && !_signed && _size == 8)
    if (std::optional<uint64_t> large = ParseUInt64(text)) number = static_cast<int64_t>(*large);
  int64_t stored = 0;
  return number && Store(&stored, *number) ? number : std::nullopt;
}

int64_t EnumInfo::Load(const void* value) const {
  uint64_t number = 0;
  std::memcpy(&number, value, static_cast<size_t>(_size));
  const int unused = 64 - 8 * _size;
  if (_signed) return static_cast<int64_t>(number << unused) >> unused;
  return static_cast<int64_t>(number);
}

bool EnumInfo::Store(void* value, int64_t number) const {
  uint64_t kept = 0;
  std::memcpy(&kept, &number, static_cast<size_t>(_size));
  if (Load(&kept) != number) return false;
  std::memcpy(value, &number, static_cast<size_t>(_size));
  return true;
}

}  // namespace engine
