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

// Converts described values to JSON and back.
//
//   std::string text = ToJson(request, JsonOptions::Meta());
//   auto rows = FromJson<std::vector<ItemTemplate>>(text, JsonOptions::Design());
//   MergeJson(text, preferences, JsonOptions::Plain());
//
// Usable on any thread; no data is stored between calls.

namespace engine {

class JsonNode;

// Reads certain values in a library's own format. Called for every value before the normal reader.
class IJsonValueReader {
 public:
  virtual ~IJsonValueReader() = default;
  // False lets the normal reader handle the value. Throws a JsonError for an invalid value.
  virtual bool Read(const ValueKind& kind, void* value, const JsonNode& node) = 0;
};

// The format of a JSON text, depending on its reader. An object of a registered class always has its type id, as a
// number, and needs it for reading. "Zero" means 0, false, and a value that only consists of these.
struct JsonOptions {
  std::string_view typeMember = "$t";
  bool isTypeFirst = false;  // for reading: the type id has to be the first member
  bool hasNulls = false;     // writes null members, and applies them when reading
  bool hasZeros = false;     // writes zero members of all objects, not only with a type id, and applies them
  bool isIndented = false;   // with two spaces per level, and line feeds
  const TypeRegistry* types = &TypeRegistry::Shared();
  IJsonValueReader* values = nullptr;

  // For requests, responses and saves: leaves out null and zero members. When reading, these keep their initial values.
  static JsonOptions Meta() { return {}; }
  // For design data: like Meta, but with the type id "$type" as the first member.
  static JsonOptions Design() { return {.typeMember = "$type", .isTypeFirst = true}; }
  // For preferences and stored bytes: writes and applies everything, so that a disabled switch stays disabled.
  static JsonOptions Plain() { return {.hasNulls = true, .hasZeros = true}; }

  JsonOptions Indented() const {
    JsonOptions options = *this;
    options.isIndented = true;
    return options;
  }
};

// Thrown for invalid JSON, and for JSON that doesn't fit the type. The path has the place: "rows[3]._size.X".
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
// False, without changes, for an empty text.
bool ValueFromJson(std::string_view text, const ValueKind& kind, void* value, const JsonOptions& options);
// Reads a value of a parsed tree, see JsonTree.h.
void ValueFromJson(const JsonNode& node, const ValueKind& kind, void* value, const JsonOptions& options);

// Writes the value with its actual class.
template <class T>
std::string ToJson(const T& value, const JsonOptions& options) {
  if constexpr (std::is_polymorphic_v<T>) {
    return ObjectToJson(value.GetType(), dynamic_cast<const void*>(&value), options);
  } else {
    return ValueToJson(valueKind<T>, &value, options);
  }
}

// An empty text means no object: use a pointer or an optional as T if that can happen. Skips unknown members; for
// repeated members, the last one is used. Throws a JsonError.
template <class T>
T FromJson(std::string_view text, const JsonOptions& options) {
  T value{};
  ValueFromJson(text, valueKind<T>, &value, options);
  return value;
}
// For a type that is only known at run time. The AnyValue has the object, or null.
AnyValue FromJson(std::string_view text, const TypeInfo& type, const JsonOptions& options);

// Changes an object by the members in the text: nested objects member by member, lists as a whole.
void MergeObject(std::string_view text, const TypeInfo& type, void* object, const JsonOptions& options);
template <class T>
void MergeJson(std::string_view text, T& object, const JsonOptions& options) {
  if constexpr (std::is_polymorphic_v<T>) {
    MergeObject(text, object.GetType(), dynamic_cast<void*>(&object), options);
  } else {
    MergeObject(text, T::StaticType(), &object, options);
  }
}

// Converts a text to bytes: its length as in ByteWriter::VarInt, then the text.
std::vector<uint8_t> ToFramedBytes(std::string_view text);
// Nothing for incomplete bytes.
std::optional<std::string> FromFramedBytes(std::span<const uint8_t> bytes);

}  // namespace engine
