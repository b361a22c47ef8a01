#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "engine/types/AnyValue.h"
#include "engine/types/TypeInfo.h"

namespace engine {
class MsgPackReader;
class MsgPackWriter;
}  // namespace engine

namespace items {

// The state of an item's components within its DTO. The key of a value is the component's name with a short name. A
// value is an integer, a floating point number, a bool, a string or a record. Records need a type id and this mark:
//
//   t.TypeId("ContinuousOperationDto").Mark(ItemDtoAdditionalDataContainer::kRecordMark);
//
// Values of other types, such as a time, can be stored, but not sent to a battle server.
class ItemDtoAdditionalDataContainer {
 public:
  ENGINE_RECORD(ItemDtoAdditionalDataContainer)
  static constexpr std::string_view kRecordMark = "ItemDtoData";

  bool IsEmpty() const { return _data.IsEmpty(); }
  // False, without changes, when the key already has a value. Stores all numbers as int64_t or double.
  bool TryAdd(std::string_view ownerId, std::string_view dataId, engine::AnyValue value);
  template <class Record>
  bool TryAddRecord(std::string_view ownerId, std::string_view dataId, Record record) {
    return TryAdd(ownerId, dataId, engine::AnyValue::Of(std::make_shared<Record>(std::move(record))));
  }

  // Null when there is no such value.
  const engine::AnyValue* TryGet(std::string_view ownerId, std::string_view dataId) const;
  template <class Record>
  const Record* TryGetRecord(std::string_view ownerId, std::string_view dataId) const {
    const engine::AnyValue* value = TryGet(ownerId, dataId);
    return value ? value->AsObject<Record>() : nullptr;
  }
  // These functions return `missing` when there is no value, and 0, false or an empty text for a value of another type.
  // Integers are cut to their width; a float may be stored as an integer.
  int64_t RetrieveLong(std::string_view ownerId, std::string_view dataId, int64_t missing = 0) const;
  int32_t RetrieveInt(std::string_view ownerId, std::string_view dataId, int32_t missing = 0) const;
  uint32_t RetrieveUInt(std::string_view ownerId, std::string_view dataId, uint32_t missing = 0) const;
  float RetrieveFloat(std::string_view ownerId, std::string_view dataId, float missing = 0) const;
  bool RetrieveBool(std::string_view ownerId, std::string_view dataId, bool missing = false) const;
  std::string RetrieveText(std::string_view ownerId, std::string_view dataId) const;
  // Ids are stored as text. Throws for a text that is no id.
  core::UniqueId RetrieveId(std::string_view ownerId, std::string_view dataId) const;
  // Also accepts a time in the text form that JSON has.
  std::optional<engine::UtcTime> RetrieveTime(std::string_view ownerId, std::string_view dataId) const;

  // The key of a value, such as "BaseComponent_rotated".
  static std::string GetUniqueId(std::string_view ownerId, std::string_view dataId);

 private:
  // Write and read the format that battle servers and clients exchange.
  static void Write(engine::MsgPackWriter& w, const ItemDtoAdditionalDataContainer& container);
  static void Read(engine::MsgPackReader& r, ItemDtoAdditionalDataContainer& container);

  engine::OrderedMap<std::string, engine::AnyValue> _data;
};

}  // namespace items
