/*
 * Describes a type when it is first asked about and answers from the stored result. Fill runs the
 * Describe function on a builder, then lays out the MessagePack array, then examines a new object;
 * the later steps need the complete list of fields. The finished TypeData is published through an
 * atomic pointer and not changed here afterwards. Methods and convertible classes are found in the
 * type's own lists, which include the inherited ones, while marks are searched from class to
 * class.
 */
#include "engine/types/TypeInfo.h"

#include <algorithm>
#include <mutex>
#include <string>

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeData.h"

namespace engine {

namespace {

// Gives every field with a MessagePack key its place in the array.
void LayOut(const TypeInfo& type, TypeData& data) {
  // AddBase puts the inherited fields first, so skipping this number leaves the class's own.
  const size_t inherited = data.base ? data.base->Fields().size() : 0;
  const bool hasOwnKey = std::any_of(data.fields.begin() + static_cast<ptrdiff_t>(inherited), data.fields.end(),
                                     [](const FieldInfo& field) { return field.key >= 0; });
  // The count stays at -1 and the type gets no array, even when its base has one.
  if (!hasOwnKey && data.msgPackCount < 0) return;
  // The highest key sets the length unless Layout asked for more. Two fields with the keys 0 and 3
  // give four places: 0, -1, -1, 1, where -1 marks a gap and the others are indexes into the
  // fields.
  for (const FieldInfo& field : data.fields) data.msgPackCount = std::max(data.msgPackCount, field.key + 1);
  data.msgPackFields.assign(static_cast<size_t>(std::max(data.msgPackCount, 0)), -1);
  for (size_t i = 0; i < data.fields.size(); ++i) {
    int16_t key = data.fields[i].key;
    if (key < 0) continue;
    int16_t& place = data.msgPackFields[static_cast<size_t>(key)];
    // Inherited fields are included, so a key that the base already uses is refused, too.
    if (place >= 0) throw Argument("two fields with one key in " + std::string(type.Name()));
    place = static_cast<int16_t>(i);
  }
}

// Returns whether all fields of a new object are zero. Makes one to see, which is harmless for plain data only.
bool IsZeroWhenNew(const TypeData& data) {
  // False therefore doesn't prove that a field differs from zero; the type may just not have been
  // tried.
  if (data.isPolymorphic || !data.create) return false;
  std::unique_ptr<void, void (*)(void*)> object(data.create(), data.destroy);
  // A record without fields counts as zero.
  return std::ranges::all_of(data.fields, [&](const FieldInfo& f) { return IsZero(*f.kind, f.In(object.get())); });
}

const TypeData::Mark* FindMark(const TypeData& data, std::string_view name) {
  for (const TypeData::Mark& mark : data.marks)
    if (mark.name == name) return &mark;
  return nullptr;
}

}  // namespace

const TypeData& TypeInfo::Fill() const {
  static std::recursive_mutex mutex;  // recursive: describing a class describes its base
  std::scoped_lock lock(mutex);
  // Another thread may have finished the description while this one waited for the lock. A relaxed
  // load is enough, because the store happens under the same mutex.
  if (const TypeData* data = _data.load(std::memory_order_relaxed)) return *data;
  // If the description throws, this pointer frees the partial data and _data stays null, so a
  // later call starts again.
  auto data = std::make_unique<TypeData>();
  // With itself as the first part, a type can be cast to its own class, and AddBase passes the
  // entry on to derived types.
  data->parts.push_back({this, 0});
  if (_describe) {
    TypeBuilderBase builder(*this, *data);
    _describe(&builder);
    // Only a call to the builder tells how to make an object of the class.
    if (!data->isDescribed && !_isAbstract)
      throw InvalidOperation("call t.Nothing() in Describe of " + std::string(_name));
    LayOut(*this, *data);
    data->isZeroByDefault = IsZeroWhenNew(*data);
  }
  // Kept for ever: descriptions are asked until the very end of the process.
  _data.store(data.get(), std::memory_order_release);
  return *data.release();
}

std::string_view TypeInfo::TypeIdText() const {
  return Data().typeIdText;
}
const TypeInfo* TypeInfo::Base() const {
  return Data().base;
}
std::span<const TypeInfo* const> TypeInfo::Interfaces() const {
  return Data().interfaces;
}
bool TypeInfo::IsZeroByDefault() const {
  return Data().isZeroByDefault;
}
bool TypeInfo::CanCreate() const {
  return Data().create;
}
std::span<const FieldInfo> TypeInfo::Fields() const {
  return Data().fields;
}
const EnumInfo* TypeInfo::Enum() const {
  return Data().enumeration.get();
}
const TextForm* TypeInfo::Text() const {
  return Data().text;
}
const MsgPackForm* TypeInfo::MsgPack() const {
  return Data().msgPack;
}
int TypeInfo::MsgPackCount() const {
  return Data().msgPackCount;
}
std::span<const int16_t> TypeInfo::MsgPackFields() const {
  return Data().msgPackFields;
}

bool TypeInfo::IsA(const TypeInfo& other) const {
  // This answer needs no description, so it doesn't cause one to be made.
  if (this == &other) return true;
  for (const TypeData::Part& part : Data().parts)
    if (part.type == &other) return true;
  return false;
}

// The object has to be the start of an object of exactly this type, because the offsets are
// counted from there. A part at 16 gives the address 16 bytes further on; an unrelated type gives
// null.
void* TypeInfo::Cast(void* object, const TypeInfo& to) const {
  for (const TypeData::Part& part : Data().parts)
    if (part.type == &to) return static_cast<std::byte*>(object) + part.offset;
  return nullptr;
}

void* TypeInfo::New() const {
  // The builder sets the function only for classes that aren't abstract and have a default
  // constructor.
  if (!CanCreate()) throw InvalidOperation("can't create a " + std::string(_name));
  return Data().create();
}

// Only for objects made by New of the same type: the stored function deletes them as that class,
// and it is null when the type can't be created.
void TypeInfo::Delete(void* object) const {
  Data().destroy(object);
}

const MethodInfo* TypeInfo::FindMethod(std::string_view name) const {
  // Own methods stand before inherited ones, so the first match is the one that hides the others.
  for (const MethodInfo& method : Data().methods)
    if (method.name == name) return &method;
  return nullptr;
}

bool TypeInfo::HasOwnMark(std::string_view mark) const {
  return FindMark(Data(), mark);
}

bool TypeInfo::HasMark(std::string_view mark) const {
  for (const TypeInfo* type = this; type; type = type->Base())
    if (type->HasOwnMark(mark)) return true;
  return false;
}

std::span<const TypeInfo* const> TypeInfo::MarkTypes(std::string_view mark) const {
  // The nearest class with the mark decides, and its types aren't merged with those of its bases.
  // An empty result can also mean a mark without types; HasMark tells the difference.
  for (const TypeInfo* type = this; type; type = type->Base())
    if (const TypeData::Mark* found = FindMark(type->Data(), mark)) return found->types;
  return {};
}

}  // namespace engine
