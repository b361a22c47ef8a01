#pragma once

#include <cstdint>
#include <mutex>
#include <span>
#include <vector>

#include "engine/assets/Asset.h"

namespace engine {

// A recorded sound: a packed file, or made by code. Where nobody hears anything only its header is loaded: a server
// knows how long a shot sounds without keeping the samples.
class AudioClip final : public Asset {
 public:
  ENGINE_TYPE(AudioClip)
  AudioClip() = default;  // to be loaded
  // Throws when that is no sound: one or two channels, samples of a moment side by side.
  AudioClip(int channels, int rate, std::vector<int16_t> samples);

  int Channels() const { return _channels; }
  int Rate() const { return _rate; }  // frames a second
  int Frames() const { return _frames; }
  float Length() const { return static_cast<float>(_frames) / static_cast<float>(_rate); }  // seconds
  // The root of the mean square, 0 to 1.
  float MeanLevel() const { return _meanLevel; }

  // Blocks at the first call when only the header is there. Empty when the file is gone or broken by then.
  std::span<const int16_t> Samples() const;

 protected:
  void Read(AssetFile& file) override;

 private:
  int _channels = 1;
  int _rate = 44100;
  int _frames = 0;
  float _meanLevel = 0;
  mutable std::vector<int16_t> _samples;
};

}  // namespace engine
