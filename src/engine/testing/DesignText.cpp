/*
 * Replaces each @ and the letters and digits after it by the decimal id that TypeRegistry computes
 * for that name.
 */
#include "engine/testing/DesignText.h"

#include <cctype>
#include <string_view>

#include "engine/types/TypeRegistry.h"

namespace engine {

std::string WithTypeIds(std::string text) {
  for (size_t at = text.find('@'); at != std::string::npos; at = text.find('@', at)) {
    size_t end = at + 1;
    while (end < text.size() && std::isalnum(static_cast<unsigned char>(text[end]))) ++end;
    const uint16_t id = TypeRegistry::ComputeId(std::string_view(text).substr(at + 1, end - at - 1));
    // The next search starts at the digits just inserted, which contain no @.
    text.replace(at, end - at, std::to_string(id));
  }
  return text;
}

}  // namespace engine
