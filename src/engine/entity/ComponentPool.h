#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/entity/ComponentType.h"

namespace engine {

// The components of one type in one world: pages that never move, and an index by entity number.
class ComponentPool {
 public:
  explicit ComponentPool(const ComponentType& type) : _type(type) {}
  ComponentPool(const ComponentPool&) = delete;
  ComponentPool& operator=(const ComponentPool&) = delete;

  const ComponentType& Type() const { return _type; }

  void* Find(uint32_t entity) const {
    const uint32_t part = entity / kIndexPart;
    return part < _index.size() && _index[part] ? _index[part][entity % kIndexPart] : nullptr;
  }
  // Raw memory for the entity's component, which the caller fills.
  void* Take(uint32_t entity);
  // The caller has destroyed the component or does so before the next Take.
  void* Drop(uint32_t entity);
  void Recycle(void* place);

 private:
  static constexpr uint32_t kIndexPart = 64;

  void AddPage();

  const ComponentType& _type;
  std::vector<std::unique_ptr<void*[]>> _index;
  std::vector<std::unique_ptr<std::byte[]>> _pages;
  std::vector<void*> _free;  // the last one is used next
};

}  // namespace engine
