/*
 * Supplies the newest audio device, with a silent one made on demand, and counts the sounding
 * ones.
 */
#include "engine/audio/IAudioDevice.h"

#include <atomic>

#include "engine/audio/NullAudioDevice.h"

namespace engine {

namespace {

// Atomic, because other threads may ask while a device is made or destroyed.
std::atomic<int> sounding = 0;

}  // namespace

IAudioDevice& IAudioDevice::Current() {
  if (!Newest<IAudioDevice>::Get()) static NullAudioDevice none;  // registers itself; later devices replace it
  return *Newest<IAudioDevice>::Get();
}

bool IAudioDevice::IsAnySounding() {
  return sounding > 0;
}

IAudioDevice::IAudioDevice(bool isSounding) : _isSounding(isSounding) {
  sounding += isSounding;
}

IAudioDevice::~IAudioDevice() {
  sounding -= _isSounding;
}

}  // namespace engine
