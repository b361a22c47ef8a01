/*
 * Converts reflected values to MessagePack and back, guided by their ValueKind. WriteMsgPackValue
 * and ReadMsgPackValue choose by form and recurse through records, lists, maps and pointers, and
 * both sides must treat each form alike, since the bytes carry no field names. Records are arrays
 * whose positions come from the type's layout. A shared table of roots decides how a pointer tells
 * the type of its object: by a type id, by a place in a union, or not at all. Roots have to be
 * registered before values that use them are written or read.
 */
#include "engine/serial/MsgPackRecord.h"

#include <algorithm>
#include <array>
#include <exception>
#include <string>
#include <unordered_map>

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/types/EnumInfo.h"
#include "engine/types/FieldInfo.h"
#include "engine/types/Integers.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

namespace {

using Form = ValueKind::Form;

const Logger kLog = Logger::Get("MsgPackRecord");

// How pointers to a base type are marked in the message. Without isUnion, a type id precedes the
// record. In a union, the index in `members` is the mark, so the order of the members is part of
// the format: new ones belong at the end.
struct Root {
  bool isUnion = false;
  std::vector<const TypeInfo*> members;  // of a union
};

std::unordered_map<const TypeInfo*, Root>& Roots() {
  // Built on first use, so registration from static initializers works in any order, and never
  // destroyed, so it can still be used while the program ends. There is no lock: registration
  // mustn't overlap with reading or writing on other threads.
  static auto& roots = *new std::unordered_map<const TypeInfo*, Root>();
  return roots;
}

const Root* FindRoot(const TypeInfo& type) {
  auto found = Roots().find(&type);
  // The pointer stays valid when other types are added, since an unordered_map doesn't move its
  // entries. Registering the same type again changes the entry it points to.
  return found == Roots().end() ? nullptr : &found->second;
}

std::string NoLayout(const TypeInfo& type) {
  return std::string(type.Name()) + " is not registered in resolver: MsgPackRecord";
}

void WriteAny(MsgPackWriter& w, const AnyValue& value) {
  using Kind = AnyValue::Kind;
  switch (value.GetKind()) {
    case Kind::Null:
      return w.Nil();
    case Kind::Bool:
      return w.Bool(*value.AsBool());
    case Kind::Int8:
    case Kind::Int16:
    case Kind::Int32:
    case Kind::Int64:
      return w.Int(*value.AsInt64());
    case Kind::UInt8:
    case Kind::UInt16:
    case Kind::UInt32:
    case Kind::UInt64:
      return w.UInt(*value.AsUInt64());
    case Kind::Float:
      return w.F32(static_cast<float>(*value.AsDouble()));
    case Kind::Double:
      return w.F64(*value.AsDouble());
    case Kind::Text:
      return w.Text(*value.AsText());
    case Kind::Time:
      return w.Time(*value.AsTime());
    case Kind::Bytes:
      return w.Bin(*value.AsBytes());
    case Kind::List:
      w.Array(value.AsList()->size());
      for (const AnyValue& element : *value.AsList()) WriteAny(w, element);
      return;
    case Kind::Map:
      w.Map(value.AsMap()->size());
      for (const auto& [key, element] : *value.AsMap()) {
        WriteAny(w, key);
        WriteAny(w, element);
      }
      return;
    case Kind::Guid:
    case Kind::Duration:
    case Kind::Object:
      break;
  }
  // Only the three unsupported kinds get here, and the message needs a name for each. What was
  // written before the exception stays in the writer, unless a union further out cuts it off.
  const AnyValue::Object* object = value.AsObject();
  std::string name = object ? std::string(object->type->Name()) : value.AsGuid() ? "Guid" : "Duration";
  throw NotSupported("Not supported primitive object resolver. type:" + name);
}

// The type of the result follows the code in the message, not the type that was written. An Int32
// of 5 is sent as the single byte 05 and comes back as a UInt8.
AnyValue ReadAny(MsgPackReader& r) {
  const uint8_t code = r.PeekCode();
  switch (r.Peek()) {
    case MsgPackReader::Form::Nil:
      r.TryNil();
      return {};
    case MsgPackReader::Form::Bool:
      return r.Bool();
    case MsgPackReader::Form::UInt:
      if (code == 0xCD) return r.UInt16();
      if (code == 0xCE) return r.UInt32();
      if (code == 0xCF) return r.UInt64();
      // Left are CC and the numbers inside the code itself, which all fit into eight bits.
      return r.UInt8();
    case MsgPackReader::Form::Int:
      if (code == 0xD1) return r.Int16();
      if (code == 0xD2) return r.Int32();
      if (code == 0xD3) return r.Int64();
      return r.Int8();
    case MsgPackReader::Form::F32:
      return r.F32();
    case MsgPackReader::Form::F64:
      return r.F64();
    case MsgPackReader::Form::Text:
      // Peek has ruled out nil, so there is a text.
      return *r.Text();
    case MsgPackReader::Form::Bin: {
      std::span<const uint8_t> bytes = r.Bin();
      return std::vector<uint8_t>(bytes.begin(), bytes.end());
    }
    case MsgPackReader::Form::Time:
      return r.Time();
    case MsgPackReader::Form::Array: {
      uint32_t count = r.Array();
      MsgPackReader::Level level(r);
      AnyValue::List list;
      for (; count > 0; --count) list.push_back(ReadAny(r));
      return list;
    }
    case MsgPackReader::Form::Map: {
      uint32_t count = r.Map();
      MsgPackReader::Level level(r);
      AnyValue::Map map;
      for (; count > 0; --count) {
        // Read in a statement of its own: as two arguments of one call, key and value could be
        // read in either order. Pairs are simply appended, so a key that occurs twice is kept
        // twice, unlike in ReadMap.
        AnyValue key = ReadAny(r);
        map.emplace_back(std::move(key), ReadAny(r));
      }
      return map;
    }
    case MsgPackReader::Form::Other:
      break;
  }
  throw MsgPackError("Invalid primitive bytes.");
}

void WriteRecord(MsgPackWriter& w, const TypeInfo& type, const void* record) {
  // A type with its own form decides everything about its bytes, so the layout isn't consulted.
  if (const MsgPackForm* form = type.MsgPack()) return form->write(w, record);
  if (type.MsgPackCount() < 0) throw NotSupported(NoLayout(type));
  std::span<const FieldInfo> fields = type.Fields();
  w.Array(static_cast<size_t>(type.MsgPackCount()));
  // Each entry is an index into the fields, or negative for a position without a field. Entries 0,
  // -1, 1 write the first field, a nil and the second field, so that later positions don't shift.
  for (int16_t place : type.MsgPackFields()) {
    if (place < 0) {
      w.Nil();
    } else {
      const FieldInfo& field = fields[static_cast<size_t>(place)];
      WriteMsgPackValue(w, *field.kind, field.In(record));
    }
  }
}

void ReadRecord(MsgPackReader& r, const TypeInfo& type, void* record) {
  if (const MsgPackForm* form = type.MsgPack()) return form->read(r, record);
  if (type.MsgPackCount() < 0) throw MsgPackError(NoLayout(type));
  // A record stored in place can't be null. Pointers never get this far with a nil, because
  // ReadNew takes it first.
  if (r.TryNil()) throw MsgPackError("typecode is null, struct not supported");
  // Without positions there is nothing to fill in, but the value must still be consumed to stay in
  // step with the message.
  if (type.MsgPackCount() == 0) return r.Skip();
  MsgPackReader::Level level(r);
  std::span<const FieldInfo> fields = type.Fields();
  std::span<const int16_t> places = type.MsgPackFields();
  const uint32_t count = r.Array();
  for (uint32_t i = 0; i < count; ++i) {
    // The sender's array may have another length than the layout. Surplus positions and gaps are
    // skipped, and fields beyond a shorter array keep the value that they already have.
    const FieldInfo* field = i < places.size() && places[i] >= 0 ? &fields[static_cast<size_t>(places[i])] : nullptr;
    if (!field || field->isDropped) {
      r.Skip();
    } else if (field->HasSetter()) {
      // Fields with a setter aren't written in place: Assign provides the memory to read into.
      // Failures leave as exceptions, so the function has only true to return.
      auto read = [&](void* value) {
        ReadMsgPackValue(r, *field->kind, value);
        return true;
      };
      field->Assign(record, ValueReader(read));
    } else {
      ReadMsgPackValue(r, *field->kind, field->In(record));
    }
  }
}

// Reads a new object of that type into the pointer, or null.
void ReadNew(MsgPackReader& r, const ValueKind& kind, void* pointer, const TypeInfo& type) {
  // Tested before the nil, so a type that can't be created is refused even for a null pointer.
  if (!type.CanCreate()) throw MsgPackError(NoLayout(type));
  if (r.TryNil()) return kind.pointer->set(pointer, nullptr, nullptr);
  // The pointer gets its object before the fields are read. If reading fails, it keeps a partly
  // filled one.
  kind.pointer->set(pointer, type.New(), &type);
  ReadRecord(r, type, kind.pointer->get(pointer).object);
}

void ReadById(MsgPackReader& r, const ValueKind& kind, void* pointer) {
  const TypeInfo* type = TypeRegistry::Shared().FindById(r.UInt16());
  // The id comes from the message and may name any registered type. Only one that derives from the
  // declared type may go into the pointer.
  if (type && type->IsA(kind.type())) ReadNew(r, kind, pointer, *type);
}

void ReadUnion(MsgPackReader& r, const Root& root, const ValueKind& kind, void* pointer) {
  // ReadPointer has already set the pointer to null.
  if (r.TryNil()) return;
  if (r.Array() != 2) throw MsgPackError("Invalid Union data was detected. Type:" + std::string(kind.type().Name()));
  MsgPackReader::Level level(r);
  // Takes an integer of any width, although the writer always uses five bytes.
  const int32_t place = r.Int32();
  const bool isKnown = place >= 0 && static_cast<size_t>(place) < root.members.size();
  const TypeInfo* member = isKnown ? root.members[static_cast<size_t>(place)] : nullptr;
  // A member that isn't known here is stepped over and leaves the pointer null, and the values
  // behind it can still be read.
  member ? ReadNew(r, kind, pointer, *member) : r.Skip();
}

void ReadPointer(MsgPackReader& r, const ValueKind& kind, void* pointer) {
  const Root* root = FindRoot(kind.type());
  // Without a root, the declared type is the only one possible, and the message has no mark for
  // it.
  if (!root) return ReadNew(r, kind, pointer, kind.type());
  // Drops the old object first, since the functions below may return without setting a new one.
  kind.pointer->set(pointer, nullptr, nullptr);
  root->isUnion ? ReadUnion(r, *root, kind, pointer) : ReadById(r, kind, pointer);
}

void ReadList(MsgPackReader& r, const ValueKind& kind, void* list) {
  // Cleared before anything else, so a nil leaves an empty list and old elements never mix with
  // new ones.
  kind.list->clear(list);
  if (r.TryNil()) return;
  uint32_t count = r.Array();
  MsgPackReader::Level level(r);
  auto read = [&](void* element) {
    ReadMsgPackValue(r, *kind.element, element);
    return true;
  };
  for (; count > 0; --count) kind.list->add(list, ValueReader(read));
}

void WriteList(MsgPackWriter& w, const ValueKind& kind, const void* list) {
  size_t count = 0;
  auto* element = static_cast<const std::byte*>(kind.list->data(list, count));
  w.Array(count);
  for (; count > 0; --count, element += kind.element->size) WriteMsgPackValue(w, *kind.element, element);
}

void ReadMap(MsgPackReader& r, const ValueKind& kind, void* map) {
  kind.map->clear(map);
  if (r.TryNil()) return;
  uint32_t count = r.Map();
  MsgPackReader::Level level(r);
  for (; count > 0; --count) {
    auto readKey = [&](void* key) {
      ReadMsgPackValue(r, *kind.key, key);
      return true;
    };
    bool isNew = false;
    // Adding the entry calls readKey, which consumes the key, so the next value in the message is
    // the one that belongs to it.
    void* value = kind.map->add(map, ValueReader(readKey), isNew);
    // Tested before the value is read, so a repeated key can't overwrite the earlier entry.
    if (!isNew) throw MsgPackError("A key occurs twice in a msgpack map.");
    ReadMsgPackValue(r, *kind.element, value);
  }
}

void WriteMap(MsgPackWriter& w, const ValueKind& kind, const void* map) {
  const size_t count = kind.map->count(map);
  w.Map(count);
  for (size_t i = 0; i < count; ++i) {
    const void* key = nullptr;
    const void* value = kind.map->entry(map, i, key);
    WriteMsgPackValue(w, *kind.key, key);
    WriteMsgPackValue(w, *kind.element, value);
  }
}

Guid ReadGuid(MsgPackReader& r) {
  std::optional<std::string_view> text = r.TextBytes();
  // 32 hex digits and four hyphens make 36 characters. The length is tested first, so the
  // positions used below exist.
  if (!text || text->size() != 36) throw MsgPackError("Unexpected length of string.");
  std::optional<Guid> id = Guid::Parse(*text);
  // Refuses other ways of writing a Guid that have the same length.
  if (!id || (*text)[8] != '-' || (*text)[23] != '-') throw MsgPackError("Invalid Guid Pattern.");
  return *id;
}

void ReadInteger(MsgPackReader& r, size_t size, bool isSigned, void* value) {
  // The size picks the width to store, and the reader function of that width throws for a number
  // that doesn't fit instead of cutting it. Signed numbers are stored through the unsigned type of
  // the same size, which keeps their bits.
  switch (size) {
    case 1:
      *static_cast<uint8_t*>(value) = isSigned ? static_cast<uint8_t>(r.Int8()) : r.UInt8();
      return;
    case 2:
      *static_cast<uint16_t*>(value) = isSigned ? static_cast<uint16_t>(r.Int16()) : r.UInt16();
      return;
    case 4:
      *static_cast<uint32_t*>(value) = isSigned ? static_cast<uint32_t>(r.Int32()) : r.UInt32();
      return;
    default:
      *static_cast<uint64_t*>(value) = isSigned ? static_cast<uint64_t>(r.Int64()) : r.UInt64();
  }
}

}  // namespace

