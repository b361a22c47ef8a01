/*
 * Reads JSON into described values. The functions at the end parse the text into a tree of
 * elements and start a JsonReader at its root. Value chooses by the kind's form and calls itself
 * again for what lists, maps, optionals and members contain; objects go through Content to Fields,
 * which finds the field of each member, and Member decides whether null or zero is applied. Each
 * level adds a Place on the stack, from which an error gets its path. Values are changed in place
 * while reading, so a JsonError can leave them partly read.
 */
#include <algorithm>
#include <cstring>
#include <string>
#include <utility>

#include "engine/base/Encoding.h"
#include "engine/base/Text.h"
#include "engine/base/TextFormat.h"
#include "engine/serial/Bytes.h"
#include "engine/serial/Json.h"
#include "engine/serial/JsonDocument.h"
#include "engine/serial/JsonKey.h"
#include "engine/types/FieldInfo.h"
#include "engine/types/Integers.h"

namespace engine {

namespace {

using Form = ValueKind::Form;
using Element = simdjson::dom::element;
using ElementType = simdjson::dom::element_type;

// The way from the root to a value, kept on the stack for messages.
struct Place {
  // Null for the root, which adds nothing to the path. Points into the caller's stack frame, so a
  // Place must not outlive the call it is passed to.
  const Place* up = nullptr;
  std::string_view name;  // of a member, else empty
  size_t index = 0;       // of an element

  // Builds the path from the root down: member "rows", element 3 and member "_size" give "rows",
  // then "rows[3]", then "rows[3]._size".
  std::string Path() const {
    std::string path = up ? up->Path() : std::string();
    if (!up) return path;
    if (name.empty()) return path + '[' + std::to_string(index) + ']';
    return path.append(path.empty() ? "" : ".").append(name);
  }
};

// Lives for one read and holds a reference to the caller's options. When merging, existing
// objects, map entries and optional values are read over instead of being replaced.
class JsonReader {
 public:
  JsonReader(const JsonOptions& options, bool isMerging) : _options(options), _isMerging(isMerging) {}

  void Value(const ValueKind& kind, void* value, Element element, const Place& place);
  void Fields(const TypeInfo& type, void* object, Element element, const Place& place);
  // Reads an object declared as that type, or null.
  AnyValue Declared(const TypeInfo& type, Element element, const Place& place) {
    // Null also goes to Any, which returns an empty AnyValue for it.
    return element.is_object() ? Object(TypeOfElement(type, nullptr, element, place), element, place)
                               : Any(element, place);
  }

 private:
  [[noreturn]] static void Fail(const Place& place, std::string message) {
    throw JsonError(std::move(message), place.Path());
  }
  // Has to come before New, so that a type that can't be created gives a JsonError with its path.
  static void CheckCreates(const TypeInfo& type, const Place& place) {
    if (!type.CanCreate()) Fail(place, "can't create a " + std::string(type.Name()));
  }
  template <class T>
  static T Get(Element element, const Place& place);

  bool Member(const FieldInfo& field, void* value, Element element, const Place& place);
  void Null(const ValueKind& kind, void* value);
  void Integer(const ValueKind& kind, void* value, Element element, const Place& place);
  AnyValue Any(Element element, const Place& place);
  AnyValue Object(const TypeInfo& type, Element element, const Place& place);
  void Record(const ValueKind& kind, void* value, Element element, const Place& place);
  void Pointer(const ValueKind& kind, void* value, Element element, const Place& place);
  void List(const ValueKind& kind, void* value, Element element, const Place& place);
  void Map(const ValueKind& kind, void* value, Element element, const Place& place);
  void Content(const TypeInfo& type, void* object, Element element, const Place& place);

  // Tells whether an object declared with this type has to name its type: the declared type is
  // abstract, or it is registered and so has an id.
  bool NeedsId(const TypeInfo& type) const {
    return type.IsAbstract() || _options.types->IdOf(type) != TypeRegistry::kNoId;
  }
  const TypeInfo* TypeById(Element element, const Place& place) const;
  const TypeInfo& TypeOfElement(const TypeInfo& declared, const TypeInfo* present, Element element,
                                const Place& place) const;

