#pragma once

#include <cstdint>
#include <string>

namespace core::MemoryUtils {

// "12.500 KB", or "3.250 MB" for more than one megabyte.
std::string GetMemoryInReadableFormat(int64_t sizeInBytes);

}  // namespace core::MemoryUtils