void AddMsgPackRoot(const TypeInfo& root) {
  // Types are found by the address of their TypeInfo, so it must stay where it is. An earlier
  // entry for the type, even a union, is replaced.
  Roots().insert_or_assign(&root, Root());
}

void AddMsgPackUnion(const TypeInfo& root, std::vector<const TypeInfo*> members) {
  Roots().insert_or_assign(&root, Root{true, std::move(members)});
}

void WriteMsgPackObject(MsgPackWriter& w, const TypeInfo& declared, const void* object, const TypeInfo& type) {
  const Root* root = FindRoot(declared);
  // Without a root, the reader creates the declared type, so only that part of the object is
  // written. Cast finds its address, which may differ from that of the whole object. The
  // const_cast is there only for the signature of Cast; WriteRecord takes the result as const.
  if (!root) return WriteRecord(w, declared, type.Cast(const_cast<void*>(object), declared));
  if (!root->isUnion) {
    const uint16_t id = TypeRegistry::Shared().IdOf(type);
    if (id == TypeRegistry::kNoId) throw NotSupported(NoLayout(type));
    // The id and the record follow each other as two values with no array around them, as ReadById
    // expects.
    w.UInt(id);
    return WriteRecord(w, type, object);
  }
  const auto member = std::ranges::find(root->members, &type);
  // An object of a type outside the union is written as nil and arrives as null.
  if (member == root->members.end()) return w.Nil();
  // Unions carry objects that others may have added. A bad one is left out, so that the rest of the message still
  // arrives.
  const size_t start = w.Bytes().size();
  try {
    w.Array(2);
    // The second member, for example, is announced by 92 D2 00 00 00 01, and its record follows.
    w.Int32Fixed(static_cast<int32_t>(member - root->members.begin()));
    WriteRecord(w, type, object);
  } catch (const std::exception& exception) {
    kLog.Error(exception, "A {Type} can't be written and is left out", type.Name());
    // The record may have stopped halfway. Its bytes go first, then a nil takes its place, because
    // the header around it has already counted one value here.
    w.CutTo(start);
    w.Nil();
  }
}

