#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/serial/MsgPack.h"
#include "engine/types/ValueKind.h"

// Described values as MessagePack. A record is an array of its fields by their keys (FieldSetup::Key): gaps are nil,
// elements without a field are skipped, fields without an element keep the constructor's value. A record with neither a
// key of its own nor a Layout() can't travel, whatever its base class does. Null pointers, absent optionals and nulls
// are nil; a nil text or list reads as an empty one unless the field is an optional. An AnyValue is written by its kind
// and read by the form found.
//
// An object held as its own class is written as that class. One held as an abstract class or interface needs to say
// which class it is: for each such root, start-up calls one of the two functions below.

namespace engine {

// By type id: the 16-bit id of the object's exact class, then the object: two values that count as one. An id that no
// class below the root has stands alone and is read as null. Null can't be written, nor an object of a class that isn't
// registered or has no layout.
void AddMsgPackRoot(const TypeInfo& root);

// By number: an array of two, the place of the object's exact class in the list as a fixed 32-bit number and the
// object. Everything else is nil. Null keeps a place for a class that this program lacks.
void AddMsgPackUnion(const TypeInfo& root, std::vector<const TypeInfo*> members);

void WriteMsgPackValue(MsgPackWriter& w, const ValueKind& kind, const void* value);
void ReadMsgPackValue(MsgPackReader& r, const ValueKind& kind, void* value);
// An object as a member declared as `declared` would hold it; `object` is its start, `type` its exact type.
void WriteMsgPackObject(MsgPackWriter& w, const TypeInfo& declared, const void* object, const TypeInfo& type);
// Into an object of exactly that type, known at run time only.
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
// What follows the value is ignored.
template <class T>
T FromMsgPack(std::span<const uint8_t> bytes) {
  MsgPackReader r(bytes);
  return ReadMsgPack<T>(r);
}

}  // namespace engine
