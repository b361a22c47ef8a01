#pragma once

#include <string>
#include <vector>

#include "engine/audio/IAudioDevice.h"

namespace engine {

// Plays nothing: for servers, and for tests, which can check the voices.
class NullAudioDevice final : public IAudioDevice {
 public:
  // With `isRecording`, the device gets all voices, like one that plays them.
  explicit NullAudioDevice(bool isRecording = false) : IAudioDevice(isRecording) {}

  // The voices of the last frame.
  const std::vector<Voice>& Voices() const { return _voices; }

  std::string DeviceName() const override { return "None"; }
  void Play(std::span<const Voice> voices) override { _voices.assign(voices.begin(), voices.end()); }

 private:
  std::vector<Voice> _voices;
};

}  // namespace engine