// Fills an object that the caller already has. No id or union mark is expected, and a nil is an
// error for types that use the field layout.
void ReadMsgPackObject(MsgPackReader& r, const TypeInfo& type, void* object) {
  ReadRecord(r, type, object);
}

void WriteMsgPackValue(MsgPackWriter& w, const ValueKind& kind, const void* value) {
  switch (kind.form) {
    case Form::Bool:
      return w.Bool(*static_cast<const bool*>(value));
    case Form::Int:
    case Form::Enum:
      // Sign and size come from the kind, so a negative one-byte number is widened correctly
      // before Int picks its form.
      if (kind.isSigned) return w.Int(static_cast<int64_t>(LoadInteger(value, kind.size, true)));
      return w.UInt(LoadInteger(value, kind.size, false));
    case Form::Float:
      return w.F32(*static_cast<const float*>(value));
    case Form::Double:
      return w.F64(*static_cast<const double*>(value));
    case Form::Guid: {
      std::array<char, 36> text = static_cast<const Guid*>(value)->ToCharacters();
      return w.Text(std::string_view(text.data(), text.size()));
    }
    case Form::UtcTime:
      return w.Time(*static_cast<const UtcTime*>(value));
    case Form::LocalTime:
      return w.Time(static_cast<const LocalTime*>(value)->ToUtc());
    case Form::Duration:
      // A duration is a plain integer of ticks, with nothing in the bytes to tell it from other
      // numbers.
      return w.Int(static_cast<const Duration*>(value)->Ticks());
    case Form::Text:
      return w.Text(*static_cast<const std::string*>(value));
    case Form::Bytes:
      return w.Bin(*static_cast<const std::vector<uint8_t>*>(value));
    case Form::Any:
      return WriteAny(w, *static_cast<const AnyValue*>(value));
    case Form::Record:
      return WriteRecord(w, kind.type(), value);
    case Form::Pointer: {
      ValueKind::PointerOps::Target target = kind.pointer->get(value);
      if (target.object) return WriteMsgPackObject(w, kind.type(), target.object, *target.type);
      const Root* root = FindRoot(kind.type());
      // A reader of this kind of root expects an id first and has no test for nil, so null can't
      // be expressed and is refused here.
      if (root && !root->isUnion) throw ArgumentNull(kind.type().Name());
      return w.Nil();
    }
    case Form::Optional: {
      const void* held = kind.optional->get(value);
      // An optional that holds a null pointer can also end up as nil, and then it is read back as
      // empty.
      return held ? WriteMsgPackValue(w, *kind.element, held) : w.Nil();
    }
    case Form::List:
      return WriteList(w, kind, value);
    case Form::Map:
      return WriteMap(w, kind, value);
    case Form::Custom:
      throw NotSupported("this kind of value has no msgpack form");
  }
}

