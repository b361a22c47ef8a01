/*
 * Formats byte counts as KB or MB with three decimals.
 */
#include "core/utils/MemoryUtils.h"

#include "engine/base/TextFormat.h"

namespace core::MemoryUtils {

std::string GetMemoryInReadableFormat(int64_t sizeInBytes) {
  constexpr int64_t kKilobyte = 1024, kMegabyte = 1024 * kKilobyte;
  const auto size = static_cast<double>(sizeInBytes);
  // Exactly 1,048,576 bytes still give "1024.000 KB"; MB starts above that.
  return sizeInBytes > kMegabyte ? engine::Format("{0:F3} MB", size / kMegabyte)
                                 : engine::Format("{0:F3} KB", size / kKilobyte);
}

}  // namespace core::MemoryUtils
