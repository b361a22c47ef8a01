#include "engine/testing/Allocations.h"

#include <array>
#include <atomic>
#include <cstdlib>
#include <new>

namespace {

// Threads count in separate places: a common counter would slow down every program that links this library.
struct alignas(64) Place {
  std::atomic<size_t> allocations = 0;
  std::atomic<size_t> releases = 0;
};
std::array<Place, 64> places;
std::atomic<size_t> threads = 0;

Place& OwnPlace() {
  thread_local Place& place = places[threads++ % places.size()];
  return place;
}

void CountAllocation() {
  OwnPlace().allocations.fetch_add(1, std::memory_order_relaxed);
}

void CountRelease(const volatile void* memory) {
  if (memory) OwnPlace().releases.fetch_add(1, std::memory_order_relaxed);
}

}  // namespace

#ifdef __SANITIZE_ADDRESS__

// The address sanitizer has operators of its own, for arrays and aligned memory, too. To replace only some of them
// would mix two allocators, which it reports as a fault of the program, and hide the program's own mistakes from it.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*onMalloc)(const volatile void*, size_t),
                                                         void (*onFree)(const volatile void*));

static void StartCounting() {
  static const int started =
      __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { CountAllocation(); },
                                                [](const volatile void* memory) { CountRelease(memory); });
  static_cast<void>(started);
}

#else

static void StartCounting() {}

// Not inlined: the compiler would take malloc and delete for a mismatch.
[[gnu::noinline]] void* operator new(size_t size) {
  CountAllocation();
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept {
  CountAllocation();
  return std::malloc(size);
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
  CountRelease(memory);
  std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept {
  CountRelease(memory);
  std::free(memory);
}

#endif

size_t engine::AllocationCount() {
  StartCounting();
  size_t count = 0;
  for (const Place& place : places) count += place.allocations;
  return count;
}

int64_t engine::LiveAllocationCount() {
  auto count = static_cast<int64_t>(AllocationCount());
  for (const Place& place : places) count -= static_cast<int64_t>(place.releases);
  return count;
}
