/*
 * Turns reflected values into JSON text by walking their type descriptions. The two functions at
 * the end each make a writer for one call, let it append to a single string, and move that string
 * out. Value picks the form by kind and hands containers to List, Map, Object or Any, which call
 * back for what lies inside them. Open, Next, Name and Close share the depth and the first-element
 * flag, so commas and indentation come out right only if each element is announced by Next or Name
 * before its text is appended.
 */
#include <algorithm>
#include <cmath>
#include <string>

#include "engine/base/Encoding.h"
#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/serial/Json.h"
#include "engine/serial/JsonKey.h"
#include "engine/types/FieldInfo.h"
#include "engine/types/Integers.h"

namespace engine {

namespace {

using Form = ValueKind::Form;

class JsonWriter {
 public:
  explicit JsonWriter(const JsonOptions& options) : _options(options) {}

  void Value(const ValueKind& kind, const void* value);
  void Object(const TypeInfo& type, const void* object);

  // Moves the text out, so call it once, when the writer is done.
  std::string Take() { return std::move(_text); }

 private:
  void Text(std::string_view text);
  template <class N>
  void Real(N number);
  void Any(const AnyValue& value);
  void List(const ValueKind& kind, const void* list);
  void Map(const ValueKind& kind, const void* map);
  bool IsLeftOut(const FieldInfo& field, const void* value, bool hasTypeId) const;

  void Open(char bracket);
  void Next();
  void Name(std::string_view name);
  void Close(char bracket);

