/*
 * Packs packet values into a growing bit buffer and reads them back in the same order. Writer and
 * reader share the size classes and the zigzag code, so a change to either affects both sides of a
 * connection. The reader compares each length with the bits that are left. Once a read fails, its
 * position is at the end, so the values after it come out as zeros.
 */
#include "engine/replication/BitStream.h"

#include <bit>
#include <cmath>
#include <cstring>

#include "engine/base/Error.h"

namespace engine {
namespace {

static_assert(std::endian::native == std::endian::little, "packets are copied as they lie in memory");

// The size classes of a packed difference, in bits. Each begins where the one before ends; the last holds the value
// itself.
constexpr int kClassBits[16] = {0, 1, 2, 3, 4, 5, 6, 8, 10, 12, 14, 16, 19, 22, 26, 32};

// The first code of each class: 0, 1, 3, 7, 15, 31, 63, 127, 383 and so on. Entry 15 stays 0,
// because the last class stores the code itself; ClassOf therefore calculates the end of class 14
// on its own.
struct ClassStarts {
  uint32_t first[16] = {};
  constexpr ClassStarts() {
    for (int i = 1; i < 15; ++i) first[i] = first[i - 1] + (1u << kClassBits[i - 1]);
  }
};
constexpr ClassStarts kClasses;

// Moves the sign to the lowest bit, so that small differences in both directions get small codes:
// 0, -1, 1, -2 become 0, 1, 2, 3.
constexpr uint32_t ZigZag(uint32_t difference) {
  return (difference << 1) ^ (0 - (difference >> 31));
}
constexpr uint32_t UnZigZag(uint32_t code) {
  return (code >> 1) ^ (0 - (code & 1));
}

int ClassOf(uint32_t code) {
  constexpr uint32_t kLast = kClasses.first[14] + (1u << kClassBits[14]);
  if (code >= kLast) return 15;
  int i = 0;
  while (i < 14 && code >= kClasses.first[i + 1]) ++i;
  return i;
}

}  // namespace

void BitWriter::Bits(uint32_t value, int count) {
  const size_t byte = _bits / 8;
  const int shift = static_cast<int>(_bits % 8);
  // Even a single bit is stored as a whole word below, so 8 bytes must exist from here on.
  if (byte + 8 > _bytes.size()) _bytes.resize(std::max<size_t>(256, _bytes.size() * 2));
  // Keeps only the bits already written to this byte. The rest of the word is overwritten, so
  // nothing from before Clear or Truncate gets into the packet.
  const uint64_t kept = _bytes[byte] & ((1u << shift) - 1);
  const uint64_t added = value & ((uint64_t{1} << count) - 1);
  const uint64_t word = kept | added << shift;
  std::memcpy(&_bytes[byte], &word, 8);
  _bits += static_cast<size_t>(count);
}

void BitWriter::PackedUInt(uint32_t value, uint32_t baseline) {
  // The subtraction may wrap, and the reader's addition wraps back. Example: 10 against 7 gives
  // the difference 3 and the code 6, which is in class 2 (3 to 6). So 2 is written in 4 bits, then
  // 6 - 3 = 3 in 2 bits.
  const uint32_t code = ZigZag(value - baseline);
  const int size = ClassOf(code);
  Bits(static_cast<uint32_t>(size), 4);
  Bits(size == 15 ? code : code - kClasses.first[size], kClassBits[size]);
}

void BitWriter::PackedFloat(float value, float baseline) {
  const bool changed = !(value == baseline);
  Bool(changed);
  if (changed) F32(value);
}

void BitWriter::U64(uint64_t value) {
  Bits(static_cast<uint32_t>(value), 32);
  Bits(static_cast<uint32_t>(value >> 32), 32);
}

void BitWriter::F32(float value) {
  Bits(std::bit_cast<uint32_t>(value), 32);
}

void BitWriter::Text(std::string_view text, size_t capacity) {
  if (text.size() > capacity) throw OutOfRange("text", "longer than its field");
  U16(static_cast<uint16_t>(text.size()));
  Bytes({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

void BitWriter::Bytes(std::span<const uint8_t> bytes) {
  if (bytes.empty()) return;
  if (_bits % 8) {
    for (uint8_t byte : bytes) U8(byte);
    return;
  }
  const size_t at = _bits / 8;
  if (at + bytes.size() + 8 > _bytes.size()) _bytes.resize((at + bytes.size()) * 2 + 8);
  std::memcpy(&_bytes[at], bytes.data(), bytes.size());
  _bits += bytes.size() * 8;
}

void BitWriter::Align() {
  if (_bits % 8) Bits(0, static_cast<int>(8 - _bits % 8));
}

void BitWriter::Truncate(size_t bits) {
  if (bits >= _bits) return;
  _bits = bits;
  // Data includes the last, partial byte, so the bits removed from it must become zeros.
  if (bits % 8) _bytes[bits / 8] &= static_cast<uint8_t>((1u << (bits % 8)) - 1);
}

uint32_t BitReader::Bits(int count) {
  if (static_cast<size_t>(count) > BitsLeft()) {
    Fail();
    return 0;
  }
  // At the end of the data, `byte` would already be past the last one.
  if (count == 0) return 0;
  const size_t byte = _at / 8;
  uint64_t word = 0;
  std::memcpy(&word, &_data[byte], std::min<size_t>(8, _data.size() - byte));
  word >>= _at % 8;
  _at += static_cast<size_t>(count);
  return static_cast<uint32_t>(word & ((uint64_t{1} << count) - 1));
}

uint32_t BitReader::PackedUInt(uint32_t baseline) {
  const uint32_t size = Bits(4);
  const uint32_t rest = Bits(kClassBits[size]);
  // Without this, a failed read would return the baseline instead of zero.
  if (_failed) return 0;
  return baseline + UnZigZag(size == 15 ? rest : rest + kClasses.first[size]);
}

float BitReader::PackedFloat(float baseline) {
  if (Bool()) return F32();
  if (_failed) return 0;
  if (!std::isfinite(baseline)) _notFinite = true;
  return baseline;
}

uint64_t BitReader::U64() {
  // Read in its own statement, because C++ doesn't fix which operand of | is evaluated first.
  const uint64_t low = Bits(32);
  return low | uint64_t{Bits(32)} << 32;
}

float BitReader::F32() {
  const auto value = std::bit_cast<float>(Bits(32));
  if (!std::isfinite(value)) _notFinite = true;
  return value;
}

std::string BitReader::Text(size_t capacity) {
  const size_t length = U16();
  // Checked before the string is allocated, so that a wrong length costs no memory.
  if (length > capacity || length * 8 > BitsLeft()) {
    Fail();
    return {};
  }
  std::string text(length, '\0');
  Bytes({reinterpret_cast<uint8_t*>(text.data()), length});
  return text;
}

void BitReader::Bytes(std::span<uint8_t> bytes) {
  if (bytes.size() * 8 > BitsLeft()) {
    Fail();
    std::ranges::fill(bytes, uint8_t{0});
    return;
  }
  if (_at % 8) {
    for (uint8_t& byte : bytes) byte = U8();
    return;
  }
  if (!bytes.empty()) std::memcpy(bytes.data(), &_data[_at / 8], bytes.size());
  _at += bytes.size() * 8;
}

void BitReader::Align() {
  _at = std::min(_end, (_at + 7) / 8 * 8);
}

void BitReader::Fail() {
  _failed = true;
  _at = _end;
}

}  // namespace engine
