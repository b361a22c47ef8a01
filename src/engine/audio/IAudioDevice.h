#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "engine/audio/AudioClip.h"
#include "engine/base/Newest.h"
#include "engine/math/Types.h"

namespace engine {

// A sound as the listener hears it in this frame.
struct Voice {
  uint64_t id = 0;  // constant during the playback
  AssetRef<AudioClip> clip;
  float time = 0;  // the current position in the clip, in seconds; a new voice starts there
  bool loops = false;
  double endsAt = 0;   // by FrameClock::SinceStart, for clips that don't loop
  int priority = 128;  // see AudioSource
  float gain = 0;      // the product of all volume factors
  float pitch = 1;
  Vec3 direction;    // relative to the listener: x right, y up, z forward; zero for sounds without direction
  float spread = 0;  // in degrees
};

// Plays the sounds. There is always one device: without a sound card it is the null device. Main thread only.
class IAudioDevice {
 public:
  static constexpr size_t kMostVoices = 256;

  // The newest device.
  static IAudioDevice& Current();

  IAudioDevice(const IAudioDevice&) = delete;
  IAudioDevice& operator=(const IAudioDevice&) = delete;
  virtual ~IAudioDevice();

  // False for a device that never plays anything: then no voices are collected, and only the headers of sounds are
  // loaded. IsAnySounding may be called on any thread.
  bool IsSounding() const { return _isSounding; }
  static bool IsAnySounding();

  virtual std::string DeviceName() const = 0;
  // Sets all current voices, at most kMostVoices. Voices that are missing in the list stop; those whose clip has ended
  // are ignored.
  virtual void Play(std::span<const Voice> voices) = 0;

 protected:
  explicit IAudioDevice(bool isSounding);

 private:
  bool _isSounding;
  Newest<IAudioDevice> _newest{this};
};

}  // namespace engine
