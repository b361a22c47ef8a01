#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/types/AnyValue.h"
#include "engine/types/ValueKind.h"

namespace engine {

// Enough memory for any pointer to a member function.
using MemberPointer = std::array<std::byte, 2 * sizeof(void*)>;

// A field of a described type. Objects are always passed as a pointer to their start, as by TypeInfo::New and Cast.
struct FieldInfo {
  std::string_view name;  // the name in files
  const ValueKind* kind = nullptr;
  const TypeInfo* owner = nullptr;  // the class that declares the field
  ptrdiff_t offset = 0;             // from the start of the object
  int16_t key = -1;                 // the index in the MessagePack array, -1 for none

  bool isWritten = true;   // JSON: false for a field that is only read
  bool isDropped = false;  // MessagePack: written, but ignored when reading

  // Whether the class has a function for setting the field. Readers call Assign for such fields, after all plain
  // fields.
  bool HasSetter() const { return _assign; }

  void* In(void* object) const { return static_cast<std::byte*>(object) + offset; }
  const void* In(const void* object) const { return static_cast<const std::byte*>(object) + offset; }
  // `read` changes a copy of the value, which is then passed to the setter. False when `read` returns false.
  bool Assign(void* object, ValueReader read) const { return _assign(*this, object, read); }

 private:
  friend class TypeBuilderBase;

  bool (*_assign)(const FieldInfo&, void* object, ValueReader read) = nullptr;
  MemberPointer _setter{};
  ptrdiff_t _ownerOffset = 0;
};

// A method that files and messages call by its name.
struct MethodInfo {
  enum class Argument : uint8_t { None, Int, Float, Text, Object };

  std::string_view name;
  Argument argument = Argument::None;
  const TypeInfo* argumentType = nullptr;  // only for Object

  // False, without a call, when the argument can't be converted. A null object is a valid argument.
  bool Call(void* object, const AnyValue& value = {}) const {
    return _call(*this, static_cast<std::byte*>(object) + _ownerOffset, value);
  }

 private:
  friend class TypeBuilderBase;

  bool (*_call)(const MethodInfo&, void* owner, const AnyValue& value) = nullptr;
  MemberPointer _method{};
  ptrdiff_t _ownerOffset = 0;
};

// For records that are a single text in files, such as ids. They can be keys of maps, too.
struct TextForm {
  std::string (*write)(const void* value);
  bool (*read)(std::string_view text, void* value);
};

class MsgPackWriter;
class MsgPackReader;

// For types whose MessagePack format isn't the array of their fields. The format of a pointer also defines how null is
// written, and which class is read.
struct MsgPackForm {
  void (*write)(MsgPackWriter& w, const void* value);
  void (*read)(MsgPackReader& r, void* value);
};

}  // namespace engine
