#include "engine/audio/IAudioDevice.h"

#include <atomic>

#include "engine/audio/NullAudioDevice.h"

namespace engine {

namespace {

IAudioDevice* current = nullptr;
std::atomic<int> sounding = 0;

}  // namespace

IAudioDevice& IAudioDevice::Current() {
  if (!current) static NullAudioDevice none;  // enters itself, below all that come
  return *current;
}

bool IAudioDevice::IsAnySounding() {
  return sounding > 0;
}

IAudioDevice::IAudioDevice(bool isSounding) : _isSounding(isSounding), _previous(std::exchange(current, this)) {
  sounding += isSounding;
}

IAudioDevice::~IAudioDevice() {
  sounding -= _isSounding;
  current = _previous;
}

}  // namespace engine
