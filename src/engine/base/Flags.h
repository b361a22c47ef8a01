#pragma once

#include <type_traits>

// Makes a set of flags of an enumeration. Stands below it, or below the class that it is part of:
//
//   enum class Access : uint8_t { None = 0, Owner = 1, Others = 2 };
//   ENGINE_FLAGS(Access);
//
//   if (HasAny(access, Access::Owner | Access::Others)) access = access & ~Access::Owner;
#define ENGINE_FLAGS(Enum)        \
  constexpr void IsFlags(Enum) {} \
  using engine::flags::operator|; \
  using engine::flags::operator&; \
  using engine::flags::operator~; \
  using engine::flags::HasAny

namespace engine::flags {

template <class T>
concept Flags = std::is_enum_v<T> && requires(T value) {
  IsFlags(value);
};

template <Flags T>
constexpr T operator|(T a, T b) {
  using Number = std::underlying_type_t<T>;
  return static_cast<T>(static_cast<Number>(a) | static_cast<Number>(b));
}
template <Flags T>
constexpr T operator&(T a, T b) {
  using Number = std::underlying_type_t<T>;
  return static_cast<T>(static_cast<Number>(a) & static_cast<Number>(b));
}
template <Flags T>
constexpr T operator~(T a) {
  return static_cast<T>(~static_cast<std::underlying_type_t<T>>(a));
}

// Whether the set has at least one of the flags.
template <Flags T>
constexpr bool HasAny(T set, T flags) {
  return (set & flags) != T();
}

}  // namespace engine::flags
