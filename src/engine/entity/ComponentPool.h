#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/entity/ComponentType.h"

namespace engine {

// The components of one type in one world: memory pages that never move, and an index by entity number.
class ComponentPool {
 public:
  explicit ComponentPool(const ComponentType* type = nullptr) : _type(type) {}
  ComponentPool(const ComponentPool&) = delete;
  ComponentPool& operator=(const ComponentPool&) = delete;

  const ComponentType& Type() const { return *_type; }

  // Called more often than any other function, so it only reads one index entry, which also has the entity's version.
  void* Find(Entity entity) const {
    const uint32_t part = entity.index / kIndexPart;
    if (part >= _partCount) return nullptr;
    const Entry& entry = _parts[part][entity.index % kIndexPart];
    return entry.version == entity.version ? entry.place : nullptr;
  }
  // Returns memory for the entity's component. The caller has to construct the component there.
  void* Take(Entity entity);
  // The caller has to destroy the component, before or after this call, but before the next Take.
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
  std::unique_ptr<Entry*[]> _parts;  // all parts without components are the same empty one
  std::vector<std::unique_ptr<Entry[]>> _ownParts;
  std::vector<std::unique_ptr<std::byte[]>> _pages;
  std::vector<void*> _free;  // the last one is reused first
};

}  // namespace engine