  const JsonOptions& _options;
  const bool _isMerging;
};

// Turns the parser's error for a value of another type into a JsonError. A double also accepts
// integers, but an integer doesn't accept 3.0.
template <class T>
T JsonReader::Get(Element element, const Place& place) {
  T value;
  if (simdjson::error_code error = element.get(value)) Fail(place, simdjson::error_message(error));
  return value;
}

// Returns the type that the object names itself, or null when it names none.
const TypeInfo* JsonReader::TypeById(Element element, const Place& place) const {
  auto object = Get<simdjson::dom::object>(element, place);
  Element member;
  // In this mode a type id further back in the object counts as missing.
  if (_options.isTypeFirst) {
    auto first = object.begin();
    if (first == object.end() || first.key() != _options.typeMember) return nullptr;
    member = first.value();
  } else if (object.at_key(_options.typeMember).get(member)) {
    return nullptr;
  }
  std::optional<uint64_t> id;
  // The id may be a number or its text, 12 or "12". An empty text counts as no id, while a
  // negative number or a fraction leaves `id` empty and fails below.
  if (member.is_string()) {
    if (TextOf(member).empty()) return nullptr;
    id = ParseUInt64(TextOf(member));
  } else if (uint64_t number = 0; !member.get(number)) {
    id = number;
  }
  // Must be checked before the cast to 16 bits: 65537 would become 1 and find another type.
  if (!id || *id > 0xFFFF)
    Fail(place, Format("Json object {0} property should be of type ushort!", _options.typeMember));
  const TypeInfo* type = _options.types->FindById(static_cast<uint16_t>(*id));
  if (!type) Fail(place, Format("Can't find type for typeId {0}", *id));
  return type;
}

// Returns the type that the object is to have. `present` is the type of the object that is there already, if any.
const TypeInfo& JsonReader::TypeOfElement(const TypeInfo& declared, const TypeInfo* present, Element element,
                                          const Place& place) const {
  const bool needsId = NeedsId(declared);
  // The type member isn't even looked at here. With isTypeFirst it is, so an object can name a
  // derived class although its declared type has no id.
  if (!needsId && !_options.isTypeFirst) return declared;
  const TypeInfo* type = TypeById(element, place);
  if (!type) {
    if (!needsId) return declared;
    // A merged text may leave out the id: the object that is there keeps its class.
    if (_isMerging && present) return *present;
    Fail(place, Format("{0} property is not found during json object deserialization!", _options.typeMember));
  }
  // The object will be held as the declared type, so an unrelated class must not get through.
  if (!type->IsA(declared)) Fail(place, std::string(type->Name()) + " is no " + std::string(declared.Name()));
  return *type;
}

// Empties containers, pointers and optionals. Numbers, times and records have no null and keep
// their value.
void JsonReader::Null(const ValueKind& kind, void* value) {
  switch (kind.form) {
    case Form::Text:
      static_cast<std::string*>(value)->clear();
      return;
    case Form::Bytes:
      static_cast<std::vector<uint8_t>*>(value)->clear();
      return;
    case Form::Any:
      *static_cast<AnyValue*>(value) = AnyValue();
      return;
    case Form::Pointer:
      return kind.pointer->set(value, nullptr, nullptr);
    case Form::Optional:
      return kind.optional->reset(value);
    case Form::List:
      return kind.list->clear(value);
    case Form::Map:
      return kind.map->clear(value);
    default:
      return;  // this kind has no null: the value stays as it is
  }
}

void JsonReader::Integer(const ValueKind& kind, void* value, Element element, const Place& place) {
  uint64_t bits = 0;
  bool isNegative = false;
  // The unsigned read fails for negative numbers and for values that are no integers; the signed
  // read then accepts the former and throws for the latter. For -5, `bits` is
  // 18446744073709551611, and only isNegative tells StoreInteger that this isn't a large positive
  // number.
  if (element.get(bits)) {
    bits = static_cast<uint64_t>(Get<int64_t>(element, place));
    isNegative = true;
  }
  if (!StoreInteger(value, kind.size, kind.isSigned, bits, isNegative)) Fail(place, "the number is out of range");
}

// There is no declared type here, so the JSON value itself determines what is held. Integers are
// int64_t if they fit and uint64_t above that.
AnyValue JsonReader::Any(Element element, const Place& place) {
  switch (element.type()) {
    case ElementType::NULL_VALUE:
      return {};
    case ElementType::BOOL:
      return Get<bool>(element, place);
    case ElementType::INT64:
      return Get<int64_t>(element, place);
    case ElementType::UINT64:
      return Get<uint64_t>(element, place);
    case ElementType::DOUBLE:
      return Get<double>(element, place);
    case ElementType::STRING:
      return TextOf(element);
    case ElementType::ARRAY: {
      AnyValue::List list;
      List(valueKind<AnyValue::List>, &list, element, place);
      return list;
    }
    case ElementType::OBJECT:
      break;
  }
  // Nothing else tells the class of such an object, so it has to name a type, whatever the options
  // are.
  const TypeInfo* type = TypeById(element, place);
  if (!type) Fail(place, Format("{0} property is not found during json object deserialization!", _options.typeMember));
  return Object(*type, element, place);
}

AnyValue JsonReader::Object(const TypeInfo& type, Element element, const Place& place) {
  CheckCreates(type, place);
  AnyValue held = AnyValue::New(type);
  Content(type, held.AsObject()->object.get(), element, place);
  return held;
}

// Reads an object's text or members, once its type is known.
void JsonReader::Content(const TypeInfo& type, void* object, Element element, const Place& place) {
  // A type with a text form can be read from a string or from an object with members. Without one,
  // a string fails in Fields, because it is no object.
  const TextForm* text = type.Text();
  if (!text || !element.is_string()) return Fields(type, object, element, place);
  if (!text->read(TextOf(element), object)) Fail(place, "the text is no " + std::string(type.Name()));
}

void JsonReader::Record(const ValueKind& kind, void* value, Element element, const Place& place) {
  const TypeInfo& type = kind.type();
  // A record lies directly in its owner, with room for exactly this type, so even a derived class
  // is refused. Passing the type as `present` lets a merged object omit its id.
  if (element.is_object() && &TypeOfElement(type, &type, element, place) != &type)
    Fail(place, "another type than " + std::string(type.Name()));
  Content(type, value, element, place);
}

void JsonReader::Pointer(const ValueKind& kind, void* value, Element element, const Place& place) {
  const TypeInfo& declared = kind.type();
  ValueKind::PointerOps::Target target = kind.pointer->get(value);
  const TypeInfo& type = element.is_object() ? TypeOfElement(declared, target.type, element, place) : declared;
  // An object that the constructor made is filled; a shared constant is replaced.
  const bool isKept = target.type == &type && !kind.pointer->share && (_isMerging || !NeedsId(declared));
  // A new object is needed if none of that type is there or the pointer is shared. Outside a merge
  // it is also needed for a type that requires an id, so that nothing of the old object remains.
  if (!isKept) {
    CheckCreates(type, place);
    kind.pointer->set(value, type.New(), &type);
    // The target has to be fetched again, since it still describes the object from before.
    target = kind.pointer->get(value);
  }
  Content(type, target.object, element, place);
}

void JsonReader::List(const ValueKind& kind, void* value, Element element, const Place& place) {
  // Also done when merging, because lists are replaced as a whole.
  kind.list->clear(value);
  size_t index = 0;
  for (Element inner : Get<simdjson::dom::array>(element, place)) {
    // Refers to variables of this loop, so add has to call it before it returns.
    auto read = [&](void* added) {
      Value(*kind.element, added, inner, {&place, {}, index++});
      return true;
    };
    kind.list->add(value, ValueReader(read));
  }
}

void JsonReader::Map(const ValueKind& kind, void* value, Element element, const Place& place) {
  // A merge keeps the entries whose keys aren't in the text.
  if (!_isMerging) kind.map->clear(value);
  for (auto [name, inner] : Get<simdjson::dom::object>(element, place)) {
    Place at{&place, name};
    auto readKey = [&, text = name](void* key) { return FromJsonKey(*kind.key, text, key); };
    bool isNew = false;
    // The key is read first, and the entry is null if its text was invalid. For a key that is
    // already there, the value is read over the existing one, so isNew isn't needed.
    void* entry = kind.map->add(value, ValueReader(readKey), isNew);
    if (!entry) Fail(at, "this key doesn't fit");
    Value(*kind.element, entry, inner, at);
  }
}

// Reads a member. Returns false when a null or zero member leaves the value that the constructor set.
bool JsonReader::Member(const FieldInfo& field, void* value, Element element, const Place& place) {
  const ValueKind& kind = *field.kind;
  if (element.is_null()) {
    if (!_options.hasNulls) return false;
    Null(kind, value);
    return true;
  }
  // Plain values are read into a buffer first, so that a zero is noticed before the field changes:
  // with 5 from the constructor and 0 in the text, the field stays 5. The buffer has the size of a
  // LocalTime, and a plain kind must not be larger than that.
  if (!_options.hasZeros && kind.form <= ValueKind::kLastPlain) {
    alignas(8) std::byte read[sizeof(LocalTime)]{};
    Value(kind, read, element, place);
    if (IsZero(kind, read)) return false;
    std::memcpy(value, read, kind.size);
    return true;
  }
  // Reads into a fresh, zero object. If the constructor set X = 2 and Y = 3, then {"X": 4} gives X
  // = 4 and Y = 0, while {"X": 0} leaves 2 and 3.
  if (!_options.hasZeros && !_isMerging && kind.form == Form::Record && kind.type().IsZeroByDefault() &&
      !IsZero(kind, value)) {
    // A value that the constructor set is replaced as a whole or not at all.
    const AnyValue fresh = AnyValue::New(kind.type());
    void* read = fresh.AsObject()->object.get();
    Value(kind, read, element, place);
    if (IsZero(kind, read)) return false;
    CopyValue(kind, value, read);
    return true;
  }
  Value(kind, value, element, place);
  return true;
}

void JsonReader::Fields(const TypeInfo& type, void* object, Element element, const Place& place) {
  std::span<const FieldInfo> fields = type.Fields();
  // Members with a setter wait until the others are stored, so that a setter finds those fields
  // filled.
  std::vector<std::pair<const FieldInfo*, Element>> later;
  size_t next = 0;  // members mostly come in the order of the fields
  for (auto [name, inner] : Get<simdjson::dom::object>(element, place)) {
    size_t at = next;
    if (at >= fields.size() || fields[at].name != name)
      at = static_cast<size_t>(std::ranges::find(fields, name, &FieldInfo::name) - fields.begin());
    // Skips unknown members, and the type id unless a field has its name. `next` stays as it is,
    // so the following member is still found without a search.
    if (at == fields.size()) continue;
    // For fields A, B, C and members A, C: after A, `next` is 1, where B doesn't match; the search
    // finds C at 2, and `next` becomes 3.
    next = at + 1;
    if (fields[at].HasSetter()) {
      later.emplace_back(&fields[at], inner);
    } else {
      Member(fields[at], fields[at].In(object), inner, {&place, name});
    }
  }
  // The fields lie in one array, so sorting by address gives their declared order, whatever the
  // order in the text. It has to be stable: for a repeated member, the last one must be assigned
  // last.
  std::ranges::stable_sort(later, {}, &std::pair<const FieldInfo*, Element>::first);
  for (auto [field, inner] : later) {
    // Passes on the result of Member, so Assign learns when a null or zero member gave no value.
    auto read = [&, &field = *field, inner = inner](void* value) {
      return Member(field, value, inner, {&place, field.name});
    };
    field->Assign(object, ValueReader(read));
  }
}

void JsonReader::Value(const ValueKind& kind, void* value, Element element, const Place& place) {
  // Comes before the null check, so that a library's reader can handle null as well.
  if (_options.values) {
    try {
      if (_options.values->Read(kind, value, JsonAccess::Node(element))) return;
    } catch (const JsonError& error) {
      // An error with a path is passed on unchanged; one without gets the path of this value.
      if (!error.Path().empty()) throw;
      Fail(place, error.Message());
    }
  }
  if (element.is_null()) return Null(kind, value);
  switch (kind.form) {
    case Form::Bool:
      *static_cast<bool*>(value) = Get<bool>(element, place);
      return;
    case Form::Float:
    case Form::Double: {
      // Texts stand for numbers that JSON can't write, such as infinity.
      std::optional<double> number =
          element.is_string() ? ParseDouble(TextOf(element)) : std::optional(Get<double>(element, place));
      if (!number) Fail(place, "the text is no number");
      if (kind.form == Form::Float) {
        *static_cast<float*>(value) = static_cast<float>(*number);
      } else {
        *static_cast<double*>(value) = *number;
      }
      return;
    }
    case Form::Int:
    case Form::Enum:
      // Integers and enums may also be strings, which are read like map keys.
      if (!element.is_string()) return Integer(kind, value, element, place);
      [[fallthrough]];
    case Form::Text:
    case Form::Guid:
    case Form::UtcTime:
    case Form::LocalTime:
    case Form::Duration:
      if (!FromJsonKey(kind, Get<std::string_view>(element, place), value)) Fail(place, "the text doesn't fit");
      return;
    case Form::Bytes: {
      // Decoded apart from the target, which keeps its bytes if the text is invalid.
      std::optional<std::vector<uint8_t>> bytes = FromBase64(Get<std::string_view>(element, place));
      if (!bytes) Fail(place, "the text is no Base64");
      *static_cast<std::vector<uint8_t>*>(value) = *std::move(bytes);
      return;
    }
    case Form::Any:
      *static_cast<AnyValue*>(value) = Any(element, place);
      return;
    case Form::Record:
      return Record(kind, value, element, place);
    case Form::Pointer:
      return Pointer(kind, value, element, place);
    case Form::Optional: {
      // Only a merge reads into the held value; otherwise a new one is made, so nothing of the old
      // one remains. Null was handled above.
      void* held = kind.optional->get(value);
      return Value(*kind.element, held && _isMerging ? held : kind.optional->emplace(value), element, place);
    }
    case Form::List:
      return List(kind, value, element, place);
    case Form::Map:
      return Map(kind, value, element, place);
    case Form::Custom:
      Fail(place, "this kind of value isn't read from JSON");
  }
}

bool IsEmpty(std::string_view text) {
  return TrimBlanks(text).empty();
}

}  // namespace

bool ValueFromJson(std::string_view text, const ValueKind& kind, void* value, const JsonOptions& options) {
  if (IsEmpty(text)) return false;
  simdjson::dom::parser parser;
  // The elements point into the parser's data, so the parser has to live until the reader is done.
  JsonReader(options, false).Value(kind, value, ParseJson(parser, text), {});
  return true;
}

// The node's JsonTree has to exist during this call, as nothing is parsed or copied here.
void ValueFromJson(const JsonNode& node, const ValueKind& kind, void* value, const JsonOptions& options) {
  JsonReader(options, false).Value(kind, value, JsonAccess::Element(node), {});
}

AnyValue FromJson(std::string_view text, const TypeInfo& type, const JsonOptions& options) {
  if (IsEmpty(text)) return {};
  simdjson::dom::parser parser;
  return JsonReader(options, false).Declared(type, ParseJson(parser, text), {});
}

void MergeObject(std::string_view text, const TypeInfo& type, void* object, const JsonOptions& options) {
  if (IsEmpty(text)) return;
  simdjson::dom::parser parser;
  // Starts at the members, not at Value: the caller has determined the type, so a type id at the
  // root isn't checked, and a root that is no object fails.
  JsonReader(options, true).Fields(type, object, ParseJson(parser, text), {});
}

// "abc" becomes 03 61 62 63. A length of 300 takes two bytes, AC 02: the low seven bits with the
// high bit set, then 300 >> 7.
std::vector<uint8_t> ToFramedBytes(std::string_view text) {
  ByteWriter w;
  w.VarInt(text.size());
  w.Raw(BytesOf(text));
  return w.Take();
}

std::optional<std::string> FromFramedBytes(std::span<const uint8_t> bytes) {
  ByteReader r(bytes);
  // If the length can't be read, VarInt returns 0 and Raw takes nothing, so one check of Failed
  // covers both steps. Bytes after the text are ignored, and a length of 0 gives an empty text,
  // not nothing.
  std::span<const uint8_t> text = r.Raw(r.VarInt());
  if (r.Failed()) return std::nullopt;
  return std::string(text.begin(), text.end());
}

}  // namespace engine
