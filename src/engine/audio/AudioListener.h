#pragma once

#include "engine/scene/Component.h"

namespace engine {

// The ears: its object's place and rotation decide how near a sound is and from where it comes. The first enabled one
// counts; without any, sounds are heard from the origin.
class AudioListener final : public Component {
 public:
  ENGINE_TYPE(AudioListener)

  static AudioListener* Current();

  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine
