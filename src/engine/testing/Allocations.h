#pragma once

#include <cstddef>
#include <cstdint>

namespace engine {

// How often the program has taken memory so far, on all threads. A program that asks gets a counting operator new.
size_t AllocationCount();
// How many of them it hasn't given back. Counts from the first call of either function in a sanitized program.
int64_t LiveAllocationCount();

}  // namespace engine
