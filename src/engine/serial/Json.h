#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/types/AnyValue.h"
#include "engine/types/TypeRegistry.h"
#include "engine/types/ValueKind.h"

// Described values as JSON text.
//
//   std::string text = ToJson(request, JsonOptions::Meta());
//   auto rows = FromJson<std::vector<ItemTemplate>>(text, JsonOptions::Design());
//   MergeJson(text, preferences, JsonOptions::Plain());
//
// Any thread; nothing is kept between calls.

namespace engine {

class JsonNode;

// Lets a library read values its own way. Asked for every value before the reader looks at it.
class IJsonValueReader {
 public:
  virtual ~IJsonValueReader() = default;
  // False leaves the value to the reader. Throws a JsonError when the text doesn't fit.
  virtual bool Read(const ValueKind& kind, void* value, const JsonNode& node) = 0;
};

// Who reads the text decides on its form. An object of a registered class carries its type id wherever it stands, as a
// number, and must have it when read; "zero" is 0, false and a value made of such alone.
struct JsonOptions {
  std::string_view typeMember = "$t";
  bool isTypeFirst = false;  // reading: the type id must be the first member
  bool hasNulls = false;     // null members are written and applied
  bool hasZeros = false;     // zero members are written by all objects, not only those with a type id, and applied
  bool isIndented = false;   // two spaces a level, line feeds
  const TypeRegistry* types = &TypeRegistry::Shared();
  IJsonValueReader* values = nullptr;

  // Requests, answers and saves: null and zero members are left out, and leave the constructor's value when read.
  static JsonOptions Meta() { return {}; }
  // Design data: as Meta, but the type id is the first member, "$type".
  static JsonOptions Design() { return {.typeMember = "$type", .isTypeFirst = true}; }
  // Preferences and stored bytes: everything is written and applied, so that a switch turned off stays off.
  static JsonOptions Plain() { return {.hasNulls = true, .hasZeros = true}; }

  JsonOptions Indented() const {
    JsonOptions options = *this;
    options.isIndented = true;
    return options;
  }
};

// The text is no JSON or doesn't fit the type. The path tells where: "rows[3]._size.X".
class JsonError : public std::runtime_error {
 public:
  explicit JsonError(std::string message, std::string path = {})
      : std::runtime_error(path.empty() ? message : message + " (" + path + ")"),
        _message(std::move(message)),
        _path(std::move(path)) {}

  const std::string& Message() const { return _message; }
  const std::string& Path() const { return _path; }

 private:
  std::string _message;
  std::string _path;
};

std::string ValueToJson(const ValueKind& kind, const void* value, const JsonOptions& options);
std::string ObjectToJson(const TypeInfo& type, const void* object, const JsonOptions& options);
// False, and nothing changed, for an empty text.
bool ValueFromJson(std::string_view text, const ValueKind& kind, void* value, const JsonOptions& options);
// A value of a tree that was parsed before, see JsonTree.h.
void ValueFromJson(const JsonNode& node, const ValueKind& kind, void* value, const JsonOptions& options);

// The value by its exact type.
template <class T>
std::string ToJson(const T& value, const JsonOptions& options) {
  if constexpr (std::is_polymorphic_v<T>) {
    return ObjectToJson(value.GetType(), dynamic_cast<const void*>(&value), options);
  } else {
    return ValueToJson(valueKind<T>, &value, options);
  }
}

// An empty text gives no object: ask for a pointer or an optional where that can happen. Unknown members are skipped,
// of repeated ones the last counts. Throws a JsonError.
template <class T>
T FromJson(std::string_view text, const JsonOptions& options) {
  T value{};
  ValueFromJson(text, valueKind<T>, &value, options);
  return value;
}
// For a type known at run time only. An AnyValue holds the object, null without one.
AnyValue FromJson(std::string_view text, const TypeInfo& type, const JsonOptions& options);

// Changes an object by the members that the text has: nested objects member by member, lists as a whole.
void MergeObject(std::string_view text, const TypeInfo& type, void* object, const JsonOptions& options);
template <class T>
void MergeJson(std::string_view text, T& object, const JsonOptions& options) {
  if constexpr (std::is_polymorphic_v<T>) {
    MergeObject(text, object.GetType(), dynamic_cast<void*>(&object), options);
  } else {
    MergeObject(text, T::StaticType(), &object, options);
  }
}

// Makes a B from the members that A has under the same names.
template <class B, class A>
B ConvertByNames(const A& from, const JsonOptions& options) {
  return FromJson<B>(ToJson(from, options), options);
}

// A text as bytes: their number as in ByteWriter::VarInt, then the text.
std::vector<uint8_t> ToFramedBytes(std::string_view text);
// Nothing when the bytes are cut short.
std::optional<std::string> FromFramedBytes(std::span<const uint8_t> bytes);

}  // namespace engine
