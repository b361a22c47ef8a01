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

// The names and numbers of an enumeration. Numbers are widened to 64 bits with their sign; a number without a name is
// a value like any other.
class EnumInfo {
 public:
  struct Entry {
    std::string_view name;
    int64_t value;
  };

  // Ordered by their numbers read as unsigned.
  std::span<const Entry> Entries() const { return _entries; }

  // The declared name, else the decimal number.
  std::string Text(int64_t value) const;
  // An exact name or a decimal number that fits.
  std::optional<int64_t> Parse(std::string_view text) const;

 private:
  friend class TypeBuilderBase;

  size_t _size = 0;  // bytes of a value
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
