#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <vector>

namespace engine {

static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");

// Writes numbers one after the other, in little-endian order and without gaps.
class ByteWriter {
 public:
  void U8(uint8_t value) { _bytes.push_back(value); }
  void U16(uint16_t value) { Put(value); }
  void U32(uint32_t value) { Put(value); }
  void U64(uint64_t value) { Put(value); }
  void I8(int8_t value) { Put(value); }
  void I16(int16_t value) { Put(value); }
  void I32(int32_t value) { Put(value); }
  void I64(int64_t value) { Put(value); }
  void F32(float value) { Put(value); }
  void F64(double value) { Put(value); }
  // Writes seven bits per byte, the lowest first; the high bit is set in all bytes except the last.
  void VarInt(uint64_t value) {
    for (; value >= 0x80; value >>= 7) U8(static_cast<uint8_t>(value | 0x80));
    U8(static_cast<uint8_t>(value));
  }
  void Raw(std::span<const uint8_t> bytes) { _bytes.insert(_bytes.end(), bytes.begin(), bytes.end()); }

  std::span<const uint8_t> Bytes() const { return _bytes; }
  std::vector<uint8_t> Take() { return std::move(_bytes); }
  void Clear() { _bytes.clear(); }

 private:
  template <class T>
  void Put(T value) {
    size_t at = _bytes.size();
    _bytes.resize(at + sizeof(T));
    std::memcpy(_bytes.data() + at, &value, sizeof(T));
  }

  std::vector<uint8_t> _bytes;
};

// Reads the data of a ByteWriter. After a read beyond the end, all numbers are 0, so Failed() only has to be checked
// once at the end.
class ByteReader {
 public:
  explicit ByteReader(std::span<const uint8_t> bytes) : _bytes(bytes) {}

  uint8_t U8() { return Get<uint8_t>(); }
  uint16_t U16() { return Get<uint16_t>(); }
  uint32_t U32() { return Get<uint32_t>(); }
  uint64_t U64() { return Get<uint64_t>(); }
  int8_t I8() { return Get<int8_t>(); }
  int16_t I16() { return Get<int16_t>(); }
  int32_t I32() { return Get<int32_t>(); }
  int64_t I64() { return Get<int64_t>(); }
  float F32() { return Get<float>(); }
  double F64() { return Get<double>(); }
  // Fails for a number of more than 64 bits.
  uint64_t VarInt() {
    uint64_t value = 0;
    for (int shift = 0; shift < 64; shift += 7) {
      uint64_t byte = U8();
      if (shift == 63 && byte > 1) break;
      value |= (byte & 0x7F) << shift;
      if (byte < 0x80) return value;
    }
    Fail();
    return 0;
  }
  // A view of the reader's data; empty when there aren't enough bytes.
  std::span<const uint8_t> Raw(size_t count) {
    if (count > _bytes.size()) {
      Fail();
      return {};
    }
    std::span<const uint8_t> taken = _bytes.first(count);
    _bytes = _bytes.subspan(count);
    return taken;
  }

  size_t Left() const { return _bytes.size(); }
  bool Failed() const { return _failed; }

 private:
  template <class T>
  T Get() {
    T value{};
    std::span<const uint8_t> bytes = Raw(sizeof(T));
    if (!bytes.empty()) std::memcpy(&value, bytes.data(), sizeof(T));
    return value;
  }
  void Fail() {
    _failed = true;
    _bytes = {};
  }

  std::span<const uint8_t> _bytes;
  bool _failed = false;
};

}  // namespace engine
