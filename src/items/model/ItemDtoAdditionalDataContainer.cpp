/*
 * Stores single values under keys joined from an owner id and a data id, and carries them through
 * MsgPack messages. TryAdd widens small numbers, so the Retrieve functions and the writer have to
 * know just one integer kind and one floating-point kind. Write drops what CanBeSent refuses and
 * passes the rest to WriteValue; Read rebuilds the entries with ReadValue. For a missing key, the
 * number and bool functions return the caller's default, but a present value of another kind gives
 * zero or false.
 */
#include "items/model/ItemDtoAdditionalDataContainer.h"

#include <algorithm>
#include <optional>

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/serial/MsgPack.h"
#include "engine/serial/MsgPackRecord.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"

namespace items {

using engine::AnyValue;
using Kind = AnyValue::Kind;

namespace {

const engine::Logger kLog = engine::Logger::Get("ItemDtoAdditionalDataContainer");

// Written before each value that isn't a record, and tells the reader its kind.
enum class TypeIds : uint8_t { Long = 0, Double = 1, Boolean = 2, String = 3 };

AnyValue Widened(AnyValue value) {
  // The comparison relies on the order of the Kind enumerators: the integer kinds to widen have to
  // lie between Int8 and UInt32.
  if (value.GetKind() >= Kind::Int8 && value.GetKind() <= Kind::UInt32) return *value.AsInt64();
  if (value.GetKind() == Kind::Float) return *value.AsDouble();
  return value;
}

// Returns whether the message format has a form for the value. Points in time, for instance, have none.
bool CanBeSent(const AnyValue& value) {
  if (const AnyValue::Object* held = value.AsObject())
    return held->type->HasMark(ItemDtoAdditionalDataContainer::kRecordMark);
  // Has to list the same kinds as the switch in WriteValue. A kind that is only here would make
  // WriteValue throw in the middle of a message; a kind that is only there would be left out.
  constexpr Kind kKinds[] = {Kind::Int64, Kind::Double, Kind::Bool, Kind::Text};
  return std::ranges::find(kKinds, value.GetKind()) != std::end(kKinds);
}

// A record is written as its type id and its object. Other values are written as kNoId, a TypeIds
// code and the value itself.
void WriteValue(engine::MsgPackWriter& w, const AnyValue& value) {
  if (const AnyValue::Object* held = value.AsObject()) {
    w.UInt(engine::TypeRegistry::Shared().IdOf(*held->type));
    return engine::WriteMsgPackObject(w, *held->type, held->object.get(), *held->type);
  }
  w.UInt(engine::TypeRegistry::kNoId);
  auto code = [&](TypeIds id) { w.UInt(static_cast<uint8_t>(id)); };
  switch (value.GetKind()) {
    case Kind::Int64:
      code(TypeIds::Long);
      return w.Int(*value.AsInt64());
    case Kind::Double:
      code(TypeIds::Double);
      return w.F64(*value.AsDouble());
    case Kind::Bool:
      code(TypeIds::Boolean);
      return w.Bool(*value.AsBool());
    case Kind::Text:
      code(TypeIds::String);
      return w.Text(*value.AsText());
    default:
      throw engine::NotImplemented("Items can't send this kind of value: " + value.ToLogText());
  }
}

AnyValue ReadValue(engine::MsgPackReader& r) {
  // The id decides the form of what follows. Without a marked record type for it, the next element
  // is read as a TypeIds code. A record has to be registered under the same id on both sides.
  const engine::TypeInfo* type = engine::TypeRegistry::Shared().FindById(r.UInt16());
  if (type && type->HasMark(ItemDtoAdditionalDataContainer::kRecordMark)) {
    AnyValue value = AnyValue::New(*type);
    engine::ReadMsgPackObject(r, *type, value.AsObject()->object.get());
    return value;
  }
  switch (static_cast<TypeIds>(r.UInt8())) {
    case TypeIds::Long:
      return r.Int64();
    case TypeIds::Double:
      return r.F64();
    case TypeIds::Boolean:
      return r.Bool();
    case TypeIds::String:
      // A nil in place of the text is read as an empty string.
      return r.Text().value_or(std::string());
  }
  throw engine::MsgPackError("Items have no such kind of value.");
}

}  // namespace

// The owner "Ammo" and the data "Count" give "Ammo_Count", and 4 + 1 + 5 characters are reserved.
// The joined key is also what messages contain, so another format would no longer match the other
// side.
std::string ItemDtoAdditionalDataContainer::GetUniqueId(std::string_view ownerId, std::string_view dataId) {
  std::string key;
  key.reserve(ownerId.size() + 1 + dataId.size());
  return key.append(ownerId).append("_").append(dataId);
}

bool ItemDtoAdditionalDataContainer::TryAdd(std::string_view ownerId, std::string_view dataId, AnyValue value) {
  return _data.Add(GetUniqueId(ownerId, dataId), Widened(std::move(value)));
}

const AnyValue* ItemDtoAdditionalDataContainer::TryGet(std::string_view ownerId, std::string_view dataId) const {
  // The check for an empty container saves building the key.
  return _data.IsEmpty() ? nullptr : _data.Find(GetUniqueId(ownerId, dataId));
}

int64_t ItemDtoAdditionalDataContainer::RetrieveLong(std::string_view ownerId, std::string_view dataId,
                                                     int64_t missing) const {
  const AnyValue* value = TryGet(ownerId, dataId);
  if (!value) return missing;
  // The default is for missing keys only: a stored text gives 0 here, even if `missing` is 5.
  return value->GetKind() == Kind::Int64 ? *value->AsInt64() : 0;
}

int32_t ItemDtoAdditionalDataContainer::RetrieveInt(std::string_view ownerId, std::string_view dataId,
                                                    int32_t missing) const {
  // Keeps the low 32 bits: a stored 4294967297 gives 1.
  return static_cast<int32_t>(RetrieveLong(ownerId, dataId, missing));
}

uint32_t ItemDtoAdditionalDataContainer::RetrieveUInt(std::string_view ownerId, std::string_view dataId,
                                                      uint32_t missing) const {
  // The default passes through int64_t unchanged, as every uint32_t fits. A stored -1 comes back
  // as 4294967295.
  return static_cast<uint32_t>(RetrieveLong(ownerId, dataId, missing));
}

float ItemDtoAdditionalDataContainer::RetrieveFloat(std::string_view ownerId, std::string_view dataId,
                                                    float missing) const {
  const AnyValue* value = TryGet(ownerId, dataId);
  if (!value) return missing;
  // Accepts integers as well, so a value that was added as a whole number can be read as a float.
  const bool isNumber = value->GetKind() == Kind::Double || value->GetKind() == Kind::Int64;
  return isNumber ? static_cast<float>(*value->AsDouble()) : 0;
}

bool ItemDtoAdditionalDataContainer::RetrieveBool(std::string_view ownerId, std::string_view dataId,
                                                  bool missing) const {
  const AnyValue* value = TryGet(ownerId, dataId);
  if (!value) return missing;
  return value->GetKind() == Kind::Bool && *value->AsBool();
}

std::string ItemDtoAdditionalDataContainer::RetrieveText(std::string_view ownerId, std::string_view dataId) const {
  const AnyValue* value = TryGet(ownerId, dataId);
  const std::string* text = value ? value->AsText() : nullptr;
  return text ? *text : std::string();
}

core::UniqueId ItemDtoAdditionalDataContainer::RetrieveId(std::string_view ownerId, std::string_view dataId) const {
  // Checked separately because RetrieveText returns an empty string both for a missing key and for
  // a value that isn't text. Missing means the empty id, while text that can't be parsed is an
  // error and throws.
  if (!TryGet(ownerId, dataId)) return core::UniqueId::Empty;
  const std::string text = RetrieveText(ownerId, dataId);
  const std::optional<core::UniqueId> id = core::UniqueId::Parse(text);
  if (!id) throw engine::Argument("Not an id: " + text);
  return *id;
}

// Finds times only in a container that was filled with TryAdd. Write leaves them out, so after a
// message the result is nullopt.
std::optional<engine::UtcTime> ItemDtoAdditionalDataContainer::RetrieveTime(std::string_view ownerId,
                                                                            std::string_view dataId) const {
  const AnyValue* value = TryGet(ownerId, dataId);
  return value ? value->AsTime() : std::nullopt;
}

// Writes an array with one element: the array of all values. Its length counts three elements for each value, although
// values that aren't records take four. Leaves out values that can't be sent, so that the rest of the message arrives.
void ItemDtoAdditionalDataContainer::Write(engine::MsgPackWriter& w, const ItemDtoAdditionalDataContainer& container) {
  w.Array(1);
  // MsgPack puts the length of an array before its elements, so the values are counted in a first
  // pass. Both passes have to use the same check, or the length won't match what follows.
  uint32_t count = 0;
  for (const auto& [key, value] : container._data) {
    if (CanBeSent(value)) {
      ++count;
    } else {
      kLog.Warn("{Key} of an item isn't sent: there is no form for {Value}", key, value.ToLogText());
    }
  }
  // One record and one number give a length of 6, although 3 + 4 elements follow. Read divides by
  // 3 and gets the 2 entries back, so both functions have to change together.
  w.Array(count * 3);
  for (const auto& [key, value] : container._data) {
    if (!CanBeSent(value)) continue;
    w.Text(key);
    WriteValue(w, value);
  }
}

void ItemDtoAdditionalDataContainer::Read(engine::MsgPackReader& r, ItemDtoAdditionalDataContainer& container) {
  // Old values are dropped first, so the result has only what the message contains, and nothing
  // for an empty outer array.
  container._data.Clear();
  const uint32_t elements = r.Array();
  if (elements == 0) return;
  for (uint32_t left = r.Array() / 3; left > 0; --left) {
    std::optional<std::string> key = r.Text();
    if (!key) throw engine::MsgPackError("An item's value has no key.");
    if (!container._data.Add(std::move(*key), ReadValue(r)))
      throw engine::MsgPackError("An item has two values of one key.");
  }
  // Skips outer elements after the first, so that the reader stands behind the container: with 3
  // elements, 2 are skipped.
  for (uint32_t rest = elements - 1; rest > 0; --rest) r.Skip();
}

void ItemDtoAdditionalDataContainer::Describe(engine::TypeBuilder<ItemDtoAdditionalDataContainer>& t) {
  t.AsMsgPack<&ItemDtoAdditionalDataContainer::Write, &ItemDtoAdditionalDataContainer::Read>();
  t.Field("_data", &ItemDtoAdditionalDataContainer::_data);
}

}  // namespace items
