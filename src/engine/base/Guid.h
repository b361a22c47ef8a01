#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A 128-bit id. The bytes have the first three groups of the text in little-endian order, the rest in text order.
class Guid {
 public:
  constexpr Guid() = default;
  explicit constexpr Guid(const std::array<uint8_t, 16>& bytes) : _bytes(bytes) {}
  // Makes a random id (version 4) from the system's entropy, because some ids are credentials.
  static Guid New();
  // Accepts 36 characters, 32 digits, braces, parentheses and nested braces, upper or lower case, and blanks around.
  static std::optional<Guid> Parse(std::string_view text);
  static Guid FromWords(const std::array<uint32_t, 4>& words);

  bool IsEmpty() const { return *this == Guid(); }
  const std::array<uint8_t, 16>& Bytes() const { return _bytes; }
  std::array<uint32_t, 4> Words() const;  // little-endian
  std::string ToString() const;           // 36 lower-case characters
  std::array<char, 36> ToCharacters() const;

  friend constexpr bool operator==(const Guid&, const Guid&) = default;
  // Compares the groups as unsigned numbers: this is also the order of the texts.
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
