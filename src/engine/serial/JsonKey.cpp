/*
 * Turns the values of map keys into text and back, with a switch on the kind's form in each
 * direction. Numbers go through 64-bit integers, times and Guids through their own ToString and
 * Parse, and records through the text form of their type. The JSON reader also uses the way back
 * for values written as strings.
 */
#include "engine/serial/JsonKey.h"

#include <cstring>
#include <utility>

#include "engine/base/Text.h"
#include "engine/types/EnumInfo.h"
#include "engine/types/FieldInfo.h"
#include "engine/types/Integers.h"

namespace engine {

namespace {

using Form = ValueKind::Form;

template <class T>
bool Put(std::optional<T> read, void* value) {
  // Without a parsed value, the target keeps what it had.
  if (read) *static_cast<T*>(value) = *std::move(read);
  // Moving the content out leaves the optional engaged, so this still tells whether the text was
  // valid.
  return read.has_value();
}

bool PutInteger(const ValueKind& kind, std::string_view text, void* value) {
  // Negative numbers need the signed parse. 18446744073709551615 is beyond int64_t and takes the
  // unsigned one below; StoreInteger then decides whether the number fits the size.
  if (std::optional<int64_t> number = ParseInt64(text))
    return StoreInteger(value, kind.size, kind.isSigned, static_cast<uint64_t>(*number), *number < 0);
  std::optional<uint64_t> number = ParseUInt64(text);
  return number && StoreInteger(value, kind.size, kind.isSigned, *number, false);
}

}  // namespace

std::optional<std::string> ToJsonKey(const ValueKind& kind, const void* value) {
  switch (kind.form) {
    case Form::Text:
      return *static_cast<const std::string*>(value);
    case Form::Int:
    case Form::Enum: {
      uint64_t bits = LoadInteger(value, kind.size, kind.isSigned);
      // The 64 bits have to be read as signed again, or -1 would become 18446744073709551615.
      return kind.isSigned ? std::to_string(static_cast<int64_t>(bits)) : std::to_string(bits);
    }
    case Form::Guid:
      return static_cast<const Guid*>(value)->ToString();
    case Form::UtcTime:
      return static_cast<const UtcTime*>(value)->ToString();
    case Form::LocalTime:
      return static_cast<const LocalTime*>(value)->ToString();
    case Form::Duration:
      return static_cast<const Duration*>(value)->ToString();
    case Form::Record:
      if (const TextForm* text = kind.type().Text()) return text->write(value);
      return std::nullopt;
    default:
      return std::nullopt;
  }
}

bool FromJsonKey(const ValueKind& kind, std::string_view text, void* value) {
  switch (kind.form) {
    case Form::Text:
      static_cast<std::string*>(value)->assign(text);
      return true;
    case Form::Int:
      return PutInteger(kind, text, value);
    case Form::Enum: {
      std::optional<int64_t> number = kind.type().Enum()->Parse(text);
      // Copies the low bytes of the number, which come first in little-endian order.
      if (number) std::memcpy(value, &*number, kind.size);
      return number.has_value();
    }
    case Form::Guid:
      return Put(Guid::Parse(text), value);
    case Form::UtcTime:
      return Put(UtcTime::Parse(text), value);
    case Form::LocalTime:
      return Put(LocalTime::Parse(text), value);
    case Form::Duration:
      return Put(Duration::Parse(text), value);
    case Form::Record: {
      const TextForm* form = kind.type().Text();
      return form && form->read(text, value);
    }
    default:
      return false;
  }
}

}  // namespace engine
