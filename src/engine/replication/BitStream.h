#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// Writes a packet bit by bit, starting with the lowest bit of a byte. Whole values are little-endian. They start at
// byte borders if only whole values were written before, or after Align.
//
// The packed functions write the difference to a baseline that the reader also knows: 4 bits for the size, then 0 to 32
// bits. An equal value needs 4 bits, a difference of 1 needs 5.
class BitWriter {
 public:
  void Bits(uint32_t value, int count);  // writes the lowest 0 to 32 bits
  void Bool(bool value) { Bits(value ? 1 : 0, 1); }

  void PackedInt(int32_t value, int32_t baseline) {
    PackedUInt(static_cast<uint32_t>(value), static_cast<uint32_t>(baseline));
  }
  void PackedUInt(uint32_t value, uint32_t baseline);
  // Writes one bit for an equal number: the reader then gets the baseline, even if the signs of two zeros differ.
  void PackedFloat(float value, float baseline);

  void U8(uint8_t value) { Bits(value, 8); }
  void U16(uint16_t value) { Bits(value, 16); }
  void U32(uint32_t value) { Bits(value, 32); }
  void U64(uint64_t value);
  void I32(int32_t value) { Bits(static_cast<uint32_t>(value), 32); }
  void F32(float value);
  // Writes the length as U16, then the bytes. Throws for a text that is longer than `capacity`.
  void Text(std::string_view text, size_t capacity);
  void Bytes(std::span<const uint8_t> bytes);
  void Align();  // adds zero bits up to the next byte

  size_t LengthInBits() const { return _bits; }
  size_t LengthInBytes() const { return (_bits + 7) / 8; }
  std::span<const uint8_t> Data() const { return {_bytes.data(), LengthInBytes()}; }
  // Removes everything after that length.
  void Truncate(size_t bits);
  void Clear() { _bits = 0; }  // keeps the memory

 private:
  std::vector<uint8_t> _bytes;  // at least a word longer than the content
  size_t _bits = 0;
};

// Reads the data of a BitWriter. The data may come from anyone: after a read beyond the end, or a text above its
// capacity, all values are zeros and Failed returns true. So read the whole message, and check once at the end.
class BitReader {
 public:
  explicit BitReader(std::span<const uint8_t> data, size_t firstBit = 0)
      : _data(data), _at(firstBit), _end(data.size() * 8) {}

  uint32_t Bits(int count);
  bool Bool() { return Bits(1) != 0; }

  int32_t PackedInt(int32_t baseline) { return static_cast<int32_t>(PackedUInt(static_cast<uint32_t>(baseline))); }
  uint32_t PackedUInt(uint32_t baseline);
  float PackedFloat(float baseline);

  uint8_t U8() { return static_cast<uint8_t>(Bits(8)); }
  uint16_t U16() { return static_cast<uint16_t>(Bits(16)); }
  uint32_t U32() { return Bits(32); }
  uint64_t U64();
  int32_t I32() { return static_cast<int32_t>(Bits(32)); }
  float F32();
  std::string Text(size_t capacity);
  void Bytes(std::span<uint8_t> bytes);
  void Align();

  void Fail();
  bool Failed() const { return _failed; }
  // Whether a float since the last call was infinite or NaN.
  bool TakeNotFinite() { return std::exchange(_notFinite, false); }
  size_t BitsLeft() const { return _end - _at; }

 private:
  std::span<const uint8_t> _data;
  size_t _at;
  size_t _end;
  bool _failed = false;
  bool _notFinite = false;
};

}  // namespace engine
