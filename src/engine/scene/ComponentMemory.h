#pragma once

#include <cstddef>

namespace engine {

// Allocates memory for components. Components of one class are adjacent, which makes it faster to visit many of them.
// Main thread only.
class ComponentMemory {
 public:
  static void* Take(size_t size);
  static void Give(void* memory, size_t size);
};

}  // namespace engine