void ReadMsgPackValue(MsgPackReader& r, const ValueKind& kind, void* value) {
  switch (kind.form) {
    case Form::Bool:
      *static_cast<bool*>(value) = r.Bool();
      return;
    case Form::Int:
    case Form::Enum:
      return ReadInteger(r, kind.size, kind.isSigned, value);
    case Form::Float:
      *static_cast<float*>(value) = r.F32();
      return;
    case Form::Double:
      *static_cast<double*>(value) = r.F64();
      return;
    case Form::Guid:
      *static_cast<Guid*>(value) = ReadGuid(r);
      return;
    case Form::UtcTime:
      *static_cast<UtcTime*>(value) = r.Time();
      return;
    // The message holds only the UTC time, so the local time is rebuilt from that and a zero
    // Duration.
    case Form::LocalTime:
      *static_cast<LocalTime*>(value) = LocalTime::From(r.Time(), Duration());
      return;
    case Form::Duration:
      *static_cast<Duration*>(value) = Duration::FromTicks(r.Int64());
      return;
    case Form::Text:
      *static_cast<std::string*>(value) = r.Text().value_or(std::string());
      return;
    case Form::Bytes: {
      // Bin refuses nil, so it is tested first and gives an empty vector.
      std::span<const uint8_t> bytes = r.TryNil() ? std::span<const uint8_t>() : r.Bin();
      static_cast<std::vector<uint8_t>*>(value)->assign(bytes.begin(), bytes.end());
      return;
    }
    case Form::Any:
      *static_cast<AnyValue*>(value) = ReadAny(r);
      return;
    case Form::Record:
      return ReadRecord(r, kind.type(), value);
    case Form::Pointer:
      return ReadPointer(r, kind, value);
    case Form::Optional:
      // The nil must be consumed here, as most kinds of element would refuse it.
      if (r.TryNil()) return kind.optional->reset(value);
      return ReadMsgPackValue(r, *kind.element, kind.optional->emplace(value));
    case Form::List:
      return ReadList(r, kind, value);
    case Form::Map:
      return ReadMap(r, kind, value);
    case Form::Custom:
      throw MsgPackError("this kind of value has no msgpack form");
  }
}

}  // namespace engine
