/*
 * Reads and writes the headers at the start of packed files. Both kinds of header begin with the
 * eight bytes of PackedStart, and each Read takes the fields in the order in which its Write puts
 * them. A change to one side therefore needs the same change on the other, and in kBytes.
 */
#include "engine/assets/PackedContent.h"

#include <stdexcept>

#include "engine/serial/Bytes.h"

namespace engine {

namespace {

constexpr uint32_t kMagic = 0x43504844;  // "DHPC"
constexpr uint8_t kVersion = 1;

void Check(bool isFine, const char* what) {
  if (!isFine) throw std::runtime_error(what);
}

}  // namespace

void PackedStart::Read(ByteReader& r, PackedKind kind) {
  Check(r.U32() == kMagic, "this is no packed file");
  Check(r.U8() == static_cast<uint8_t>(kind), "this is a packed file of another kind");
  Check(r.U8() == kVersion, "this packed file is of another version: import it again");
  // Skips the two bytes that Write sets to zero; they fill the start up to its size: 4 + 1 + 1 + 2
  // = 8.
  r.U16();
}

void PackedStart::Write(ByteWriter& w, PackedKind kind) {
  w.U32(kMagic);
  w.U8(static_cast<uint8_t>(kind));
  w.U8(kVersion);
  w.U16(0);
}

TextureHeader TextureHeader::Read(ByteReader& r) {
  PackedStart::Read(r, PackedKind::Texture);
  TextureHeader header;
  header.width = r.U32();
  header.height = r.U32();
  header.isRepeated = r.U8() != 0;
  header.isSmooth = r.U8() != 0;
  Check(!r.Failed(), "the picture's header is cut off");
  // The subtraction is unsigned and turns 0 into 4294967295, so one comparison refuses both 0 and
  // 8193, while 1 and 8192 pass.
  Check(header.width - 1 < kMostPixels && header.height - 1 < kMostPixels, "the picture's size is out of range");
  return header;
}

void TextureHeader::Write(ByteWriter& w) const {
  PackedStart::Write(w, PackedKind::Texture);
  w.U32(width);
  w.U32(height);
  w.U8(isRepeated);
  w.U8(isSmooth);
}

SoundHeader SoundHeader::Read(ByteReader& r) {
  PackedStart::Read(r, PackedKind::Sound);
  SoundHeader header;
  header.channels = r.U8();
  header.rate = r.U32();
  header.frames = r.U32();
  header.meanLevel = r.F32();
  Check(!r.Failed(), "the sound's header is cut off");
  Check((header.channels == 1 || header.channels == 2) && header.rate >= 1000 && header.rate <= 192000,
        "the sound's header is out of range");
  return header;
}

void SoundHeader::Write(ByteWriter& w) const {
  PackedStart::Write(w, PackedKind::Sound);
  w.U8(channels);
  w.U32(rate);
  w.U32(frames);
  w.F32(meanLevel);
}

}  // namespace engine
