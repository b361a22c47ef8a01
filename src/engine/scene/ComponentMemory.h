#pragma once

#include <cstddef>

namespace engine {

// Memory for components: those of one class lie side by side, which is what walks over many of them need. Main thread
// only.
class ComponentMemory {
 public:
  static void* Take(size_t size);
  static void Give(void* memory, size_t size);
};

}  // namespace engine
