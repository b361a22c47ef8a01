/*
 * Builds values from the supported C++ types and converts them back on request. Each constructor
 * pairs a kind with one alternative of the variant. Because several kinds share the 64-bit
 * integer, the kind decides how those bits are read. Where the stored form doesn't fit, most
 * conversions try to parse a text, and return nothing when that fails as well. The log text and
 * the comparison rest on the same pair of kind and data.
 */
#include "engine/types/AnyValue.h"

#include <cmath>

#include "engine/base/Text.h"

namespace engine {

AnyValue::AnyValue() = default;
AnyValue::AnyValue(const AnyValue&) = default;
AnyValue::AnyValue(AnyValue&&) noexcept = default;
AnyValue& AnyValue::operator=(const AnyValue&) = default;
AnyValue& AnyValue::operator=(AnyValue&&) noexcept = default;
AnyValue::~AnyValue() = default;

AnyValue::AnyValue(std::string text) : _kind(Kind::Text), _data(std::move(text)) {}
AnyValue::AnyValue(std::string_view text) : AnyValue(std::string(text)) {}
AnyValue::AnyValue(const char* text) : AnyValue(std::string(text)) {}
AnyValue::AnyValue(const engine::Guid& id) : _kind(Kind::Guid), _data(id) {}
// Only the ticks are kept, so the kind alone tells a time from a duration or a plain integer.
AnyValue::AnyValue(UtcTime time) : _kind(Kind::Time), _data(time.Ticks()) {}
AnyValue::AnyValue(engine::Duration duration) : _kind(Kind::Duration), _data(duration.Ticks()) {}
AnyValue::AnyValue(std::vector<uint8_t> bytes) : _kind(Kind::Bytes), _data(std::move(bytes)) {}
AnyValue::AnyValue(List list) : _kind(Kind::List), _data(std::move(list)) {}
AnyValue::AnyValue(Map map) : _kind(Kind::Map), _data(std::move(map)) {}
AnyValue::AnyValue(Object object) {
  // A null pointer leaves the default members, so the value is Null and not an Object that points
  // nowhere.
  if (!object.object) return;
  _kind = Kind::Object;
  _data = std::move(object);
}

AnyValue AnyValue::New(const TypeInfo& type) {
  // The shared pointer is to void and can't delete by itself, so it carries the Delete of the same
  // type. The lambda refers to the type, which therefore has to outlive all copies of the value.
  return Object{{type.New(), [&type](void* object) { type.Delete(object); }}, &type};
}

std::optional<bool> AnyValue::AsBool() const {
  // The sign doesn't matter here: a UInt64 from 2^63 up reads as negative and still counts as
  // true.
  if (_kind == Kind::Bool || IsInteger()) return std::get<int64_t>(_data) != 0;
  if (const std::string* text = AsText()) {
    if (*text == "true" || *text == "True") return true;
    if (*text == "false" || *text == "False") return false;
  }
  return std::nullopt;
}

std::optional<int64_t> AnyValue::AsInt64() const {
  if (_kind == Kind::Bool || IsInteger()) {
    int64_t number = std::get<int64_t>(_data);
    // A UInt64 from 2^63 up has its highest bit set: 2^64-1 is held as -1 and gives nothing, while
    // an Int64 of -1 is returned as it is.
    return _kind == Kind::UInt64 && number < 0 ? std::nullopt : std::optional(number);
  }
  if (const double* number = std::get_if<double>(&_data)) {
    // 3.0 gives 3 and 3.5 gives nothing. NaN fails the first test because it never equals itself;
    // infinity passes it and fails the second, which keeps the cast within the range of int64_t.
    if (std::trunc(*number) == *number && std::abs(*number) < 0x1p63) return static_cast<int64_t>(*number);
    return std::nullopt;
  }
  const std::string* text = AsText();
  return text ? ParseInt64(*text) : std::nullopt;
}

std::optional<uint64_t> AnyValue::AsUInt64() const {
  // This has to come before the call of AsInt64, which refuses the upper half of the unsigned
  // range.
  if (_kind == Kind::UInt64) return static_cast<uint64_t>(std::get<int64_t>(_data));
  if (const std::string* text = AsText()) return ParseUInt64(*text);
  std::optional<int64_t> number = AsInt64();
  return number && *number >= 0 ? std::optional(static_cast<uint64_t>(*number)) : std::nullopt;
}

std::optional<double> AnyValue::AsDouble() const {
  if (const double* number = std::get_if<double>(&_data)) return *number;
  // Without the step through uint64_t, 2^63 would become -2^63.
  if (_kind == Kind::UInt64) return static_cast<double>(static_cast<uint64_t>(std::get<int64_t>(_data)));
  if (_kind == Kind::Bool || IsInteger()) return static_cast<double>(std::get<int64_t>(_data));
  const std::string* text = AsText();
  return text ? ParseDouble(*text) : std::nullopt;
}

std::optional<UtcTime> AnyValue::AsTime() const {
  if (_kind == Kind::Time) return UtcTime::FromTicks(std::get<int64_t>(_data));
  const std::string* text = AsText();
  return text ? UtcTime::Parse(*text) : std::nullopt;
}

std::optional<Duration> AnyValue::AsDuration() const {
  if (_kind == Kind::Duration) return engine::Duration::FromTicks(std::get<int64_t>(_data));
  const std::string* text = AsText();
  return text ? engine::Duration::Parse(*text) : std::nullopt;
}

std::optional<Guid> AnyValue::AsGuid() const {
  if (const engine::Guid* id = std::get_if<engine::Guid>(&_data)) return *id;
  const std::string* text = AsText();
  return text ? engine::Guid::Parse(*text) : std::nullopt;
}

std::string AnyValue::ToLogText() const {
  std::string out;
  const auto addToList = [&](const std::string& text) { out += (out.empty() ? "" : ", ") + text; };
  // The kind selects the matching function, so the results can be dereferenced without a check.
  switch (_kind) {
    case Kind::Null:
      return "null";
    case Kind::Bool:
      return *AsBool() ? "True" : "False";
    case Kind::Text:
      return *AsText();
    case Kind::Guid:
      return AsGuid()->ToString();
    case Kind::Time:
      return AsTime()->ToString();
    case Kind::Duration:
      return AsDuration()->ToString();
    case Kind::Bytes:
      return std::to_string(AsBytes()->size()) + " bytes";
    case Kind::Object:
      return std::string(AsObject()->type->Name());
    case Kind::Float:
      // Floats are held as doubles. Narrowing restores the original precision: 0.1f would
      // otherwise be passed on as about 0.100000001490116.
      AppendNumber(out, static_cast<float>(*AsDouble()));
      return out;
    case Kind::Double:
      AppendNumber(out, *AsDouble());
      return out;
    case Kind::List:
      // Nested lists are written without brackets: 1 followed by a list of 2 and 3 gives "1, 2,
      // 3".
      for (const AnyValue& element : *AsList()) addToList(element.ToLogText());
      return out;
    case Kind::Map:
      for (const auto& [key, value] : *AsMap()) addToList(key.ToLogText() + "=" + value.ToLogText());
      return out;
    default:
      // Only integers arrive here. UInt64 is written separately, because AsInt64 returns nothing
      // for its upper half and the dereference would be invalid.
      return _kind == Kind::UInt64 ? std::to_string(*AsUInt64()) : std::to_string(*AsInt64());
  }
}

bool operator==(const AnyValue& a, const AnyValue& b) {
  // An Int32 of 5 and an Int64 of 5 are therefore different. Equal kinds also hold the same
  // alternative, on which std::get below relies.
  if (a._kind != b._kind) return false;
  if (const AnyValue::Object* object = a.AsObject()) return object->object == b.AsObject()->object;
  return std::visit(
      [&](const auto& left) {
        using Held = std::remove_cvref_t<decltype(left)>;
        // Objects have been compared above. This branch is there for the compiler, because Object
        // has no operator== for the other branch.
        if constexpr (std::is_same_v<Held, AnyValue::Object>) {
          return true;
        } else {
          // Lists and maps come back to this operator for their elements. The order of a map
          // counts: the same pairs in another order are not equal.
          return left == std::get<Held>(b._data);
        }
      },
      a._data);
}

}  // namespace engine
