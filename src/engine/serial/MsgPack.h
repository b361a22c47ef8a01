#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Time.h"

namespace engine {

// Writes MessagePack values in exactly the forms that peers expect: integers in the shortest form, floats in their own
// width. Doesn't check the number of values after a header, because some formats intentionally write more.
class MsgPackWriter {
 public:
  void Nil() { Byte(0xC0); }
  void Bool(bool value) { Byte(value ? 0xC3 : 0xC2); }
  void UInt(uint64_t value);
  void Int(int64_t value);
  // Always writes five bytes.
  void Int32Fixed(int32_t value);
  void F32(float value);
  void F64(double value);
  // Writes nil when `text` is absent.
  void Text(std::optional<std::string_view> text);
  void Bin(std::span<const uint8_t> bytes);
  void Array(size_t count);
  void Map(size_t count);
  void Time(UtcTime time);

  std::span<const uint8_t> Bytes() const { return {_bytes.data(), _size}; }
  // Keeps the memory, so that reusing a writer avoids allocations.
  void Clear() { _size = 0; }
  // Removes everything after that number of bytes.
  void CutTo(size_t size) { _size = size; }

 private:
  uint8_t* Room(size_t count) {
    if (_bytes.size() - _size < count) Grow(count);
    uint8_t* room = _bytes.data() + _size;
    _size += count;
    return room;
  }
  void Byte(uint8_t byte) { *Room(1) = byte; }
  void Grow(size_t count);
  void Raw(const void* bytes, size_t count);

  std::vector<uint8_t> _bytes;  // larger than the used size
  size_t _size = 0;
};

// Thrown for invalid MessagePack, and for values of another type than requested.
class MsgPackError : public std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Reads values one after the other. Every function throws a MsgPackError when the next value has another type; numbers
// are accepted in every form that can be converted without loss.
class MsgPackReader {
 public:
  static constexpr int kMaxDepth = 500;
  enum class Form : uint8_t { Nil, Bool, UInt, Int, F32, F64, Text, Bin, Array, Map, Time, Other };

  explicit MsgPackReader(std::span<const uint8_t> bytes) : _at(bytes.data()), _end(bytes.data() + bytes.size()) {}

  bool IsAtEnd() const { return _at == _end; }
  // The form of the next value.
  Form Peek() const;
  uint8_t PeekCode() const;

  // Reads a nil if the next value is one.
  bool TryNil();
  bool Bool();
  uint8_t UInt8();
  uint16_t UInt16();
  uint32_t UInt32();
  uint64_t UInt64();
  int8_t Int8();
  int16_t Int16();
  int32_t Int32();
  int64_t Int64();
  float F32();  // a double out of range becomes infinity
  double F64();
  // Nothing for nil. Invalid characters become U+FFFD.
  std::optional<std::string> Text();
  // Returns a view of the reader's data, without checking the characters.
  std::optional<std::string_view> TextBytes();
  std::span<const uint8_t> Bin();
  UtcTime Time();
  // The number of elements or pairs that follow. Fails if it is greater than the number of bytes left.
  uint32_t Array();
  uint32_t Map();
  // Skips one whole value with everything inside.
  void Skip();

  // Keep such an object while reading a record, list, map or union: its constructor throws for too deep nesting.
  class Level {
   public:
    explicit Level(MsgPackReader& reader);
    ~Level() { --_reader._depth; }
    Level(const Level&) = delete;
    Level& operator=(const Level&) = delete;

   private:
    MsgPackReader& _reader;
  };

 private:
  [[noreturn]] void Unexpected() const;
  std::span<const uint8_t> Take(size_t count);
  template <class T>
  T Number();
  uint64_t Integer(bool& isNegative);
  template <class T>
  T Narrow();
  size_t Count(uint8_t few, uint8_t code16, size_t bytesEach);

  const uint8_t* _at;
  const uint8_t* _end;
  int _depth = 0;
};

}  // namespace engine
