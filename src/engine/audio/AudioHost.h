#pragma once

#include <vector>

#include "engine/audio/IAudioDevice.h"
#include "engine/base/Event.h"

namespace engine {

class AudioSource;
class FrameHost;

// Has the sources of the scenes heard: works out in each frame how each one reaches the listener, and gives the most
// important ones to the device. There is one, made at start-up after the scene host; a dedicated server has none.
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
