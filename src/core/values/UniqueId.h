#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Guid.h"
#include "engine/types/TypeInfo.h"

namespace core {

// The id of items, templates, accounts and all other records of the meta game. An empty id means none.
struct UniqueId {
  ENGINE_RECORD(UniqueId)
  engine::Guid Value;

  static const UniqueId Empty;

  static UniqueId New() { return {engine::Guid::New()}; }
  // Accepts all usual forms of a GUID.
  static std::optional<UniqueId> Parse(std::string_view text);

  bool IsEmpty() const { return Value.IsEmpty(); }
  std::string ToString() const { return Value.ToString(); }  // 36 lower-case characters

  // The form for components and packets.
  std::array<uint32_t, 4> Words() const { return Value.Words(); }
  static UniqueId FromWords(const std::array<uint32_t, 4>& words) { return {engine::Guid::FromWords(words)}; }

  friend constexpr bool operator==(const UniqueId&, const UniqueId&) = default;
  friend std::strong_ordering operator<=>(const UniqueId& a, const UniqueId& b) { return a.Value <=> b.Value; }
};

inline constexpr UniqueId UniqueId::Empty{};

inline bool IsNullOrEmpty(const std::optional<UniqueId>& id) {
  return !id || id->IsEmpty();
}

}  // namespace core

// Combines the four words by XOR.
template <>
struct std::hash<core::UniqueId> {
  size_t operator()(const core::UniqueId& id) const noexcept { return std::hash<engine::Guid>()(id.Value); }
};
