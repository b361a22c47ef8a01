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
  struct Heard {
    Voice voice;
    int priority;
    double endsAt;  // by the clock of the sources
  };

  void Update();
  void Add(AudioSource& source, const Pose& listener, double now, float delta);

  std::vector<Heard> _heard, _before;
  std::vector<Voice> _voices;
  Subscription _step;
};

}  // namespace engine
