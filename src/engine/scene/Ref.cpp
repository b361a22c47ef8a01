/*
 * Keeps a table of slots through which references find their targets, or notice that these are
 * gone.
 */
#include "engine/scene/Ref.h"

#include <stdexcept>
#include <string>

namespace engine {

namespace {

struct Slot {
  RefTarget* target = nullptr;
  uint32_t generation = 1;
};

// Slot 0 stays unused: it stands for "no slot".
std::vector<Slot> slots(1);
std::vector<uint32_t> freeSlots;

}  // namespace

RefTarget::~RefTarget() {
  if (_slot == 0) return;
  slots[_slot].target = nullptr;
  // Older references hold the previous generation, say 1 against 2 now, so Target gives null for
  // them even after the slot got a new target.
  ++slots[_slot].generation;
  freeSlots.push_back(_slot);
}

AnyRef::AnyRef(const RefTarget* target) {
  // Slot 0 and generation 0 remain, which never match the generation 1 of slot 0.
  if (!target) return;
  if (target->_slot == 0) {
    if (freeSlots.empty()) {
      target->_slot = static_cast<uint32_t>(slots.size());
      slots.emplace_back();
    } else {
      target->_slot = freeSlots.back();
      freeSlots.pop_back();
    }
    slots[target->_slot].target = const_cast<RefTarget*>(target);
  }
  _slot = target->_slot;
  _generation = slots[_slot].generation;
}

RefTarget* AnyRef::Target() const {
  const Slot& slot = slots[_slot];
  return slot.generation == _generation ? slot.target : nullptr;
}

// The cast to void* gives the start of the complete object, wherever its RefTarget base lies.
void* detail::PartOf(RefTarget* target, const TypeInfo& type) {
  return target ? target->GetType().Cast(dynamic_cast<void*>(target), type) : nullptr;
}

void detail::ThrowNullReference(const TypeInfo& type) {
  throw std::logic_error("Null reference to " + std::string(type.Name()));
}

}  // namespace engine
