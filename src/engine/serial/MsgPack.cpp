/*
 * Encodes and decodes single MessagePack values over a flat run of bytes. The writer reserves
 * space at the end of a growing buffer and fills in a code, a big-endian number and any payload.
 * The reader moves one position forward through bytes that it doesn't own: Peek and PeekCode look
 * without moving, and the typed functions check the code before they step past it. Views returned
 * by TextBytes and Bin point into the input and live only as long as it does. Nesting is the
 * caller's task: array and map headers give only a count, and Level objects limit the depth.
 */
#include "engine/serial/MsgPack.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <limits>
#include <type_traits>

#include "engine/base/Text.h"
#include "engine/base/TextFormat.h"

namespace engine {

namespace {

// Seconds from tick zero to the Unix epoch. Ticks last 100 nanoseconds, and MessagePack counts its
// times from 1970, so Time adds or subtracts this on each side.
constexpr int64_t kUnixSeconds = UtcTime::kUnixEpochTicks / Duration::kTicksPerSecond;

// Reverses the bytes, which turns the order of a little-endian machine into the big-endian one of
// the format and back again. Single bytes pass unchanged. Use it with unsigned types, so that no
// sign gets in the way.
template <class T>
T Swap(T value) {
  if constexpr (sizeof(T) == 2) return __builtin_bswap16(value);
  if constexpr (sizeof(T) == 4) return __builtin_bswap32(value);
  if constexpr (sizeof(T) == 8) return __builtin_bswap64(value);
  return value;
}

// Writes a code and a number behind it, most significant byte first.
template <class T>
void Put(uint8_t* room, uint8_t code, T value) {
  *room = code;
  // The caller must have reserved one byte more than the size of T. The number lands at an address
  // that may be unaligned, hence the memcpy.
  value = Swap(value);
  std::memcpy(room + 1, &value, sizeof(T));
}

std::string_view NameOf(uint8_t code) {
  static constexpr std::string_view names[] = {
      "nil",       "(never used)", "false",    "true",     "bin 8",    "bin 16",   "bin 32",   "ext 8",
      "ext 16",    "ext 32",       "float 32", "float 64", "uint 8",   "uint 16",  "uint 32",  "uint 64",
      "int 8",     "int 16",       "int 32",   "int 64",   "fixext 1", "fixext 2", "fixext 4", "fixext 8",
      "fixext 16", "str 8",        "str 16",   "str 32",   "array 16", "array 32", "map 16",   "map 32"};
  if (code < 0x80) return "positive fixint";
  if (code < 0x90) return "fixmap";
  if (code < 0xA0) return "fixarray";
  if (code < 0xC0) return "fixstr";
  // The table starts at 0xC0 and has one entry for each code up to 0xDF: 0xD9 is entry 25, "str
  // 8".
  if (code < 0xE0) return names[code - 0xC0];
  return "negative fixint";
}

// Decodes and encodes again one character at a time, so whatever TakeCharacter returns for broken
// bytes ends up as proper UTF-8.
std::string Repair(std::string_view broken) {
  std::string text;
  while (!broken.empty()) AppendCharacter(text, TakeCharacter(broken));
  return text;
}

}  // namespace

void MsgPackWriter::Grow(size_t count) {
  // At least doubles, so that many small writes stay cheap. With 64 bytes of which 60 are used, a
  // request for 100 gives 160, as doubling isn't enough. The buffer may move, so a pointer from
  // Room is good only until the next call of Room.
  _bytes.resize(std::max({_bytes.size() * 2, _size + count, size_t{64}}));
}

void MsgPackWriter::Raw(const void* bytes, size_t count) {
  // An empty view may have a null pointer, which memcpy doesn't allow even for zero bytes.
  if (count > 0) std::memcpy(Room(count), bytes, count);
}

// Takes the first form that is wide enough: 127 is the single byte 7F, 200 becomes CC C8, and 300
// becomes CD 01 2C.
void MsgPackWriter::UInt(uint64_t value) {
  if (value < 0x80) {
    Byte(static_cast<uint8_t>(value));
  } else if (value <= 0xFF) {
    Put(Room(2), 0xCC, static_cast<uint8_t>(value));
  } else if (value <= 0xFFFF) {
    Put(Room(3), 0xCD, static_cast<uint16_t>(value));
  } else if (value <= 0xFFFFFFFF) {
    Put(Room(5), 0xCE, static_cast<uint32_t>(value));
  } else {
    Put(Room(9), 0xCF, value);
  }
}

void MsgPackWriter::Int(int64_t value) {
  // Numbers from zero up use the unsigned codes, so 5 has the same bytes whether it came from a
  // signed or an unsigned field.
  if (value >= 0) {
    UInt(static_cast<uint64_t>(value));
  } else if (value >= -32) {
    // The low byte of -32 to -1 is E0 to FF, which is already the code. From -33 on, a separate
    // code is needed: D0 DF.
    Byte(static_cast<uint8_t>(value));
  } else if (value >= std::numeric_limits<int8_t>::min()) {
    Put(Room(2), 0xD0, static_cast<uint8_t>(value));
  } else if (value >= std::numeric_limits<int16_t>::min()) {
    Put(Room(3), 0xD1, static_cast<uint16_t>(value));
  } else if (value >= std::numeric_limits<int32_t>::min()) {
    Put(Room(5), 0xD2, static_cast<uint32_t>(value));
  } else {
    Put(Room(9), 0xD3, static_cast<uint64_t>(value));
  }
}

void MsgPackWriter::Int32Fixed(int32_t value) {
  // Doesn't pick the shortest form as Int does: 1 becomes D2 00 00 00 01.
  Put(Room(5), 0xD2, static_cast<uint32_t>(value));
}
void MsgPackWriter::F32(float value) {
  Put(Room(5), 0xCA, std::bit_cast<uint32_t>(value));
}
void MsgPackWriter::F64(double value) {
  Put(Room(9), 0xCB, std::bit_cast<uint64_t>(value));
}

void MsgPackWriter::Text(std::optional<std::string_view> text) {
  if (!text) return Nil();
  // Counts bytes, not characters. An empty text is the single byte A0 and thus differs from nil.
  size_t count = text->size();
  if (count < 32) {
    Byte(static_cast<uint8_t>(0xA0 | count));
  } else if (count <= 0xFF) {
    Put(Room(2), 0xD9, static_cast<uint8_t>(count));
  } else if (count <= 0xFFFF) {
    Put(Room(3), 0xDA, static_cast<uint16_t>(count));
  } else {
    Put(Room(5), 0xDB, static_cast<uint32_t>(count));
  }
  Raw(text->data(), count);
}

void MsgPackWriter::Bin(std::span<const uint8_t> bytes) {
  // Binary data has no form with the length inside the code, so even an empty span takes two
  // bytes, C4 00.
  if (bytes.size() <= 0xFF) {
    Put(Room(2), 0xC4, static_cast<uint8_t>(bytes.size()));
  } else if (bytes.size() <= 0xFFFF) {
    Put(Room(3), 0xC5, static_cast<uint16_t>(bytes.size()));
  } else {
    Put(Room(5), 0xC6, static_cast<uint32_t>(bytes.size()));
  }
  Raw(bytes.data(), bytes.size());
}

void MsgPackWriter::Array(size_t count) {
  if (count < 16) {
    Byte(static_cast<uint8_t>(0x90 | count));
  } else if (count <= 0xFFFF) {
    Put(Room(3), 0xDC, static_cast<uint16_t>(count));
  } else {
    Put(Room(5), 0xDD, static_cast<uint32_t>(count));
  }
}

void MsgPackWriter::Map(size_t count) {
  // Counts pairs, so twice as many values must follow.
  if (count < 16) {
    Byte(static_cast<uint8_t>(0x80 | count));
  } else if (count <= 0xFFFF) {
    Put(Room(3), 0xDE, static_cast<uint16_t>(count));
  } else {
    Put(Room(5), 0xDF, static_cast<uint32_t>(count));
  }
}

void MsgPackWriter::Time(UtcTime time) {
  // For ticks from zero up, both divisions round down, so a time before 1970 has negative seconds
  // and nanoseconds that still count forward. Half a second before the epoch is -1 second and
  // 500000000 nanoseconds.
  int64_t seconds = time.Ticks() / Duration::kTicksPerSecond - kUnixSeconds;
  auto nanoseconds = static_cast<uint32_t>(time.Ticks() % Duration::kTicksPerSecond * 100);
  // The eight-byte form has 34 bits for seconds and 30 for nanoseconds, which always stay below
  // 2^30. Negative or larger seconds need the twelve-byte form.
  if (seconds >= 0 && seconds >> 34 == 0) {
    uint64_t both = static_cast<uint64_t>(nanoseconds) << 34 | static_cast<uint64_t>(seconds);
    // The upper half is zero only if there are no nanoseconds and the seconds fit into 32 bits.
    // One second after the epoch is then D6 FF 00 00 00 01.
    if (both >> 32 == 0) {
      Byte(0xD6);
      Put(Room(5), 0xFF, static_cast<uint32_t>(both));
    } else {
      Byte(0xD7);
      Put(Room(9), 0xFF, both);
    }
  } else {
    Byte(0xC7);
    Byte(12);
    Put(Room(5), 0xFF, nanoseconds);
    // Swapped by hand, because Put would place a code before the number, and here the seconds
    // directly follow the nanoseconds.
    uint64_t swapped = Swap(static_cast<uint64_t>(seconds));
    Raw(&swapped, sizeof swapped);
  }
}

MsgPackReader::Level::Level(MsgPackReader& reader) : _reader(reader) {
  // Throws before counting. The destructor of an object whose constructor threw doesn't run, so
  // the depth stays balanced. 500 levels may be open at once; the next one fails.
  if (reader._depth == kMaxDepth)
    throw MsgPackError(
        Format("This msgpack sequence has an object graph that exceeds the maximum depth allowed of {0}.", kMaxDepth));
  ++reader._depth;
}

std::span<const uint8_t> MsgPackReader::Take(size_t count) {
  // Compares with what is left instead of moving the pointer first, which a huge count would carry
  // beyond the buffer. On failure the position is unchanged.
  if (count > static_cast<size_t>(_end - _at)) throw MsgPackError("The msgpack sequence ends too early.");
  std::span<const uint8_t> taken(_at, count);
  _at += count;
  return taken;
}

template <class T>
T MsgPackReader::Number() {
  T value;
  std::memcpy(&value, Take(sizeof(T)).data(), sizeof(T));
  return Swap(value);
}

uint8_t MsgPackReader::PeekCode() const {
  if (_at == _end) throw MsgPackError("The msgpack sequence ends too early.");
  return *_at;
}

void MsgPackReader::Unexpected() const {
  // Reports the byte at the current position, so callers must call this before they step past the
  // code.
  uint8_t code = PeekCode();
  throw MsgPackError(Format("Unexpected msgpack code {0} ({1}) encountered.", code, NameOf(code)));
}

MsgPackReader::Form MsgPackReader::Peek() const {
  uint8_t code = PeekCode();
  if (code < 0x80) return Form::UInt;
  if (code < 0x90) return Form::Map;
  if (code < 0xA0) return Form::Array;
  if (code < 0xC0) return Form::Text;
  if (code >= 0xE0) return Form::Int;
  switch (code) {
    case 0xC0:
      return Form::Nil;
    case 0xC2:
    case 0xC3:
      return Form::Bool;
    case 0xC4:
    case 0xC5:
    case 0xC6:
      return Form::Bin;
    case 0xCA:
      return Form::F32;
    case 0xCB:
      return Form::F64;
    case 0xCC:
    case 0xCD:
    case 0xCE:
    case 0xCF:
      return Form::UInt;
    case 0xD0:
    case 0xD1:
    case 0xD2:
    case 0xD3:
      return Form::Int;
    case 0xD9:
    case 0xDA:
    case 0xDB:
      return Form::Text;
    case 0xDC:
    case 0xDD:
      return Form::Array;
    case 0xDE:
    case 0xDF:
      return Form::Map;
    // Times are extensions of type -1.
    case 0xC7:
      // Looks at the length and type only when those bytes exist; otherwise the value counts as
      // Other. The payload isn't checked here, so a cut-off time fails later, in Time.
      return _end - _at > 2 && _at[1] == 12 && _at[2] == 0xFF ? Form::Time : Form::Other;
    case 0xD6:
    case 0xD7:
      return _end - _at > 1 && _at[1] == 0xFF ? Form::Time : Form::Other;
    default:
      return Form::Other;
  }
}

bool MsgPackReader::TryNil() {
  if (PeekCode() != 0xC0) return false;
  ++_at;
  return true;
}

bool MsgPackReader::Bool() {
  uint8_t code = PeekCode();
  if (code != 0xC2 && code != 0xC3) Unexpected();
  ++_at;
  return code == 0xC3;
}

// Returns the 64 bits of the number; `isNegative` tells large numbers from those below zero.
uint64_t MsgPackReader::Integer(bool& isNegative) {
  uint8_t code = PeekCode();
  isNegative = false;
  if (code < 0x80) {
    ++_at;
    return code;
  }
  int64_t value = 0;
  if (code >= 0xE0) {
    ++_at;
    // The code is the number itself: 0xFF becomes -1.
    value = static_cast<int8_t>(code);
  } else {
    if (code < 0xCC || code > 0xD3) Unexpected();
    ++_at;
    switch (code) {
      case 0xCC:
        return Number<uint8_t>();
      case 0xCD:
        return Number<uint16_t>();
      case 0xCE:
        return Number<uint32_t>();
      case 0xCF:
        return Number<uint64_t>();
      case 0xD0:
        // The cast to the signed type of the same width extends the sign to 64 bits: D0 FF becomes
        // -1, with all bits set. CF with eight bytes of FF gives the same bits, but with
        // isNegative false.
        value = static_cast<int8_t>(Number<uint8_t>());
        break;
      case 0xD1:
        value = static_cast<int16_t>(Number<uint16_t>());
        break;
      case 0xD2:
        value = static_cast<int32_t>(Number<uint32_t>());
        break;
      default:
        value = static_cast<int64_t>(Number<uint64_t>());
    }
  }
  // Signed codes may also hold numbers from zero up: D0 05 is 5 and not negative.
  isNegative = value < 0;
  return static_cast<uint64_t>(value);
}

template <class T>
T MsgPackReader::Narrow() {
  bool isNegative = false;
  uint64_t bits = Integer(isNegative);
  auto value = static_cast<T>(bits);
  // The number must survive the way to T and back, with its sign. Int8 refuses 200, because it
  // would turn into -56. Int64 refuses 2^64 - 1: the bits survive, but -1 is below zero and the
  // number read wasn't. UInt64 refuses -1 for the opposite reason.
  bool fits = std::is_signed_v<T>
                  ? static_cast<uint64_t>(static_cast<int64_t>(value)) == bits && (value < 0) == isNegative
                  : static_cast<uint64_t>(value) == bits && !isNegative;
  if (!fits) throw MsgPackError("A number in the msgpack sequence is out of range.");
  return value;
}

// This and the integer readers after it go by the value, not by the width of its code: D1 00 05 is
// accepted as a UInt8 of 5.
uint8_t MsgPackReader::UInt8() {
  return Narrow<uint8_t>();
}
uint16_t MsgPackReader::UInt16() {
  return Narrow<uint16_t>();
}
uint32_t MsgPackReader::UInt32() {
  return Narrow<uint32_t>();
}
uint64_t MsgPackReader::UInt64() {
  return Narrow<uint64_t>();
}
int8_t MsgPackReader::Int8() {
  return Narrow<int8_t>();
}
int16_t MsgPackReader::Int16() {
  return Narrow<int16_t>();
}
int32_t MsgPackReader::Int32() {
  return Narrow<int32_t>();
}
int64_t MsgPackReader::Int64() {
  return Narrow<int64_t>();
}

double MsgPackReader::F64() {
  uint8_t code = PeekCode();
  if (code == 0xCA) {
    ++_at;
    return std::bit_cast<float>(Number<uint32_t>());
  }
  if (code == 0xCB) {
    ++_at;
    return std::bit_cast<double>(Number<uint64_t>());
  }
  // Integers are accepted as well. The sign decides how the bits are read; beyond 2^53 the result
  // is the nearest double.
  bool isNegative = false;
  uint64_t bits = Integer(isNegative);
  return isNegative ? static_cast<double>(static_cast<int64_t>(bits)) : static_cast<double>(bits);
}

float MsgPackReader::F32() {
  return static_cast<float>(F64());
}

std::optional<std::string_view> MsgPackReader::TextBytes() {
  uint8_t code = PeekCode();
  size_t count = 0;
  if (code >= 0xA0 && code < 0xC0) {
    ++_at;
    // The low five bits hold the length: A3 announces three bytes.
    count = code & 0x1F;
  } else if (code == 0xC0) {
    ++_at;
    return std::nullopt;
  } else {
    if (code < 0xD9 || code > 0xDB) Unexpected();
    ++_at;
    count = code == 0xD9 ? Number<uint8_t>() : code == 0xDA ? Number<uint16_t>() : Number<uint32_t>();
  }
  std::span<const uint8_t> bytes = Take(count);
  return std::string_view(reinterpret_cast<const char*>(bytes.data()), count);
}

std::optional<std::string> MsgPackReader::Text() {
  std::optional<std::string_view> text = TextBytes();
  if (!text) return std::nullopt;
  // Valid text is copied in one go; only broken text takes the slower way.
  return IsValidUtf8(*text) ? std::string(*text) : Repair(*text);
}

std::span<const uint8_t> MsgPackReader::Bin() {
  uint8_t code = PeekCode();
  if (code < 0xC4 || code > 0xC6) Unexpected();
  ++_at;
  return Take(code == 0xC4 ? Number<uint8_t>() : code == 0xC5 ? Number<uint16_t>() : Number<uint32_t>());
}

UtcTime MsgPackReader::Time() {
  if (Peek() != Form::Time) Unexpected();
  // Peek has seen the code and the type byte, so the Take calls below only step over what is
  // already checked: two bytes, or three where a length stands between them.
  uint8_t code = *_at;
  int64_t seconds = 0;
  uint32_t nanoseconds = 0;
  if (code == 0xD6) {
    Take(2);
    seconds = Number<uint32_t>();
  } else if (code == 0xD7) {
    Take(2);
    auto both = Number<uint64_t>();
    // The low 34 bits are seconds, the 30 above them nanoseconds, as MsgPackWriter::Time packs
    // them.
    seconds = static_cast<int64_t>(both & 0x3FFFFFFFF);
    nanoseconds = static_cast<uint32_t>(both >> 34);
  } else {
    Take(3);
    nanoseconds = Number<uint32_t>();
    seconds = static_cast<int64_t>(Number<uint64_t>());
  }
  // Seconds out of range become the first or the last time that there is.
  constexpr int64_t lastSecond = UtcTime::kMaxTicks / Duration::kTicksPerSecond - kUnixSeconds;
  // Both limits must be tested before the multiplication below, which could overflow for seconds
  // taken from the message.
  if (seconds < -kUnixSeconds) return UtcTime::Min();
  if (seconds > lastSecond) return UtcTime::Max();
  // Parts of a tick are cut off: 250 nanoseconds become 2 ticks.
  return UtcTime::FromTicks((seconds + kUnixSeconds) * Duration::kTicksPerSecond + nanoseconds / 100);
}

// Reads the header of an array or map. Counts up to 15 are in the code itself, others in two or four bytes.
size_t MsgPackReader::Count(uint8_t few, uint8_t code16, size_t bytesEach) {
  uint8_t code = PeekCode();
  size_t count = 0;
  if ((code & 0xF0) == few) {
    ++_at;
    count = code & 0x0F;
  } else {
    // The code for a four-byte count directly follows the one for two bytes: DC and DD for arrays,
    // DE and DF for maps.
    if (code != code16 && code != code16 + 1) Unexpected();
    ++_at;
    count = code == code16 ? Number<uint16_t>() : Number<uint32_t>();
  }
  // An element takes at least one byte and a pair at least two. A short message that announces
  // four billion elements therefore fails here, before a caller loops over them or makes room.
  if (count * bytesEach > static_cast<size_t>(_end - _at)) throw MsgPackError("The msgpack sequence ends too early.");
  return count;
}

uint32_t MsgPackReader::Array() {
  return static_cast<uint32_t>(Count(0x90, 0xDC, 1));
}
uint32_t MsgPackReader::Map() {
  return static_cast<uint32_t>(Count(0x80, 0xDE, 2));
}

void MsgPackReader::Skip() {
  // Counts the values still to be skipped instead of recursing, so deep nesting costs no stack and
  // needs no Level. For 92 01 91 02, the outer array raises the count from 1 to 3, the loop lowers
  // it to 2, and the inner array adds its single element in the same way.
  for (uint64_t left = 1; left > 0; --left) {
    switch (Peek()) {
      case Form::Array:
        left += Array();
        break;
      case Form::Map:
        left += uint64_t{2} * Map();
        break;
      case Form::Text:
        TextBytes();
        break;
      case Form::Bin:
        Bin();
        break;
      case Form::Nil:
      case Form::Bool:
        ++_at;
        break;
      case Form::UInt:
      case Form::Int:
      case Form::F32:
      case Form::F64:
        // Accepts every number code, so it serves to step over integers too.
        F64();
        break;
      case Form::Time:
      case Form::Other: {
        uint8_t code = *_at;
        // 0xC1 has no length to skip by, so there is no way to find the next value.
        if (code == 0xC1) Unexpected();
        // The length is read from behind the code, so the position must move first. Codes D4 to D8
        // imply it instead: D7 is 3 above D4, and 1 << 3 gives 8 bytes.
        ++_at;
        // Extensions: a length, their type, their bytes.
        size_t count = code >= 0xD4   ? size_t{1} << (code - 0xD4)
                       : code == 0xC7 ? Number<uint8_t>()
                       : code == 0xC8 ? Number<uint16_t>()
                                      : Number<uint32_t>();
        Take(1);
        Take(count);
      }
    }
  }
}

}  // namespace engine
