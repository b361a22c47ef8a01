#pragma once

#include "engine/scene/Component.h"

namespace engine {

// The listener in the scene: the position and rotation of its object decide how loud sounds are and where they come
// from. The first enabled listener is used; without one, the listener is at the origin.
class AudioListener final : public Component {
 public:
  ENGINE_TYPE(AudioListener)

  static AudioListener* Current();

  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace engine
