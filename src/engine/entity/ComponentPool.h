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
  explicit ComponentPool(const ComponentType* type = nullptr) : _type(type) {}
  ComponentPool(const ComponentPool&) = delete;
  ComponentPool& operator=(const ComponentPool&) = delete;

  const ComponentType& Type() const { return *_type; }

  // The most frequent call of all: it reads one entry of the index, which tells the version as well.
  void* Find(Entity entity) const {
    const uint32_t part = entity.index / kIndexPart;
    if (part >= _partCount) return nullptr;
    const Entry& entry = _parts[part][entity.index % kIndexPart];
    return entry.version == entity.version ? entry.place : nullptr;
  }
  // Raw memory for the entity's component, which the caller fills.
  void* Take(Entity entity);
  // The caller has destroyed the component or does so before the next Take.
  void* Drop(Entity entity);
  void Recycle(void* place);

 private:
  static constexpr uint32_t kIndexPart = 64;
  struct Entry {
    void* place;
    uint32_t version;
  };

  Entry& EntryOf(Entity entity);
  void AddPage();

  const ComponentType* _type;
  uint32_t _partCount = 0;
  std::unique_ptr<Entry*[]> _parts;  // those without a component are all the same empty one
  std::vector<std::unique_ptr<Entry[]>> _ownParts;
  std::vector<std::unique_ptr<std::byte[]>> _pages;
  std::vector<void*> _free;  // the last one is used next
};

}  // namespace engine
