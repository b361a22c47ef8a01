#pragma once

#include <cstddef>

namespace core::ListUtils {

template <class List>
bool InBounds(const List& list, ptrdiff_t index) {
  return index >= 0 && static_cast<size_t>(index) < list.size();
}

// Works for lists and maps, and for pointers and optionals that contain one.
template <class T>
bool IsNullOrEmpty(const T& list) {
  if constexpr (requires { list.empty(); }) {
    return list.empty();
  } else if constexpr (requires { list.IsEmpty(); }) {
    return list.IsEmpty();
  } else {
    return !list || IsNullOrEmpty(*list);
  }
}

}  // namespace core::ListUtils
