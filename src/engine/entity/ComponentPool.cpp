/*
 * Hands out places for components and keeps the index that Find reads. Take and Drop change the
 * index, while Recycle returns the memory, so a dropped component can still be used until its
 * place is recycled.
 */
#include "engine/entity/ComponentPool.h"

#include <algorithm>
#include <bit>

namespace engine {

namespace {

constexpr size_t kPageBytes = 16 * 1024;

// The address of every tag component: tags have no content.
alignas(std::max_align_t) std::byte tagPlace[1];

}  // namespace

ComponentPool::Entry& ComponentPool::EntryOf(Entity entity) {
  // Shared by all pools and never written: a part is replaced by an own one before its entry is
  // returned.
  static Entry emptyPart[kIndexPart] = {};
  Entry* const empty = emptyPart;
  const uint32_t part = entity.index / kIndexPart;
  if (part >= _partCount) {
    // Grows to a power of two: index 300 is in part 4, so there will be 8 parts. The new ones
    // point to the empty part, which lets Find read them without a null check.
    const uint32_t count = std::bit_ceil(part + 1);
    auto parts = std::make_unique<Entry*[]>(count);
    std::fill(std::copy_n(_parts.get(), _partCount, parts.get()), parts.get() + count, empty);
    _parts = std::move(parts);
    _partCount = count;
  }
  if (_parts[part] == empty) _parts[part] = _ownParts.emplace_back(std::make_unique<Entry[]>(kIndexPart)).get();
  return _parts[part][entity.index % kIndexPart];
}

void* ComponentPool::Take(Entity entity) {
  Entry& entry = EntryOf(entity);
  // Find compares this version, so an older entity with the same index doesn't find the new
  // component.
  entry.version = entity.version;
  if (_type->isTag) return entry.place = tagPlace;
  if (_free.empty()) AddPage();
  entry.place = _free.back();
  _free.pop_back();
  return entry.place;
}

void* ComponentPool::Drop(Entity entity) {
  return std::exchange(EntryOf(entity).place, nullptr);
}

void ComponentPool::Recycle(void* place) {
  if (!_type->isTag) _free.push_back(place);
}

void ComponentPool::AddPage() {
  constexpr size_t kAlign = alignof(std::max_align_t);
  const size_t size = (_type->size + kAlign - 1) / kAlign * kAlign;
  // With an alignment of 16, 24 bytes become 32, and a page holds 512. For 5000 bytes only 3 would
  // fit, so the page grows to hold 4.
  const size_t count = std::max<size_t>(kPageBytes / size, 4);
  std::byte* page = _pages.emplace_back(std::make_unique_for_overwrite<std::byte[]>(size * count)).get();
  // Backwards, because the last free place is used first: neighbours are used one after the other.
  for (size_t i = count; i-- > 0;) _free.push_back(page + i * size);
}

}  // namespace engine
