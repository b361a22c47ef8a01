/*
 * Turns each @Name in design data into the decimal id that TypeRegistry computes from the name,
 * together with the quotation marks around it.
 */
#include "engine/serial/TypeNames.h"

#include <algorithm>
#include <cctype>

#include "engine/serial/Json.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

static bool IsInName(char c) {
  return c == '_' || std::isalnum(static_cast<unsigned char>(c));
}

std::string WithTypeIds(std::string text, const std::function<bool(std::string_view name)>& isKnown) {
  for (size_t at = text.find('@'); at != std::string::npos; at = text.find('@', at + 1)) {
    size_t end = at + 1;
    while (end < text.size() && IsInName(text[end])) ++end;
    const std::string name = text.substr(at + 1, end - at - 1);
    const bool isQuoted = at > 0 && text[at - 1] == '"';
    // Quoted text counts as a name only if the name runs up to the closing mark: "@a b" stays as
    // it is.
    if (name.empty() || (isQuoted && (end == text.size() || text[end] != '"'))) continue;  // an ordinary text
    if (isKnown && !isKnown(name)) {
      // Earlier replacements removed no line breaks, so the count still fits the original text.
      const auto line = 1 + std::count(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(at), '\n');
      throw JsonError("There is no type " + name, "line " + std::to_string(line));
    }
    const size_t begin = isQuoted ? at - 1 : at;
    text.replace(begin, end + (isQuoted ? 1 : 0) - begin, std::to_string(TypeRegistry::ComputeId(name)));
    at = begin;
  }
  return text;
}

}  // namespace engine
