#include "engine/entity/ComponentPool.h"

#include <algorithm>

namespace engine {

namespace {

constexpr size_t kPageBytes = 16 * 1024;

// Where every tag lies.
alignas(std::max_align_t) std::byte tagPlace[1];

}  // namespace

void* ComponentPool::Take(uint32_t entity) {
  const uint32_t part = entity / kIndexPart;
  if (part >= _index.size()) _index.resize(part + 1);
  if (!_index[part]) _index[part] = std::make_unique<void*[]>(kIndexPart);
  void*& place = _index[part][entity % kIndexPart];
  if (_type.isTag) return place = tagPlace;
  if (_free.empty()) AddPage();
  place = _free.back();
  _free.pop_back();
  return place;
}

void* ComponentPool::Drop(uint32_t entity) {
  return std::exchange(_index[entity / kIndexPart][entity % kIndexPart], nullptr);
}

void ComponentPool::Recycle(void* place) {
  if (!_type.isTag) _free.push_back(place);
}

void ComponentPool::AddPage() {
  constexpr size_t kAlign = alignof(std::max_align_t);
  const size_t size = (_type.size + kAlign - 1) / kAlign * kAlign;
  const size_t count = std::max<size_t>(kPageBytes / size, 4);
  std::byte* page = _pages.emplace_back(std::make_unique_for_overwrite<std::byte[]>(size * count)).get();
  // Backwards, so that neighbours are used one after the other.
  for (size_t i = count; i-- > 0;) _free.push_back(page + i * size);
}

}  // namespace engine