  // Held by reference: the options must outlive the writer.
  const JsonOptions& _options;
  std::string _text;
  int _depth = 0;
  // True only between an opening bracket and the first element behind it. Close sets it to false,
  // because the container just closed is itself an element of the one around it.
  bool _isFirst = true;
};

// Only pointers, optionals and AnyValues can be null here; every other form counts as present,
// even when it is empty or zero.
bool IsNull(const ValueKind& kind, const void* value) {
  switch (kind.form) {
    case Form::Pointer:
      return !kind.pointer->get(value).object;
    case Form::Optional:
      return !kind.optional->get(value);
    case Form::Any:
      return static_cast<const AnyValue*>(value)->IsNull();
    default:
      return false;
  }
}

void JsonWriter::Open(char bracket) {
  constexpr int maxDepth = 512;
  // Containers nest 512 deep at most. Objects that point to each other in a circle end here
  // instead of exhausting the stack.
  if (++_depth > maxDepth) throw InvalidOperation("objects lie too deep for JSON: is there a cycle?");
  _text += bracket;
  _isFirst = true;
}

void JsonWriter::Next() {
  if (!_isFirst) _text += ',';
  _isFirst = false;
  if (_options.isIndented) _text.append(1, '\n').append(static_cast<size_t>(2 * _depth), ' ');
}

void JsonWriter::Name(std::string_view name) {
  Next();
  Text(name);
  _text += _options.isIndented ? ": " : ":";
}

void JsonWriter::Close(char bracket) {
  --_depth;
  // An empty container still has the flag set and gets no line break, so it stays on one line as
  // {} or [].
  if (_options.isIndented && !_isFirst) _text.append(1, '\n').append(static_cast<size_t>(2 * _depth), ' ');
  _text += bracket;
  _isFirst = false;
}

void JsonWriter::Text(std::string_view text) {
  _text += '"';
  while (!text.empty()) {
    // Bytes from 0x80 up fail this test whether char is signed (they are negative) or unsigned
    // (they exceed 0x7F), so multi-byte characters always take the decoding path below.
    auto isPlain = [](char c) { return c >= ' ' && c != '"' && c != '\\' && c < 0x7F; };
    auto end = std::ranges::find_if_not(text, isPlain);
    _text.append(text.begin(), end);
    text.remove_prefix(static_cast<size_t>(end - text.begin()));
    // The plain run may have reached the end, and then there is no character left to decode.
    if (text.empty()) break;
    const char32_t character = TakeCharacter(text);
    switch (character) {
      case '"':
        _text += "\\\"";
        break;
      case '\\':
        _text += "\\\\";
        break;
      case '\n':
        _text += "\\n";
        break;
      case '\r':
        _text += "\\r";
        break;
      case '\t':
        _text += "\\t";
        break;
      default:
        if (character >= ' ') {
          AppendCharacter(_text, character);
        } else {
          _text += "\\u00";
          _text += "01"[character >> 4];
          _text += "0123456789abcdef"[character & 15];
        }
    }
  }
  _text += '"';
}

// Appends a number. A whole one keeps a decimal place, so that it is read as a float again.
template <class N>
void JsonWriter::Real(N number) {
  // JSON has no infinities or NaN, so these are written as strings.
  if (!std::isfinite(number)) _text += '"';
  const size_t start = _text.size();
  AppendNumber(_text, number);
  if (!std::isfinite(number)) {
    _text += '"';
  } else if (_text.find_first_of(".eE", start) == std::string::npos) {
    _text += ".0";
  }
}

void JsonWriter::Any(const AnyValue& value) {
  using Kind = AnyValue::Kind;
  switch (value.GetKind()) {
    case Kind::Null:
      _text += "null";
      return;
    case Kind::Bool:
      _text += *value.AsBool() ? "true" : "false";
      return;
    case Kind::Int8:
    case Kind::Int16:
    case Kind::Int32:
    case Kind::Int64:
      _text += std::to_string(*value.AsInt64());
      return;
    case Kind::UInt8:
    case Kind::UInt16:
    case Kind::UInt32:
    case Kind::UInt64:
      _text += std::to_string(*value.AsUInt64());
      return;
    case Kind::Float:
      // Narrowed again so that the digits are chosen for a float. As a double, 0.1f could show the
      // extra digits of its widened value.
      return Real(static_cast<float>(*value.AsDouble()));
    case Kind::Double:
      return Real(*value.AsDouble());
    case Kind::Text:
      return Text(*value.AsText());
    case Kind::Guid:
      return Text(value.AsGuid()->ToString());
    case Kind::Time:
      return Text(value.AsTime()->ToString());
    case Kind::Duration:
      return Text(value.AsDuration()->ToString());
    case Kind::Bytes:
      return Text(ToBase64(*value.AsBytes()));
    case Kind::List:
      return List(valueKind<AnyValue::List>, value.AsList());
    case Kind::Map:
      Open('{');
      for (const auto& [key, element] : *value.AsMap()) {
        // JSON names are strings: text keys are used as they are and integers as their decimal
        // digits. Any other key makes the whole call throw.
        if (const std::string* text = key.AsText()) {
          Name(*text);
        } else {
          std::optional<int64_t> number = key.AsInt64();
          if (!number) throw NotSupported("a key that is neither text nor integer");
          Name(std::to_string(*number));
        }
        Any(element);
      }
      return Close('}');
    case Kind::Object:
      return Object(*value.AsObject()->type, value.AsObject()->object.get());
  }
}

void JsonWriter::List(const ValueKind& kind, const void* list) {
  size_t count = 0;
  // The elements lie side by side, so the loop steps by the size of the element kind.
  auto* element = static_cast<const std::byte*>(kind.list->data(list, count));
  Open('[');
  for (; count > 0; --count, element += kind.element->size) {
    Next();
    Value(*kind.element, element);
  }
  Close(']');
}

void JsonWriter::Map(const ValueKind& kind, const void* map) {
  Open('{');
  for (size_t i = 0; i < kind.map->count(map); ++i) {
    const void* key = nullptr;
    const void* value = kind.map->entry(map, i, key);
    // Gives nothing for kinds of key that have no text form.
    std::optional<std::string> name = ToJsonKey(*kind.key, key);
    if (!name) throw NotSupported("a map with such keys in JSON");
    Name(*name);
    Value(*kind.element, value);
  }
  Close('}');
}

// Decides in a fixed order: unwritten fields are always left out, nulls depend on hasNulls alone,
// and zeros are dropped only from objects without a type id. With both options off, an object that
// has an id still shows a count of 0 but not a null pointer.
bool JsonWriter::IsLeftOut(const FieldInfo& field, const void* value, bool hasTypeId) const {
  if (!field.isWritten) return true;
  if (!_options.hasNulls && IsNull(*field.kind, value)) return true;
  return !_options.hasZeros && !hasTypeId && IsZero(*field.kind, value);
}

void JsonWriter::Object(const TypeInfo& type, const void* object) {
  // Types with a text form become a plain string, with neither braces nor a type id.
  if (const TextForm* form = type.Text()) return Text(form->write(object));
  const uint16_t id = _options.types->IdOf(type);
  const bool hasTypeId = id != TypeRegistry::kNoId;
  Open('{');
  // The id goes in before any field, so a reader that goes from front to back knows the type
  // first.
  if (hasTypeId) {
    Name(_options.typeMember);
    _text += std::to_string(id);
  }
  for (const FieldInfo& field : type.Fields()) {
    const void* value = field.In(object);
    if (IsLeftOut(field, value, hasTypeId)) continue;
    Name(field.name);
    Value(*field.kind, value);
  }
  Close('}');
}

void JsonWriter::Value(const ValueKind& kind, const void* value) {
  // Must come before the switch: the Pointer and Optional cases use their target without testing
  // it again.
  if (IsNull(kind, value)) {
    _text += "null";
    return;
  }
  switch (kind.form) {
    case Form::Bool:
      _text += *static_cast<const bool*>(value) ? "true" : "false";
      return;
    case Form::Int:
    case Form::Enum:
      // The key text is appended without quotes here, whereas the Guid and time kinds below pass
      // theirs through Text, which quotes and escapes it.
      _text += *ToJsonKey(kind, value);
      return;
    case Form::Float:
      return Real(*static_cast<const float*>(value));
    case Form::Double:
      return Real(*static_cast<const double*>(value));
    case Form::Text:
      return Text(*static_cast<const std::string*>(value));
    case Form::Guid:
    case Form::UtcTime:
    case Form::LocalTime:
    case Form::Duration:
      return Text(*ToJsonKey(kind, value));
    case Form::Bytes:
      return Text(ToBase64(*static_cast<const std::vector<uint8_t>*>(value)));
    case Form::Any:
      return Any(*static_cast<const AnyValue*>(value));
    case Form::Record:
      return Object(kind.type(), value);
    case Form::Pointer: {
      ValueKind::PointerOps::Target target = kind.pointer->get(value);
      // Uses the type of the object itself, not the declared one, so fields of a derived type are
      // written too.
      return Object(*target.type, target.object);
    }
    case Form::Optional:
      // An optional leaves no trace in the text: its content is written as if it stood alone.
      return Value(*kind.element, kind.optional->get(value));
    case Form::List:
      return List(kind, value);
    case Form::Map:
      return Map(kind, value);
    case Form::Custom:
      throw NotSupported("this kind of value in JSON");
  }
}

}  // namespace

std::string ValueToJson(const ValueKind& kind, const void* value, const JsonOptions& options) {
  JsonWriter writer(options);
  writer.Value(kind, value);
  return writer.Take();
}

std::string ObjectToJson(const TypeInfo& type, const void* object, const JsonOptions& options) {
  JsonWriter writer(options);
  writer.Object(type, object);
  return writer.Take();
}

}  // namespace engine
