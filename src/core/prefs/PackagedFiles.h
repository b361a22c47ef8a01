#pragma once

#include <string_view>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/types/ValueKind.h"

namespace core {

namespace detail {
bool ReadJsonStreamingAsset(std::string_view path, const JsonAbstractionSerializer& serializer,
                            const engine::ValueKind& kind, void* result);
}

// Reads a file of the program's content. False, with an error in the log, when the file is missing or can't be read:
// then `result` has its default value.
template <class T>
bool ReadJsonStreamingAsset(std::string_view path, const JsonAbstractionSerializer& serializer, T& result) {
  result = T();
  if (detail::ReadJsonStreamingAsset(path, serializer, engine::valueKind<T>, &result)) return true;
  result = T();
  return false;
}

}  // namespace core
