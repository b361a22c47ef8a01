#pragma once

#include <cstdint>

namespace engine {

class ByteReader;
class ByteWriter;

// The packed files that the tool import_content makes of pictures, meshes and sounds. Each begins with its kind and a
// header with the data for programs without graphics and sound; the content follows. Numbers are little-endian.
//
//   ByteReader r(file.First(SoundHeader::kBytes));     // throughout, Read throws what a broken file deserves
//   const SoundHeader header = SoundHeader::Read(r);

enum class PackedKind : uint8_t { Texture = 1, Mesh = 2, Sound = 4 };

// The first bytes of every packed file. Read throws for another file, kind or version.
struct PackedStart {
  static constexpr uint32_t kBytes = 8;

  static void Read(ByteReader& r, PackedKind kind);
  static void Write(ByteWriter& w, PackedKind kind);
};

// Followed by width * height * 4 bytes: red, green, blue, opacity, rows from the bottom up.
struct TextureHeader {
  static constexpr uint32_t kBytes = PackedStart::kBytes + 10;
  static constexpr uint32_t kMostPixels = 8192;  // maximum width and height

  uint32_t width = 0;
  uint32_t height = 0;
  bool isRepeated = true;  // true: repeats beyond its edges, false: continues the edge pixels
  bool isSmooth = true;    // false: each pixel stays a square

  static TextureHeader Read(ByteReader& r);
  void Write(ByteWriter& w) const;
};

// Followed by frames * channels samples of 16 bits; the samples of one frame are adjacent.
struct SoundHeader {
  static constexpr uint32_t kBytes = PackedStart::kBytes + 13;

  uint8_t channels = 1;   // or 2
  uint32_t rate = 44100;  // frames per second
  uint32_t frames = 0;
  float meanLevel = 0;  // the root of the mean square, 0 to 1

  float Length() const { return static_cast<float>(frames) / static_cast<float>(rate); }  // seconds

  static SoundHeader Read(ByteReader& r);
  void Write(ByteWriter& w) const;
};

}  // namespace engine
