#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/serial/MsgPack.h"
#include "engine/types/ValueKind.h"

// Converts described values to MessagePack and back. A record is an array of its fields by their keys
// (FieldSetup::Key): gaps are nil, elements without a field are skipped, and fields without an element keep the
// constructor's value. A record without its own keys and without Layout() can't be sent, even if its base class can.
// Null pointers and absent optionals are nil; a nil text or list is read as an empty one unless the field is an
// optional. An AnyValue is written by its type, and read by the form of the data.
//
// A pointer to a concrete class is written as that class. For pointers to an abstract class or interface, the data
// needs the actual class: call one of the two functions below for each such root at the start of the program.

namespace engine {

// Identifies classes by type id: writes the 16-bit id of the object's exact class, then the object, as two values that
// count as one. An id without a class below the root has no object after it, and is read as null. Writing throws for
// null, and for objects of a class that isn't registered or has no layout.
void AddMsgPackRoot(const TypeInfo& root);

// Identifies classes by number: writes an array of two elements, the index of the object's exact class in `members` as
// a fixed 32-bit number, and the object; nil for other objects. A null member reserves the number of a missing class.
void AddMsgPackUnion(const TypeInfo& root, std::vector<const TypeInfo*> members);

void WriteMsgPackValue(MsgPackWriter& w, const ValueKind& kind, const void* value);
void ReadMsgPackValue(MsgPackReader& r, const ValueKind& kind, void* value);
// Writes an object like a member of type `declared`; `object` is its start, `type` its exact type.
void WriteMsgPackObject(MsgPackWriter& w, const TypeInfo& declared, const void* object, const TypeInfo& type);
// Reads into an object of exactly that type, which is only known at run time.
void ReadMsgPackObject(MsgPackReader& r, const TypeInfo& type, void* object);

template <class T>
void WriteMsgPack(MsgPackWriter& w, const T& value) {
  WriteMsgPackValue(w, valueKind<T>, &value);
}
template <class T>
T ReadMsgPack(MsgPackReader& r) {
  T value{};
  ReadMsgPackValue(r, valueKind<T>, &value);
  return value;
}

template <class T>
std::vector<uint8_t> ToMsgPack(const T& value) {
  MsgPackWriter w;
  WriteMsgPack(w, value);
  return {w.Bytes().begin(), w.Bytes().end()};
}
// Ignores data after the value.
template <class T>
T FromMsgPack(std::span<const uint8_t> bytes) {
  MsgPackReader r(bytes);
  return ReadMsgPack<T>(r);
}

}  // namespace engine
