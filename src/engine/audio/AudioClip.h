#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/render/DeviceSlot.h"

namespace engine {

// A recorded sound: a packed file, or made by code. Without a sound device only its header is loaded: a server needs
// the length of a shot's sound, but not the samples.
class AudioClip final : public Asset {
 public:
  ENGINE_TYPE(AudioClip)
  AudioClip() = default;  // for loading from a file
  // Throws for invalid data: there must be one or two channels, and the samples of one frame are adjacent.
  AudioClip(int channels, int rate, std::vector<int16_t> samples);

  int Channels() const { return _channels; }
  int Rate() const { return _rate; }  // frames per second
  uint32_t Frames() const { return _frames; }
  float Length() const { return static_cast<float>(_frames) / static_cast<float>(_rate); }  // seconds
  // The root mean square of the samples, 0 to 1.
  float MeanLevel() const { return _meanLevel; }

  // Reads the samples from the file at the first call if only the header is loaded. Empty when that fails.
  std::span<const int16_t> Samples() const;

  // The clip in the format of a packed file.
  std::vector<uint8_t> Pack() const;

  // --- For sound devices

  // Frees the memory of a clip from a file, when the device has a copy. Does nothing for clips made by code.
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
