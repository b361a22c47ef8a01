#pragma once

// Only for the source files of this library, because the parser's header takes seconds to compile.

#include <bit>
#include <string_view>

#include <simdjson.h>

#include "engine/serial/Json.h"
#include "engine/serial/JsonTree.h"

namespace engine {

// Converts between JsonNode and the parser's element, which consist of the same two words.
struct JsonAccess {
  static JsonNode Node(simdjson::dom::element element) {
    JsonNode node;
    node._place = std::bit_cast<std::array<uintptr_t, 2>>(element);
    return node;
  }
  static simdjson::dom::element Element(const JsonNode& node) {
    return std::bit_cast<simdjson::dom::element>(node._place);
  }
};

// The parser owns the data of the returned element. Skips a byte-order mark.
inline simdjson::dom::element ParseJson(simdjson::dom::parser& parser, std::string_view text) {
  constexpr size_t maxDepth = 512;
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  simdjson::dom::element root;
  simdjson::error_code error = parser.allocate(std::max<size_t>(text.size(), 64), maxDepth);
  if (!error) error = parser.parse(text.data(), text.size()).get(root);
  if (error) throw JsonError(simdjson::error_message(error));
  return root;
}

inline std::string_view TextOf(simdjson::dom::element element) {
  return element.get_string().value_unsafe();
}

}  // namespace engine
