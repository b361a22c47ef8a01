#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace engine {

// The names and numbers of an enumeration. Numbers are extended to 64 bits with their sign; values without a name are
// allowed.
class EnumInfo {
 public:
  struct Entry {
    std::string_view name;
    int64_t value;
  };

  // Sorted by their numbers as unsigned integers.
  std::span<const Entry> Entries() const { return _entries; }

  // The declared name, otherwise the decimal number.
  std::string Text(int64_t value) const;
  // Accepts an exact name, and a decimal number in range.
  std::optional<int64_t> Parse(std::string_view text) const;

 private:
  friend class TypeBuilderBase;

  size_t _size = 0;  // the size of a value in bytes
  bool _signed = false;
  std::vector<Entry> _entries;
};

template <class E>
std::string EnumText(E value) {
  return TypeOf<E>().Enum()->Text(static_cast<int64_t>(value));
}
template <class E>
std::optional<E> ParseEnum(std::string_view text) {
  std::optional<int64_t> number = TypeOf<E>().Enum()->Parse(text);
  return number ? std::optional(static_cast<E>(*number)) : std::nullopt;
}

}  // namespace engine
