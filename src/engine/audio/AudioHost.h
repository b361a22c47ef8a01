#pragma once

#include <vector>

#include "engine/audio/IAudioDevice.h"
#include "engine/base/Event.h"

namespace engine {

class AudioSource;
class FrameHost;

// Plays the audio sources of the scenes: calculates in each frame how the listener hears them, and passes the most
// important ones to the device. There is one host, made at start-up after the scene host; a dedicated server has none.
class AudioHost {
 public:
  explicit AudioHost(FrameHost& frames);

 private:
  void Update();
  void Add(AudioSource& source, const Pose& listener);
  void KeepEnding();
  void ChooseMostImportant();

  std::vector<Voice> _voices;
  std::vector<Voice> _before;
  Subscription _step;
};

}  // namespace engine
