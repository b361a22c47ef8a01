#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct JsonMember;

// A value in a JsonTree, which has to outlive it.
class JsonNode {
 public:
  enum class Kind : uint8_t { Null, Bool, Int, Double, Text, List, Object };

  Kind GetKind() const;
  bool IsNull() const { return GetKind() == Kind::Null; }
  // These functions return nothing for a value of another kind. AsDouble also accepts integers.
  std::optional<bool> AsBool() const;
  std::optional<int64_t> AsInt64() const;
  std::optional<double> AsDouble() const;
  std::optional<std::string_view> AsText() const;
  // In the order of the file; empty for a value of another kind.
  std::vector<JsonNode> Elements() const;
  std::vector<JsonMember> Members() const;
  // The first member with that name.
  std::optional<JsonNode> Find(std::string_view name) const;

 private:
  friend struct JsonAccess;

  std::array<uintptr_t, 2> _place{};
};

struct JsonMember {
  std::string_view name;
  JsonNode value;
};

// A parsed text, for readers with their own rules. Throws a JsonError for an invalid or empty text.
class JsonTree {
 public:
  explicit JsonTree(std::string_view text);
  JsonTree(JsonTree&&) noexcept;
  JsonTree& operator=(JsonTree&&) noexcept;
  ~JsonTree();

  JsonNode Root() const;

 private:
  struct Document;
  std::unique_ptr<Document> _document;
};

}  // namespace engine
