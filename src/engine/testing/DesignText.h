#pragma once

#include <string>

namespace engine {

// Replaces the names of types in design data by their ids: "@ItemSlot" becomes 59620.
std::string WithTypeIds(std::string text);

}  // namespace engine
