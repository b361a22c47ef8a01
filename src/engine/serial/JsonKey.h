#pragma once

#include <string>
#include <string_view>

#include "engine/types/ValueKind.h"

namespace engine {

// Convert a value to the text of a map's key, and back. Values with a single text in JSON have the same text. For types
// without such a text, returns an empty optional or false; also false for an invalid text.
std::optional<std::string> ToJsonKey(const ValueKind& kind, const void* value);
bool FromJsonKey(const ValueKind& kind, std::string_view text, void* value);

}  // namespace engine
