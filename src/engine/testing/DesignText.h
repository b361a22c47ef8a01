#pragma once

#include <string>

namespace engine {

// Design data with the numbers of types: "@ItemSlot" becomes 59620.
std::string WithTypeIds(std::string text);

}  // namespace engine
