#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "engine/audio/AudioClip.h"
#include "engine/base/Newest.h"
#include "engine/math/Types.h"

namespace engine {

// One sound as the listener hears it in this frame.
struct Voice {
  uint64_t id = 0;  // stays while it plays
  AssetRef<AudioClip> clip;
  float time = 0;  // where in the clip it is, seconds: where one that is new begins
  bool loops = false;
  double endsAt = 0;   // by FrameClock::SinceStart, unless it loops
  int priority = 128;  // see AudioSource
  float gain = 0;      // everything that makes it louder or quieter
  float pitch = 1;
  Vec3 direction;    // from the listener, x right, y up, z forward; zero: as recorded, in both ears
  float spread = 0;  // degrees
};

// Makes the sounds heard. There is always one: without a sound card that is the null device. Main thread only.
class IAudioDevice {
 public:
  static constexpr size_t kMostVoices = 256;

  // The newest one.
  static IAudioDevice& Current();

  IAudioDevice(const IAudioDevice&) = delete;
  IAudioDevice& operator=(const IAudioDevice&) = delete;
  virtual ~IAudioDevice();

  // False when nobody will ever hear anything: nothing is collected, and of sounds only headers are loaded. Any thread
  // may ask IsAnySounding.
  bool IsSounding() const { return _isSounding; }
  static bool IsAnySounding();

  virtual std::string DeviceName() const = 0;
  // All that sounds now, at most kMostVoices. What isn't among them any more falls silent; what has come to the end of
  // its clip is left alone.
  virtual void Play(std::span<const Voice> voices) = 0;

 protected:
  explicit IAudioDevice(bool isSounding);

 private:
  bool _isSounding;
  Newest<IAudioDevice> _newest{this};
};

}  // namespace engine
