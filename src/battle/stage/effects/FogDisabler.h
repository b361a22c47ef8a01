#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Camera;
}

namespace battle {

// Draws the picture of one camera without fog.
class FogDisabler final : public engine::Component {
 public:
  ENGINE_TYPE(FogDisabler)
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Ref<engine::Camera> _targetCamera;
  bool _hadFog = false;  // before the camera's picture
};

}  // namespace battle
