#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace core {

// Refers to an object in a pool, such as a playing sound or effect. The version distinguishes it from later objects
// with the same index.
struct Handle {
  int32_t Index = 0;
  int32_t Version = 0;

  static const Handle Null;

  bool IsValid() const { return Index != 0 || Version != 0; }
  std::string ToString() const { return "Index: " + std::to_string(Index) + " Version: " + std::to_string(Version); }

  friend constexpr bool operator==(const Handle&, const Handle&) = default;
};

inline constexpr Handle Handle::Null{};

}  // namespace core

template <>
struct std::hash<core::Handle> {
  size_t operator()(const core::Handle& handle) const noexcept {
    return (static_cast<uint32_t>(handle.Index) * 397) ^ static_cast<uint32_t>(handle.Version);
  }
};
