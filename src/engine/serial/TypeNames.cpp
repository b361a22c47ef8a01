#include "engine/serial/TypeNames.h"

#include <algorithm>
#include <cctype>

#include "engine/serial/Json.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

std::string WithTypeIds(std::string text, const std::function<bool(std::string_view name)>& isKnown) {
  static constexpr std::string_view kMark = "\"@";
  for (size_t at = text.find(kMark); at != std::string::npos; at = text.find(kMark, at + 1)) {
    const size_t begin = at + kMark.size();
    size_t end = begin;
    while (end < text.size() && std::isalnum(static_cast<unsigned char>(text[end]))) ++end;
    if (end == begin || end == text.size() || text[end] != '"') continue;  // an ordinary text
    const std::string name = text.substr(begin, end - begin);
    if (isKnown && !isKnown(name)) {
      const auto line = 1 + std::count(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(at), '\n');
      throw JsonError("There is no type " + name, "line " + std::to_string(line));
    }
    text.replace(at, end + 1 - at, std::to_string(TypeRegistry::ComputeId(name)));
  }
  return text;
}

}  // namespace engine
