#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>

namespace engine {

// Functions for integers whose size is only known at run time. In 64 bits, the sign of negative numbers is extended;
// because unsigned numbers may use all bits, `isNegative` is passed separately.

inline uint64_t LoadInteger(const void* value, size_t size, bool isSigned) {
  uint64_t bits = 0;
  std::memcpy(&bits, value, size);
  const size_t unused = 64 - 8 * size;
  return isSigned ? static_cast<uint64_t>(static_cast<int64_t>(bits << unused) >> unused) : bits;
}

// False, without storing anything, when the value is out of range.
inline bool StoreInteger(void* value, size_t size, bool isSigned, uint64_t bits, bool isNegative) {
  const uint64_t stored = LoadInteger(&bits, size, isSigned);
  if (stored != bits || isNegative != (isSigned && static_cast<int64_t>(stored) < 0)) return false;
  std::memcpy(value, &bits, size);
  return true;
}

}  // namespace engine
