#pragma once

#include <cstddef>

namespace engine {

// How often the program has taken memory so far, on all threads. A program that asks gets a counting operator new.
size_t AllocationCount();

}  // namespace engine
