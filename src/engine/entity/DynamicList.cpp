#include "engine/entity/DynamicList.h"

#include <algorithm>
#include <array>
#include <bit>
#include <mutex>
#include <vector>

namespace engine {

namespace {

// Sizes of blocks that are kept for reuse: 64 bytes to 64 KB, each twice as large as the one before. Larger blocks go
// back to the heap.
constexpr size_t kSmallest = 64;
constexpr size_t kSizes = 11;

struct Store {
  std::mutex mutex;
  std::array<std::vector<void*>, kSizes> used;
};
// Never destroyed: lists in static objects end late.
Store& GetStore() {
  static Store& store = *new Store;
  return store;
}

size_t Round(size_t bytes) {
  return std::bit_ceil(std::max(bytes, kSmallest));
}
size_t PlaceOf(size_t bytes) {
  return static_cast<size_t>(std::countr_zero(bytes / kSmallest));
}

}  // namespace

void* DynamicListBase::TakeBlock(size_t& bytes) {
  bytes = Round(bytes);
  if (const size_t place = PlaceOf(bytes); place < kSizes) {
    Store& store = GetStore();
    std::lock_guard lock(store.mutex);
    if (std::vector<void*>& used = store.used[place]; !used.empty()) {
      void* block = used.back();
      used.pop_back();
      return block;
    }
  }
  return ::operator new(bytes);
}

void DynamicListBase::GiveBlock(void* block, size_t bytes) {
  const size_t place = PlaceOf(Round(bytes));
  if (place >= kSizes) return ::operator delete(block);
  Store& store = GetStore();
  std::lock_guard lock(store.mutex);
  store.used[place].push_back(block);
}

}  // namespace engine
