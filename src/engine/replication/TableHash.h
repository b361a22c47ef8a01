#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string_view>
#include <type_traits>

namespace engine {

// A 64-bit hash of a table, which is the same on every machine.
class TableHash {
 public:
  void Add(std::string_view text) {
    for (char c : text) AddByte(static_cast<uint8_t>(c));
    AddByte(0);
  }
  template <class T>
  requires(std::is_arithmetic_v<T> || std::is_enum_v<T>) void Add(T value) {
    uint8_t bytes[sizeof(T)];
    std::memcpy(bytes, &value, sizeof(T));
    for (uint8_t byte : bytes) AddByte(byte);
  }
  uint64_t Result() const { return _hash; }

 private:
  void AddByte(uint8_t byte) { _hash = (_hash ^ byte) * 0x100000001B3; }

  uint64_t _hash = 0xCBF29CE484222325;
};

}  // namespace engine
