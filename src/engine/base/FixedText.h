#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

namespace engine {

// A short text without allocated memory, for components and messages that are copied as plain bytes. Size is its size
// in memory: 64, 128 or 512 bytes, for texts of up to 61, 125 and 509 bytes.
template <size_t Size>
class FixedText {
 public:
  static_assert(Size == 64 || Size == 128 || Size == 512);
  static constexpr size_t kCapacity = Size - 3;  // two bytes for the length, and a terminating zero

  // False, without changes, for a text that is too long.
  bool TryAssign(std::string_view text) {
    if (text.size() > kCapacity) return false;
    Assign(text);
    return true;
  }
  // Stores the first bytes that fit, even if a character is cut.
  void AssignCut(std::string_view text) { Assign(text.substr(0, kCapacity)); }
  void Clear() { *this = FixedText(); }

  bool IsEmpty() const { return _length == 0; }
  std::string_view View() const { return {_text.data(), _length}; }
  std::string ToString() const { return std::string(View()); }

  friend bool operator==(const FixedText&, const FixedText&) = default;
  friend bool operator==(const FixedText& a, std::string_view b) { return a.View() == b; }

 private:
  // Fills the rest with zeros, so that equal texts have equal bytes. `text` may be a part of this object.
  void Assign(std::string_view text) {
    std::memmove(_text.data(), text.data(), text.size());
    std::fill(_text.begin() + static_cast<ptrdiff_t>(text.size()), _text.end(), '\0');
    _length = static_cast<uint16_t>(text.size());
  }

  uint16_t _length = 0;
  std::array<char, Size - 2> _text{};
};

}  // namespace engine
