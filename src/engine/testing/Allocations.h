#pragma once

#include <cstddef>
#include <cstdint>

namespace engine {

// The number of memory allocations so far, on all threads. Programs that use this function get a counting operator new.
size_t AllocationCount();
// The number of allocations that weren't freed. In sanitized programs, counts from the first call of either function.
int64_t LiveAllocationCount();

}  // namespace engine
