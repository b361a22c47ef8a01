#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace core {

// Data for a range of account levels. Both bounds are inclusive; an absent bound means no limit. A source file that
// describes a class with such a field has to include LeveledWrapperType.h.
template <class T>
struct LeveledWrapper {
  ENGINE_RECORD(LeveledWrapper)
  std::optional<int32_t> MinLevel;
  std::optional<int32_t> MaxLevel;
  T Data{};
};

namespace LeveledWrapperUtils {

template <class T>
bool IsLevelFit(const LeveledWrapper<T>& leveledWrapper, int32_t level) {
  return level >= leveledWrapper.MinLevel.value_or(level) && level <= leveledWrapper.MaxLevel.value_or(level);
}

// The data of the first entry for that level; null when there is none.
template <class T>
const T* TryGetDataForLevel(const std::vector<LeveledWrapper<T>>& list, int32_t level) {
  for (const LeveledWrapper<T>& entry : list)
    if (IsLevelFit(entry, level)) return &entry.Data;
  return nullptr;
}

}  // namespace LeveledWrapperUtils

}  // namespace core
