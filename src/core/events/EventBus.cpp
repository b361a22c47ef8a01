#include "core/events/EventBus.h"

#include <cstddef>
#include <memory_resource>

#include "engine/log/ReadableName.h"

namespace core {

namespace {

// Never destroyed: events may live until the very end.
std::pmr::memory_resource& EventMemory() {
  static auto& memory = *new std::pmr::synchronized_pool_resource();
  return memory;
}

constexpr size_t kAlignment = alignof(std::max_align_t);

// Rounds the size up, because the standard library's pools align blocks of other sizes to 8 bytes only.
size_t WholeBlocks(size_t size) {
  return (size + kAlignment - 1) / kAlignment * kAlignment;
}

}  // namespace

void* detail::TakeEventMemory(size_t size) {
  return EventMemory().allocate(WholeBlocks(size), kAlignment);
}

void detail::GiveEventMemoryBack(void* memory, size_t size) {
  EventMemory().deallocate(memory, WholeBlocks(size), kAlignment);
}

std::string UnsubscribeKey::TypeName() const {
  return _type ? engine::SimpleClassName(*_type) : std::string();
}

}  // namespace core
