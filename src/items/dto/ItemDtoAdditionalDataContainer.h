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

// The state of an item's components within its DTO. Each value lies under the component's name and a short name of its
// own, and is a whole number, a floating one, a bool, a text or a record. Records need a type id and this mark:
//
//   t.TypeId("ContinuousOperationDto").Mark(ItemDtoAdditionalDataContainer::kRecordMark);
//
// What is of another kind, such as a time, can be stored, but not sent to a battle server.
class ItemDtoAdditionalDataContainer {
 public:
  ENGINE_RECORD(ItemDtoAdditionalDataContainer)
  static constexpr std::string_view kRecordMark = "ItemDtoData";

  bool IsEmpty() const { return _data.IsEmpty(); }
  // False, and nothing changed, when there is one already. Numbers of all widths are kept as int64_t or double.
  bool TryAdd(std::string_view ownerId, std::string_view dataId, engine::AnyValue value);
  template <class Record>
  bool TryAddRecord(std::string_view ownerId, std::string_view dataId, Record record) {
    return TryAdd(ownerId, dataId, engine::AnyValue::Of(std::make_shared<Record>(std::move(record))));
  }

  // Null when there is none.
  const engine::AnyValue* TryGet(std::string_view ownerId, std::string_view dataId) const;
  template <class Record>
  const Record* TryGetRecord(std::string_view ownerId, std::string_view dataId) const {
    const engine::AnyValue* value = TryGet(ownerId, dataId);
    return value ? value->AsObject<Record>() : nullptr;
  }
  // These give `missing` when there is no value, and 0, false or an empty text for one of another kind. Whole numbers
  // are cut to their width; a float may be stored as a whole number.
  int64_t RetrieveLong(std::string_view ownerId, std::string_view dataId, int64_t missing = 0) const;
  int32_t RetrieveInt(std::string_view ownerId, std::string_view dataId, int32_t missing = 0) const;
  uint32_t RetrieveUInt(std::string_view ownerId, std::string_view dataId, uint32_t missing = 0) const;
  float RetrieveFloat(std::string_view ownerId, std::string_view dataId, float missing = 0) const;
  bool RetrieveBool(std::string_view ownerId, std::string_view dataId, bool missing = false) const;
  std::string RetrieveText(std::string_view ownerId, std::string_view dataId) const;
  // Ids are kept as text. Throws when it is none.
  core::UniqueId RetrieveId(std::string_view ownerId, std::string_view dataId) const;
  // Accepts the text that a time becomes in JSON.
  std::optional<engine::UtcTime> RetrieveTime(std::string_view ownerId, std::string_view dataId) const;

  // "BaseComponent_rotated"
  static std::string GetUniqueId(std::string_view ownerId, std::string_view dataId);

 private:
  // The form in which battle servers and clients exchange it.
  static void Write(engine::MsgPackWriter& w, const ItemDtoAdditionalDataContainer& container);
  static void Read(engine::MsgPackReader& r, ItemDtoAdditionalDataContainer& container);

  engine::OrderedMap<std::string, engine::AnyValue> _data;
};

}  // namespace items
