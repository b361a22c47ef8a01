/*
 * Gives access to a parsed text without exposing the parser's types. A JsonTree owns the parser
 * and the root element; its nodes are small handles that are turned back into parser elements for
 * each question. Nodes, and the texts and names taken from them, point into the parser's data and
 * are valid as long as the tree's document.
 */
#include "engine/serial/JsonTree.h"

#include "engine/serial/JsonDocument.h"

namespace engine {

namespace {

template <class T>
std::optional<T> Get(const JsonNode& node) {
  T value;
  if (JsonAccess::Element(node).get(value)) return std::nullopt;
  return value;
}

}  // namespace

JsonNode::Kind JsonNode::GetKind() const {
  using simdjson::dom::element_type;
  switch (JsonAccess::Element(*this).type()) {
    case element_type::ARRAY:
      return Kind::List;
    case element_type::OBJECT:
      return Kind::Object;
    case element_type::INT64:
    // Numbers above the range of int64_t are also Int, although AsInt64 returns nothing for them.
    case element_type::UINT64:
      return Kind::Int;
    case element_type::DOUBLE:
      return Kind::Double;
    case element_type::STRING:
      return Kind::Text;
    case element_type::BOOL:
      return Kind::Bool;
    case element_type::NULL_VALUE:
      break;
  }
  return Kind::Null;
}

std::optional<bool> JsonNode::AsBool() const {
  return Get<bool>(*this);
}
std::optional<int64_t> JsonNode::AsInt64() const {
  return Get<int64_t>(*this);
}
std::optional<double> JsonNode::AsDouble() const {
  return Get<double>(*this);
}
std::optional<std::string_view> JsonNode::AsText() const {
  return Get<std::string_view>(*this);
}

std::vector<JsonNode> JsonNode::Elements() const {
  std::vector<JsonNode> elements;
  if (auto array = Get<simdjson::dom::array>(*this))
    for (simdjson::dom::element element : *array) elements.push_back(JsonAccess::Node(element));
  return elements;
}

std::vector<JsonMember> JsonNode::Members() const {
  std::vector<JsonMember> members;
  if (auto object = Get<simdjson::dom::object>(*this))
    for (auto [name, element] : *object) members.push_back({name, JsonAccess::Node(element)});
  return members;
}

std::optional<JsonNode> JsonNode::Find(std::string_view name) const {
  simdjson::dom::element found;
  // The kind is tested first, so that the search only runs on an object.
  if (GetKind() != Kind::Object || JsonAccess::Element(*this).at_key(name).get(found)) return std::nullopt;
  return JsonAccess::Node(found);
}

// On the heap, so that moving a JsonTree leaves the parser and its data in place and existing
// nodes stay valid.
struct JsonTree::Document {
  simdjson::dom::parser parser;
  simdjson::dom::element root;
};

JsonTree::JsonTree(std::string_view text) : _document(std::make_unique<Document>()) {
  _document->root = ParseJson(_document->parser, text);
}
// Defaulted here because unique_ptr needs the complete Document to delete it.
JsonTree::JsonTree(JsonTree&&) noexcept = default;
JsonTree& JsonTree::operator=(JsonTree&&) noexcept = default;
JsonTree::~JsonTree() = default;

// Must not be called on a tree that was moved from, since its document is null.
JsonNode JsonTree::Root() const {
  return JsonAccess::Node(_document->root);
}

}  // namespace engine
