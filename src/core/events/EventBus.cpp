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

}  // namespace

void* detail::TakeEventMemory(size_t size) {
  return EventMemory().allocate(size, alignof(std::max_align_t));
}

void detail::GiveEventMemoryBack(void* memory, size_t size) {
  EventMemory().deallocate(memory, size, alignof(std::max_align_t));
}

std::string UnsubscribeKey::TypeName() const {
  return _type ? engine::SimpleClassName(*_type) : std::string();
}

}  // namespace core
