#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A 128-bit identifier. The bytes hold the first three groups of the text little-endian, the rest in text order.
class Guid {
 public:
  constexpr Guid() = default;
  explicit constexpr Guid(const std::array<uint8_t, 16>& bytes) : _bytes(bytes) {}
  // Version 4, from the system's entropy: some ids are credentials.
  static Guid New();
  // Accepts 36 characters, 32 digits, braces, parentheses and the nested-brace form, either case, blanks around.
  static std::optional<Guid> Parse(std::string_view text);
  static Guid FromWords(const std::array<uint32_t, 4>& words);

  bool IsEmpty() const { return *this == Guid(); }
  const std::array<uint8_t, 16>& Bytes() const { return _bytes; }
  std::array<uint32_t, 4> Words() const;  // little-endian
  std::string ToString() const;           // 36 lower-case characters
  std::array<char, 36> ToCharacters() const;

  friend constexpr bool operator==(const Guid&, const Guid&) = default;
  // Groups compared as unsigned numbers: the order of the texts.
  friend std::strong_ordering operator<=>(const Guid& a, const Guid& b);

 private:
  std::array<uint8_t, 16> _bytes{};
};

}  // namespace engine

template <>
struct std::hash<engine::Guid> {
  size_t operator()(const engine::Guid& id) const noexcept {
    auto w = id.Words();
    return w[0] ^ w[1] ^ w[2] ^ w[3];
  }
};
