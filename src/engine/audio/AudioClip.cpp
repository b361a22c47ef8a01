/*
 * Holds 16-bit samples together with their format and loudness, from code or from a packed file.
 * Read takes only the header when no device sounds; Samples then loads the rest on demand into the
 * mutable _samples, and DropSamples empties it again. The address tells the two origins apart:
 * only a clip that has one can read its samples a second time.
 */
#include "engine/audio/AudioClip.h"

#include <cmath>

#include "engine/assets/AssetService.h"
#include "engine/assets/PackedContent.h"
#include "engine/audio/IAudioDevice.h"
#include "engine/base/Error.h"
#include "engine/serial/Bytes.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

std::vector<int16_t> ReadSamples(ByteReader& r, const SoundHeader& header) {
  std::vector<int16_t> samples;
  const size_t count = size_t{header.frames} * header.channels;
  // The bytes are requested before memory is reserved, so that a broken header with a huge frame
  // count fails here. One second in stereo at 44100 has 88200 samples, or 176400 bytes.
  const std::span<const uint8_t> bytes = r.Raw(count * sizeof(int16_t));
  if (r.Failed()) throw std::runtime_error("the sound is cut off");
  samples.resize(count);
  std::memcpy(samples.data(), bytes.data(), bytes.size());
  return samples;
}

}  // namespace

void AudioClip::Describe(TypeBuilder<AudioClip>& t) {
  t.Base<Asset>();
}

AudioClip::AudioClip(int channels, int rate, std::vector<int16_t> samples)
    : _channels(channels), _rate(rate), _samples(std::move(samples)) {
  // The channels are tested first, which keeps the remainder from dividing by zero.
  if (channels < 1 || channels > 2 || rate < 1 || _samples.size() % static_cast<size_t>(channels) != 0)
    throw Argument("that is no sound");
  _frames = static_cast<uint32_t>(_samples.size() / static_cast<size_t>(channels));
  double sum = 0;
  // Scales full level to 1: if all samples are 16384 or -16384, the mean square is 0.25 and the
  // level 0.5.
  for (int16_t sample : _samples) sum += sample * sample / (32768.0 * 32768.0);
  if (!_samples.empty()) _meanLevel = static_cast<float>(std::sqrt(sum / static_cast<double>(_samples.size())));
}

void AudioClip::Read(AssetFile& file) {
  const bool isSounding = IAudioDevice::IsAnySounding();
  const std::vector<uint8_t> bytes = isSounding ? file.Bytes() : file.First(SoundHeader::kBytes);
  ByteReader r(bytes);
  const SoundHeader header = SoundHeader::Read(r);
  _channels = header.channels;
  _rate = static_cast<int>(header.rate);
  _frames = header.frames;
  _meanLevel = header.meanLevel;
  if (isSounding) _samples = ReadSamples(r, header);
}

// The span shows _samples itself, so it is invalid after DropSamples. A failed attempt stores
// nothing, and the next call tries again.
std::span<const int16_t> AudioClip::Samples() const {
  if (_samples.empty() && !Address().empty()) {
    AssetHandle<BytesAsset> file = Load<BytesAsset>(Address());
    file.Wait();
    if (!file.IsSucceeded()) return {};
    const AssetRef<BytesAsset> bytes = file.Result();
    try {
      ByteReader r(bytes->Bytes());
      const SoundHeader header = SoundHeader::Read(r);
      _samples = ReadSamples(r, header);
    } catch (const std::exception&) {
      return {};  // the file was exchanged since its header was read
    }
  }
  return _samples;
}

std::vector<uint8_t> AudioClip::Pack() const {
  const std::span<const int16_t> samples = Samples();
  ByteWriter w;
  SoundHeader{static_cast<uint8_t>(_channels), static_cast<uint32_t>(_rate), _frames, _meanLevel}.Write(w);
  w.Raw({reinterpret_cast<const uint8_t*>(samples.data()), samples.size_bytes()});
  return w.Take();
}

void AudioClip::DropSamples() const {
  if (!Address().empty()) _samples = {};
}

}  // namespace engine
