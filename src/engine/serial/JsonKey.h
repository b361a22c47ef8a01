#pragma once

#include <string>
#include <string_view>

#include "engine/types/ValueKind.h"

namespace engine {

// The text of a map's key, and of every value that is one text in JSON. Empty optional and false for kinds that have no
// such text, false also for one that can't be read.
std::optional<std::string> ToJsonKey(const ValueKind& kind, const void* value);
bool FromJsonKey(const ValueKind& kind, std::string_view text, void* value);

}  // namespace engine
