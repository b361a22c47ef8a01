#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/render/DeviceSlot.h"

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
  uint32_t Frames() const { return _frames; }
  float Length() const { return static_cast<float>(_frames) / static_cast<float>(_rate); }  // seconds
  // The root of the mean square, 0 to 1.
  float MeanLevel() const { return _meanLevel; }

  // Blocks at the first call when only the header is there. Empty when the file is gone or broken by then.
  std::span<const int16_t> Samples() const;

  // Its packed file.
  std::vector<uint8_t> Pack() const;

  // --- For sound devices

  // The device has what was loaded from a file: the memory is free again. Has no effect on what was made by code.
  void DropSamples() const;
  DeviceSlot& Device() const { return _device; }

 protected:
  void Read(AssetFile& file) override;

 private:
  int _channels = 1;
  int _rate = 44100;
  uint32_t _frames = 0;
  float _meanLevel = 0;
  mutable std::vector<int16_t> _samples;
  mutable DeviceSlot _device;
};

}  // namespace engine
