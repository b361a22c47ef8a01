#pragma once

#include <cstdint>

namespace engine {

class ByteReader;
class ByteWriter;

// The files that the tool import_content makes of pictures, meshes and sounds. Each begins with its kind and a
// header that tells what programs without picture and sound need; the bulk follows. Numbers are little-endian.
//
//   ByteReader r(file.First(SoundHeader::kBytes));     // throughout, Read throws what a broken file deserves
//   const SoundHeader header = SoundHeader::Read(r);

enum class PackedKind : uint8_t { Texture = 1, Mesh = 2, Sound = 4 };

// The first bytes of every packed file. Read throws when it is none, or of another kind or version.
struct PackedStart {
  static constexpr uint32_t kBytes = 8;

  static void Read(ByteReader& r, PackedKind kind);
  static void Write(ByteWriter& w, PackedKind kind);
};

// Followed by width * height * 4 bytes: red, green, blue, opacity, rows from the bottom up.
struct TextureHeader {
  static constexpr uint32_t kBytes = PackedStart::kBytes + 10;
  static constexpr uint32_t kMostPixels = 8192;  // a side

  uint32_t width = 0;
  uint32_t height = 0;
  bool isRepeated = true;  // beyond its edges; else those go on
  bool isSmooth = true;    // else each pixel stays a square

  static TextureHeader Read(ByteReader& r);
  void Write(ByteWriter& w) const;
};

// Followed by frames * channels samples of 16 bits, those of a moment side by side.
struct SoundHeader {
  static constexpr uint32_t kBytes = PackedStart::kBytes + 13;

  uint8_t channels = 1;   // or 2
  uint32_t rate = 44100;  // frames a second
  uint32_t frames = 0;
  float meanLevel = 0;  // the root of the mean square, 0 to 1

  float Length() const { return static_cast<float>(frames) / static_cast<float>(rate); }  // seconds

  static SoundHeader Read(ByteReader& r);
  void Write(ByteWriter& w) const;
};

}  // namespace engine
