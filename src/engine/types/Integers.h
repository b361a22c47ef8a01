#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>

namespace engine {

// Integers of a width known at run time only. In 64 bits a negative number has its sign extended; what is unsigned may
// use them all, so `isNegative` goes beside them.

inline uint64_t LoadInteger(const void* value, size_t size, bool isSigned) {
  uint64_t bits = 0;
  std::memcpy(&bits, value, size);
  const size_t unused = 64 - 8 * size;
  return isSigned ? static_cast<uint64_t>(static_cast<int64_t>(bits << unused) >> unused) : bits;
}

// False, and nothing stored, when it doesn't fit.
inline bool StoreInteger(void* value, size_t size, bool isSigned, uint64_t bits, bool isNegative) {
  const uint64_t stored = LoadInteger(&bits, size, isSigned);
  if (stored != bits || isNegative != (isSigned && static_cast<int64_t>(stored) < 0)) return false;
  std::memcpy(value, &bits, size);
  return true;
}

}  // namespace engine
