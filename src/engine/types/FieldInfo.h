#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/types/AnyValue.h"
#include "engine/types/ValueKind.h"

namespace engine {

// Room for any pointer to a member function.
using MemberPointer = std::array<std::byte, 2 * sizeof(void*)>;

// A field of a described type. An object is always given by its start (what TypeInfo::New and Cast deal with).
struct FieldInfo {
  std::string_view name;  // as files have it
  const ValueKind* kind = nullptr;
  const TypeInfo* owner = nullptr;  // the class that declares it
  ptrdiff_t offset = 0;             // from the start of the object
  int16_t key = -1;                 // place in the MessagePack array, -1 for none

  bool isWritten = true;              // JSON only
  bool isWrittenWhenDefault = false;  // JSON: zero values too, whatever the options
  bool isWrittenWhenNull = false;     // JSON: nulls too
  bool isDropped = false;             // MessagePack: written, but what is read is thrown away

  // Set for fields whose new value goes through a function of the class; readers call Assign for these after all
  // plain fields.
  bool HasSetter() const { return _assign; }

  void* In(void* object) const { return static_cast<std::byte*>(object) + offset; }
  const void* In(const void* object) const { return static_cast<const std::byte*>(object) + offset; }
  // Has `read` change a copy of the value and hands it to the setter. False when `read` refused.
  bool Assign(void* object, ValueReader read) const { return _assign(*this, object, read); }

 private:
  friend class TypeBuilderBase;

  bool (*_assign)(const FieldInfo&, void* object, ValueReader read) = nullptr;
  MemberPointer _setter{};
  ptrdiff_t _ownerOffset = 0;
};

// A method that files and messages call by name.
struct MethodInfo {
  enum class Argument : uint8_t { None, Int, Float, Text, Object };

  std::string_view name;
  Argument argument = Argument::None;
  const TypeInfo* argumentType = nullptr;  // of Object

  // False, and nothing called, when the argument can't be converted. A null object is an argument like any other.
  bool Call(void* object, const AnyValue& value = {}) const {
    return _call(*this, static_cast<std::byte*>(object) + _ownerOffset, value);
  }

 private:
  friend class TypeBuilderBase;

  bool (*_call)(const MethodInfo&, void* owner, const AnyValue& value) = nullptr;
  MemberPointer _method{};
  ptrdiff_t _ownerOffset = 0;
};

// For records that are one text in files, such as ids; also makes them keys of maps.
struct TextForm {
  std::string (*write)(const void* value);
  bool (*read)(std::string_view text, void* value);
};

class MsgPackWriter;
class MsgPackReader;

// For types whose MessagePack form is not the array of their fields. A pointer's form also decides what null is and
// which type an object is read as.
struct MsgPackForm {
  void (*write)(MsgPackWriter& w, const void* value);
  void (*read)(MsgPackReader& r, void* value);
};

}  // namespace engine
