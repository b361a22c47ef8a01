#include "engine/scene/ComponentMemory.h"

#include <new>

namespace engine {

namespace {

constexpr size_t kStep = 16;  // sizes are rounded up to this, so that classes of about one size share their blocks
constexpr size_t kLargest = 1024;
constexpr size_t kBlock = 64 * 1024;

struct FreePiece {
  FreePiece* next;
};

struct Pool {
  FreePiece* free = nullptr;
  std::byte* rest = nullptr;  // of the newest block
  size_t restSize = 0;
};

Pool pools[kLargest / kStep + 1];

}  // namespace

#if defined(__SANITIZE_ADDRESS__)  // which finds more in memory of its own

void* ComponentMemory::Take(size_t size) {
  return ::operator new(size);
}
void ComponentMemory::Give(void* memory, size_t) {
  ::operator delete(memory);
}

#else

void* ComponentMemory::Take(size_t size) {
  if (size > kLargest) return ::operator new(size);
  const size_t steps = (size + kStep - 1) / kStep;
  Pool& pool = pools[steps];
  if (pool.free) return std::exchange(pool.free, pool.free->next);
  if (pool.restSize < steps * kStep) {
    pool.rest = static_cast<std::byte*>(::operator new(kBlock));  // never given back: the next scene needs it again
    pool.restSize = kBlock;
  }
  pool.restSize -= steps * kStep;
  return std::exchange(pool.rest, pool.rest + steps * kStep);
}

void ComponentMemory::Give(void* memory, size_t size) {
  if (size > kLargest) return ::operator delete(memory);
  Pool& pool = pools[(size + kStep - 1) / kStep];
  pool.free = new (memory) FreePiece{pool.free};
}

#endif

}  // namespace engine
