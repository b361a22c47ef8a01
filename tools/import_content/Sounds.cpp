/*
 * Turns wave and Vorbis files into packed clips of 16-bit samples. Waves are read here piece by
 * piece, while stb_vorbis decodes the others whole. Both ways end in an AudioClip, and input that
 * doesn't fit throws.
 */
#include <cstdlib>
#include <cstring>
#include <memory>
#include <stdexcept>

#define STB_VORBIS_HEADER_ONLY
#include <stb/stb_vorbis.h>

#include "Import.h"
#include "engine/audio/AudioClip.h"
#include "engine/serial/Bytes.h"

namespace importer {

// Pieces with four letters and a length: "fmt " tells the form of "data".
Bytes ImportWave(std::span<const uint8_t> wav) {
  engine::ByteReader r(wav);
  const auto word = [&] {
    const std::span<const uint8_t> letters = r.Raw(4);
    return std::string_view(reinterpret_cast<const char*>(letters.data()), letters.size());
  };
  if (word() != "RIFF") throw std::runtime_error("this is no wave file");
  r.U32();
  if (word() != "WAVE") throw std::runtime_error("this is no wave file");
  int channels = 0, rate = 0;
  // Pieces with other names are passed over. "fmt " has to come before "data", which ends the
  // search at once.
  while (r.Left() >= 8) {
    const std::string_view name = word();
    const uint32_t size = r.U32();
    engine::ByteReader piece(r.Raw(size));
    // Pieces start at even places: one of 5 bytes takes up 6, though its size says 5.
    if (size % 2 == 1 && r.Left() > 0) r.U8();
    if (name == "fmt ") {
      const uint16_t form = piece.U16();
      channels = piece.U16();
      rate = static_cast<int>(piece.U32());
      // Bytes per second and per frame, which follow from the rest.
      piece.Raw(6);
      if (form != 1 || piece.U16() != 16) throw std::runtime_error("wave files need samples of 16 bits");
    } else if (name == "data") {
      const std::span<const uint8_t> bytes = piece.Raw(piece.Left());
      // Half a sample at the end is dropped: 7 bytes give 3 samples.
      std::vector<int16_t> samples(bytes.size() / 2);
      std::memcpy(samples.data(), bytes.data(), samples.size() * 2);
      return engine::AudioClip(channels, rate, std::move(samples)).Pack();
    }
  }
  throw std::runtime_error("the wave file has no samples");
}

Bytes ImportVorbis(std::span<const uint8_t> ogg) {
  int channels = 0, rate = 0;
  short* samples = nullptr;
  const int frames = stb_vorbis_decode_memory(ogg.data(), static_cast<int>(ogg.size()), &channels, &rate, &samples);
  // The decoder allocates with malloc, so free must release it, also when the next line throws.
  const std::unique_ptr<short, decltype(&std::free)> owner(samples, &std::free);
  if (frames < 0) throw std::runtime_error("this is no Vorbis file");
  return engine::AudioClip(channels, rate, {samples, samples + frames * channels}).Pack();
}

}  // namespace importer
