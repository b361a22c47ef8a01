#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/Guid.h"
#include "engine/base/Time.h"
#include "engine/types/TypeInfo.h"

namespace engine {

// A value of any type, for data without a fixed type. It stores the type that it was made with, but files and the
// network may change that type (5 may be read as a byte): use AsInt64 and similar functions, which convert, and don't
// check the type. Copies share a described object; all other values are copied.
class AnyValue {
 public:
  enum class Kind : uint8_t {
    Null,
    Bool,
    Int8,
    Int16,
    Int32,
    Int64,
    UInt8,
    UInt16,
    UInt32,
    UInt64,
    Float,
    Double,
    Text,
    Guid,
    Time,
    Duration,
    Bytes,
    List,
    Map,
    Object
  };
  using List = std::vector<AnyValue>;
  using Map = std::vector<std::pair<AnyValue, AnyValue>>;  // in the order of reading or adding
  // A described object; `object` is its start, whatever its declared class.
  struct Object {
    std::shared_ptr<void> object;
    const TypeInfo* type = nullptr;
  };

  AnyValue();
  AnyValue(const AnyValue&);
  AnyValue(AnyValue&&) noexcept;
  AnyValue& operator=(const AnyValue&);
  AnyValue& operator=(AnyValue&&) noexcept;
  ~AnyValue();

  // Enumerations are stored as their numbers.
  template <class N>
  requires(std::is_arithmetic_v<N> || std::is_enum_v<N>) AnyValue(N value) : _kind(KindOf<N>()) {
    if constexpr (std::is_floating_point_v<N>) {
      _data = static_cast<double>(value);
    } else {
      _data = static_cast<int64_t>(value);
    }
  }
  AnyValue(std::string text);
  AnyValue(std::string_view text);
  AnyValue(const char* text);
  AnyValue(const engine::Guid& id);
  AnyValue(UtcTime time);
  AnyValue(engine::Duration duration);
  AnyValue(std::vector<uint8_t> bytes);
  AnyValue(List list);
  AnyValue(Map map);
  AnyValue(Object object);
  // Makes a new object of that type.
  static AnyValue New(const TypeInfo& type);
  // Shares the object with the caller.
  template <class T>
  static AnyValue Of(std::shared_ptr<T> object) {
    if (!object) return AnyValue();
    if constexpr (std::is_polymorphic_v<T>) {
      return Object{std::shared_ptr<void>(object, dynamic_cast<void*>(object.get())), &object->GetType()};
    } else {
      return Object{object, &T::StaticType()};
    }
  }

  Kind GetKind() const { return _kind; }
  bool IsNull() const { return _kind == Kind::Null; }

  // These functions return nothing when the value can't be converted without loss. Numbers can be converted to each
  // other (a float with a fraction is no integer), and texts to times, ids and numbers.
  std::optional<bool> AsBool() const;
  std::optional<int64_t> AsInt64() const;
  std::optional<uint64_t> AsUInt64() const;
  std::optional<double> AsDouble() const;
  std::optional<UtcTime> AsTime() const;
  std::optional<engine::Duration> AsDuration() const;
  std::optional<engine::Guid> AsGuid() const;
  // Null for a value of another type.
  const std::string* AsText() const { return std::get_if<std::string>(&_data); }
  const std::vector<uint8_t>* AsBytes() const { return std::get_if<std::vector<uint8_t>>(&_data); }
  const List* AsList() const { return std::get_if<List>(&_data); }
  const Map* AsMap() const { return std::get_if<Map>(&_data); }
  const Object* AsObject() const { return std::get_if<Object>(&_data); }
  template <class X>
  X* AsObject() const {
    const Object* held = AsObject();
    return held ? static_cast<X*>(held->type->Cast(held->object.get(), X::StaticType())) : nullptr;
  }

  // The text for the log: an object is written as its class.
  std::string ToLogText() const;

  // Compares types and values. Objects are only equal if they are the same object.
  friend bool operator==(const AnyValue& a, const AnyValue& b);

 private:
  template <class N>
  static constexpr Kind KindOf() {
    if constexpr (std::is_enum_v<N>) {
      return KindOf<std::underlying_type_t<N>>();
    } else if constexpr (std::is_same_v<N, bool>) {
      return Kind::Bool;
    } else if constexpr (std::is_floating_point_v<N>) {
      return sizeof(N) == 4 ? Kind::Float : Kind::Double;
    } else {
      constexpr int width = sizeof(N) == 1 ? 0 : sizeof(N) == 2 ? 1 : sizeof(N) == 4 ? 2 : 3;
      return static_cast<Kind>(static_cast<int>(std::is_signed_v<N> ? Kind::Int8 : Kind::UInt8) + width);
    }
  }
  bool IsInteger() const { return _kind >= Kind::Int8 && _kind <= Kind::UInt64; }

  Kind _kind = Kind::Null;
  // Integers, bools, times and durations are stored as 64 bits.
  std::variant<int64_t, double, std::string, engine::Guid, std::vector<uint8_t>, List, Map, Object> _data;
};

}  // namespace engine
