#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Camera;
}

namespace battle {

// Switches the fog off for the picture of one camera.
class FogDisabler final : public engine::Component {
 public:
  ENGINE_TYPE(FogDisabler)
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Ref<engine::Camera> _targetCamera;
  bool _hadFog = false;  // whether there was fog before the camera's picture
};

}  // namespace battle
